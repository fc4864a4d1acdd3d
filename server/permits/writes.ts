// What changes a permit. The app posts whole, possibly old records: each write takes only the fields that are its own, and
// the stored status says which step decides.
import { applicationFaults, formFields, withoutStaleSignatures } from '../../src/permits/application'
import { isApplicants, isVoid, rejectCode, statusAfter, stepAt } from '../../src/permits/chain'
import { hasSigned } from '../../src/permits/gates'
import type { Kind, Step } from '../../src/permits/kind'
import { asRows, type TextFields, measureIdField, statusOf, withMeasureText } from '../../src/permits/record'
import { fieldRoles, fieldSigners, type FieldWord, signatureFields } from '../../src/permits/signatures'
import { type Call, now, Refusal } from '../http/call'
import { keepFile } from '../enterprise/files'
import { blankMeasures, openMeasures } from './sampling'
import { mustBe, mustPass, namedPermit, pick, type StoredPermit } from './store'

/**
 * Saves or submits an application. Every refusal comes before the first assignment to `permit`, so
 * a refused call leaves the stored permit as it was.
 */
export function writeApplication(kind: Kind, permit: StoredPermit, call: Call) {
  const { fields, files } = call
  // Anything other than 1 counts as a draft, so a client cannot put the permit at a later step
  // from here.
  const status = fields.APPLY_STATUS === '1' ? '1' : '0'
  // `pick` turns a form field that was not sent into an empty string, so leaving one out clears
  // the stored value.
  const filled = { ...permit.pd, ...pick(fields, formFields(kind)) }
  const parts = kind.parts ? asRows(JSON.parse(fields[kind.parts.list] || '[]')) : []
  const signs = status === '1' && kind.applicant?.signs
  // Only a submission is checked for faults, and only the first one is reported; a draft may be
  // incomplete.
  const [fault] = status === '1' ? applicationFaults(kind, { ...permit, pd: filled, parts }) : []
  if (fault) throw new Refusal(fault.message)
  if (signs && !files.FFILE) throw new Refusal(signs.message)
  // The chain starts anew, so nothing counts that was given within it: marks, approvals, and the signature of a guardian who
  // signs after the approvals. What was signed in the field before them still does.
  const within = fieldSigners(kind).filter(({ word }) => typeof kind.fieldSignatures![word].status === 'number').map(({ role }) => role)
  // A step role such as SAFETY yields `SAFETY_CONTENT` and the names of its signature fields, all
  // of which are blanked below.
  const given = [...kind.steps.map(({ role }) => role), ...within].flatMap(role => [`${role}_CONTENT`, ...Object.values(signatureFields(role))])
  // The order of the spreads matters: the blanks must come after the kept fields to override them,
  // and the applicant's new signature comes last. `CREATTIME` is set on submission, or on a draft
  // that has none yet.
  permit.pd = {
    ...withoutStaleSignatures(kind, permit.pd, filled), ...pick({}, given), OTHER_PROTECTIVE_MEASURES: '', APPLY_STATUS: status, OPERATTIME: now(),
    ...(!kind.untimed && (status === '1' || !permit.pd.CREATTIME) && { CREATTIME: now() }), ...(signs && keepSignatures(call, 'APPLY')[0]),
  }
  permit.parts = parts
  // Fresh blank rows replace the old ones, so marks from an earlier round do not carry over.
  permit.measuresList = openMeasures(kind)
  permit.imgList1 = []
  // The list belongs to this signature; if it was dropped as stale, the list has to go with it.
  if (!permit.pd.ACCEPT_CONFESS_USER_SIGNER_PATH) permit.imgList = []
}

/** What the permit lacked and a signer has added. */
const added = (kind: Kind, { pd }: StoredPermit, fields: TextFields): TextFields => Object.fromEntries(kind.rows.flatMap(row =>
  ('late' in row && row.late && 'field' in row && !pd[row.field] && fields[row.field] ? [[row.field, fields[row.field]!]] : [])))

/** Keeps the signatures of an upload: one as FFILE, or several as file0, file1 … with their times joined. */
function keepSignatures({ fields, files }: Call, role: string): TextFields[] {
  // Files and times are paired by position. Two files with the times "08:10,08:12" get one each;
  // with only "08:10" the second gets the current time. Without files the result is empty, and
  // spreading its first entry adds nothing.
  const times = (fields.SIGNTIME ?? fields.SIGNER_TIME ?? '').split(',')
  return Object.values(files).map((file, place) => ({
    [`${role}_USER_SIGNER_PATH`]: keepFile(file), [`${role}_USER_SIGNER_TIME`]: times[place] || now(),
  }))
}

