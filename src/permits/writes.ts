// What each write posts. A page sends the whole permit as it was loaded, followed by its own fields.
import type { User } from '@/common/tool'
import type { Write } from '@/components/saving/recordState'
import type { Signature } from '@/components/signature/SignatureRow.vue'
import type { LocalFile } from '@/kit/request'
import { rejectCode, statusBy } from './chain'
import type { Kind, Step } from './kind'
import { type TextFields, idField, measureTexts, type Permit, withoutEnd } from './record'
import { fieldRoles, type FieldWord } from './signatures'

const actor = ({ USER_ID, NAME }: User) => ({ CREATOR: USER_ID, OPERATOR: USER_ID, ACTION_USER: NAME })

/** The texts of earlier steps travel in fields of their own, so that the joined field is free for the step's own text. */
const apartMeasureTexts = (kind: Kind, pd: TextFields, before = kind.slots.length): TextFields => {
  const texts = measureTexts(pd)
  return {
    ...pd,
    ...Object.fromEntries(kind.slots.slice(0, before).map(([, field], slot) => [field, texts[slot] ?? ''])),
    OTHER_PROTECTIVE_MEASURES: '',
  }
}

type Files = Record<string, LocalFile>
const oneFile = ([signature]: readonly Signature[]): Files => (signature ? { FFILE: signature } : {})
const manyFiles = (signatures: readonly Signature[]): Files => Object.fromEntries(signatures.map((signature, place) => [`file${place}`, signature]))
const oneTime = ([signature]: readonly Signature[]) => (signature ? { SIGNER_TIME: signature.time } : {})
const manyTimes = (signatures: readonly Signature[]) => ({ SIGNTIME: signatures.map(({ time }) => time).join(',') })

const partsOf = ({ parts }: Kind, permit: Permit) => (parts ? { [parts.list]: permit.parts } : {})

export function applicationWrite(kind: Kind, permit: Permit, status: '0' | '1', signatures: readonly Signature[], user: User): Write {
  const { pd, measuresList } = permit
  const { signs, sendsChecklist } = kind.applicant ?? {}
  const exists = Boolean(pd[idField(kind)])
  return {
    path: `app/${kind.server}/${exists ? 'edit' : 'add'}`,
    fields: {
      ...apartMeasureTexts(kind, pd, exists ? undefined : 0),
      ...(kind.keepsMeasures && { OTHER_PROTECTIVE_MEASURES: measureTexts(pd)[0] }),
      ...(signs && { ...oneTime(signatures), STATUS: status }), ...actor(user), APPLY_STATUS: status,
      ...partsOf(kind, permit), ...(sendsChecklist && status === '1' && { measuresList }),
    },
    ...(signs && status === '1' && { files: oneFile(signatures) }),
  }
}

/** What the person of a step has given on its page. */
interface Opinion { content: string, measures: string, signatures: readonly Signature[] }

export function decisionWrite(kind: Kind, step: Step, { pd, measuresList }: Permit, passes: boolean, given: Opinion, user: User): Write {
  const code = passes ? step.pass : rejectCode(step)
  const { signatures } = given
  return {
    path: `app/${kind.server}/${passes && step.archives ? 'editAcceptStatus' : 'editStatus'}`,
    fields: {
      ...(step.measures === false ? pd : apartMeasureTexts(kind, pd, step.slot)),
      ...((given.content || pd.CONTENT) && { CONTENT: given.content }),
      ...(step.archives ? manyTimes(signatures) : oneTime(signatures)),
      ...(!step.archives && step.measures !== false && { OTHER_PROTECTIVE_MEASURES: withoutEnd(given.measures) }),
      ...(passes && (step.marksChecklist || step.sendsChecklist) && { measuresList }),
      ...actor(user),
      STATUS: String(code),
      ...(!kind.plain && { APPLY_STATUS: String(statusBy(kind, step, pd, passes)) }),
    },
    ...(passes && { files: step.archives ? manyFiles(signatures) : oneFile(signatures) }),
  }
}

export function signOffWrite(kind: Kind, word: FieldWord, permit: Permit, signatures: readonly Signature[], user: User): Write {
  const { save, several } = fieldRoles[word]
  return {
    path: `app/${kind.server}/${save}`,
    fields: {
      ...apartMeasureTexts(kind, permit.pd),
      ...(kind.keepsMeasures && { OTHER_PROTECTIVE_MEASURES: permit.pd.OTHER_PROTECTIVE_MEASURES }),
      ...(several ? manyTimes(signatures) : oneTime(signatures)), ...actor(user), ...partsOf(kind, permit),
      ...(kind.fieldSignatures?.sendChecklist && { measuresList: permit.measuresList }),
    },
    files: several ? manyFiles(signatures) : oneFile(signatures),
  }
}
