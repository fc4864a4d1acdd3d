// The applicant's form: what a new permit holds, what a level changes, and what must be right before it is submitted.
import { timeOf } from '@/common/times'
import type { User } from '@/common/tool'
import { type Fault, type FormRecord, missing, nameOf } from '@/components/forms/form'
import { sameText, saysTheSame } from '@/components/saving/sameText'
import { applicantField } from './chain'
import type { Kind, Parts, Step } from './kind'
import { incompletePart } from './gates'
import type { TextFields, Permit } from './record'
import { isSigned, signatureFields } from './signatures'

export const newPermit = (kind: Kind, user: User): TextFields => ({
  APPLY_DEPARTMENT_ID: user.DEPARTMENT_ID, APPLY_DEPARTMENT_NAME: user.DEPARTMENT_NAME, APPLY_USER_ID: user.USER_ID, [applicantField(kind)]: user.NAME,
  ...kind.start as TextFields,
})

export const blankPart = ({ columns }: Parts): TextFields => Object.fromEntries(columns.map(([, field]) => [field, '']))

const personFields = (prefix: string) => ['DEPARTMENT_ID', 'DEPARTMENT_NAME', 'USER_ID', 'USER_NAME'].map(end => `${prefix}_${end}`)

/** The fields that the applicant fills in; the demo server takes no others from him. */
export function formFields(kind: Kind): string[] {
  const work = kind.rows.flatMap(row => {
    if (!('field' in row) || row.input === 'show') return []
    return [row.field, 'nameField' in row && row.nameField, row.picker?.writes].filter(field => typeof field === 'string')
  })
  return [...work, ...Object.entries(kind.roles).filter(([, { apart }]) => !apart).flatMap(([prefix]) => personFields(prefix))]
}

/** Whether a permit in a list can't be told from the one that was sent: the same work, by the same people. */
export const isSameApplication = (kind: Kind, row: TextFields, sent: FormRecord) =>
  saysTheSame(row, Object.fromEntries(formFields(kind).map(field => [field, sent[field]])))

/**
 * Whether a permit still says what was read: the applicant has changed nothing, and the steps before the reader's own haven't been
 * taken anew. What it lacked then, others may have added.
 */
export function isSameVersion(kind: Kind, read: Permit, now: Permit, step?: Step): boolean {
  const late = kind.rows.flatMap(row => ('late' in row && row.late && 'field' in row && !read.pd[row.field] ? [row.field] : []))
  const taken = kind.steps.filter(({ queue }) => step && queue < step.queue).map(({ role }) => signatureFields(role).time)
  return [...formFields(kind), ...taken].every(field => late.includes(field) || sameText(read.pd[field], now.pd[field])) && sameParts(kind, read.parts, now.parts)
}
const sameParts = ({ parts }: Kind, one: readonly TextFields[], other: readonly TextFields[]) =>
  one.length === other.length && one.every((part, place) => parts?.columns.every(([, field]) => sameText(part[field], other[place]![field])))

/** A signature belongs to the person who gave it: it goes when another one is named, and is back when he is. */
export function withoutStaleSignatures(kind: Kind, before: TextFields, pd: TextFields): TextFields {
  const signed = Object.keys(kind.roles).filter(prefix => isSigned(before, prefix))
  return {
    ...pd,
    ...Object.fromEntries(signed.flatMap(prefix => {
      const isSame = before[`${prefix}_USER_ID`] === pd[`${prefix}_USER_ID`]
      return Object.values(signatureFields(prefix)).map(field => [field, isSame ? before[field] ?? '' : ''])
    })),
  }
}

/** What the applicant has filled in, on a permit that others have signed or analysed meanwhile: the whole of it is sent. */
export function withWorkOfOthers(kind: Kind, pd: TextFields, now: TextFields): TextFields {
  const own = Object.fromEntries(formFields(kind).filter(field => field in pd).map(field => [field, pd[field]!]))
  return withoutStaleSignatures(kind, now, { ...now, ...own })
}

/** A permit that names no level has that of a new one. */
const levelOf = ({ levels, start }: Kind, pd: TextFields) => levels?.list.find(({ id }) => id === (pd[levels.field] || start?.[levels.field]))

/** An optional step without a check that asks for its person: the applicant may name nobody. */
export const mayNameNobody = (kind: Kind, prefix: string) =>
  kind.steps.some(({ role, optional }) => role === prefix && optional) && !kind.checks.some(([field]) => field === `${prefix}_USER_ID`)

/** The roles that the form offers: those that work of the chosen level has; without a level, all of them. */
export const offeredRoles = (kind: Kind, pd: TextFields) =>
  Object.entries(kind.roles).filter(([prefix, { apart }]) => !apart && !levelOf(kind, pd)?.without.includes(prefix))

/** Empties the roles that the chosen level doesn't have, so that nobody unseen stays on the permit. */
export const withoutDroppedRoles = (kind: Kind, pd: TextFields): TextFields => ({
  ...pd,
  ...Object.fromEntries((levelOf(kind, pd)?.without ?? []).flatMap(personFields).map(field => [field, ''])),
})

const HOUR = 3_600_000

function spanFault(kind: Kind, pd: TextFields): Fault[] {
  if (!kind.spans) return []
  const lasts = timeOf(pd.WORK_END_DATE) - timeOf(pd.WORK_START_DATE)
  if (Number.isNaN(lasts)) return []
  const field = 'WORK_END_DATE'
  if (lasts <= 0) return [{ field, message: '作业开始时间不能晚于或等于结束时间，请重新选择' }]
  const level = levelOf(kind, pd)?.id ?? ''
  const broken = kind.spans.find(({ levels, hours, inclusive }) =>
    (levels?.includes(level) ?? true) && (inclusive ? lasts > hours * HOUR : lasts >= hours * HOUR))
  return broken ? [{ field, message: broken.message }] : []
}

/** Everything that 提交 finds missing or wrong, in the order of the kind's checks. */
export function applicationFaults(kind: Kind, { pd, parts }: Permit): Fault[] {
  const dropped = levelOf(kind, pd)?.without.map(prefix => `${prefix}_USER_ID`) ?? []
  // A code that stands for nothing reads as if nothing had been chosen.
  const unread = kind.rows.flatMap(row => ('input' in row && row.input === 'choice' && Array.isArray(row.options) && !nameOf(row, pd) ? [[row.field, '']] : []))
  const faults = [...missing({ ...pd, ...Object.fromEntries(unread) as TextFields }, kind.checks.filter(([field]) => !dropped.includes(field))), ...spanFault(kind, pd)]
  // The parts are asked for once the rest is right.
  const open = !faults.length && kind.parts && incompletePart(kind.parts, parts)
  return open ? [{ field: kind.parts!.list, message: open }] : faults
}