/** The kind's own rows with the marks that were sent for them. */
function marked(kind: Kind, sent: TextFields[]): TextFields[] {
  // Rows are matched by id, which works because the blank rows of a kind are made once and then
  // copied with the same ids. Sent rows with an unknown id are ignored, rows that were not sent
  // stay blank, and measure texts come from the template, not from the client.
  const id = measureIdField(kind)
  return blankMeasures(kind).map(measure => ({
    ...measure, ...pick(sent.find(row => row[id] === measure[id]) ?? measure, ['STATUS', 'ANSWER', 'ANSWER1', 'ANSWER2', 'ANSWER3', 'ANSWER4']),
  }))
}

/**
 * Applies a positive decision. `decide` has already checked the step, the code and the user.
 */
function pass(kind: Kind, step: Step, permit: StoredPermit, call: Call) {
  const { fields, files } = call
  const measuresList = step.marksChecklist ? marked(kind, asRows(JSON.parse(fields.measuresList || '[]'))) : permit.measuresList
  // The gates judge a copy that holds the new marks, while the stored permit still has the old
  // ones. A refusal here therefore changes nothing and keeps no signature file.
  mustPass(step.gates, { permit: { ...permit, measuresList }, drawn: Object.keys(files).length })

  const signatures = keepSignatures(call, step.role)
  const text = fields.OTHER_PROTECTIVE_MEASURES ?? ''
  if (step.archives) permit.imgList1 = signatures
  permit.measuresList = measuresList
  // The whole object is built before it is assigned, so `added`, `withMeasureText` and
  // `statusAfter` all see the fields as they were before this step. The sent text goes nowhere if
  // `measures` is false, into the role's own `_MEASURES` field if the step has no slot, and
  // otherwise into its slot of the shared text.
  permit.pd = {
    ...permit.pd, ...added(kind, permit, fields), ...signatures[0], [`${step.role}_CONTENT`]: fields.CONTENT ?? '', OPERATTIME: now(),
    ...(step.measures === false ? {} : step.slot === undefined ? { [`${step.role}_MEASURES`]: text } : { OTHER_PROTECTIVE_MEASURES: withMeasureText(permit.pd, step.slot, text) }),
    APPLY_STATUS: String(statusAfter(kind, step, permit.pd)),
  }
}

export const decide = (kind: Kind) => (call: Call) => {
  const permit = namedPermit(kind, call)
  const step = stepAt(kind, statusOf(permit.pd))
  // A missing `STATUS` becomes NaN, which matches neither the pass code nor the reject code and is
  // refused.
  const code = Number(call.fields.STATUS)
  if (!step || ![step.pass, rejectCode(step)].includes(code)) throw new Refusal('这张作业票已经不在这一步，请返回列表查看')
  mustBe(call.user, permit.pd, `${step.role}_USER_ID`)
  // A rejection changes only the status and the time; marks, opinions and signatures stay until
  // the applicant writes the application again.
  if (code === step.pass) pass(kind, step, permit, call)
  else permit.pd = { ...permit.pd, APPLY_STATUS: String(code), OPERATTIME: now() }
}

/**
 * Signs in the field, apart from the approval chain: `APPLY_STATUS` is left alone, so the permit
 * stays in the queue where it was.
 */
export const signOff = (kind: Kind, word: FieldWord) => (call: Call) => {
  const permit = namedPermit(kind, call)
  const { role, several } = fieldRoles[word]
  mustBe(call.user, permit.pd, `${role}_USER_ID`)
  const status = statusOf(permit.pd)
  const signatures = kind.fieldSignatures!
  if (isVoid(status)) throw new Refusal('这张作业票已作废')
  if (signatures.onceSubmitted && isApplicants(status)) throw new Refusal('这张作业票还没有提交')
  // A signature cannot be replaced through this call; writing the application anew may clear it
  // first.
  if (hasSigned(permit, role)) throw new Refusal('已经签过字')
  mustPass(signatures[word].gates, { permit, drawn: Object.keys(call.files).length })
  const given = keepSignatures(call, role)
  // With several signers the list keeps them all, while the permit's own fields hold just the
  // first.
  if (several) permit.imgList = given
  permit.pd = { ...permit.pd, ...added(kind, permit, call.fields), ...given[0], OPERATTIME: now() }
}
