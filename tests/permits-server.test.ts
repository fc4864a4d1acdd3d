// A permit's whole road on the demo server, each step by the person who is named for it.
import { expect, test } from 'vitest'
import { formFields } from '@/permits/application'
import { chain } from '@/permits/chain'
import type { Kind } from '@/permits/kind'
import { hubLists } from '@/permits/lists'
import { type TextFields, idField } from '@/permits/record'
import { fieldSigners } from '@/permits/signatures'
import { calls } from '../server/calls'
import { kindIn, kinds } from '../server/permits/store'
import { account } from './server/demo'

/**
 * Two of the kinds get tests of their own. The tables further down run over all of `kinds`.
 */
const [hotwork, confinedspace] = ['hotwork', 'confinedspace'].map(kindIn) as [Kind, Kind]

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a test reads whatever the server answers
type Reply = Record<string, any>
/**
 * One byte is enough, as no test here decodes the picture.
 */
const picture = { name: 'signature.jpg', type: 'image/jpeg', content: new Uint8Array([1]) }

/** Calls as one of the sample accounts, with a number of signatures. */
const as = (number: number, path: string, fields: TextFields, signatures = 0): Reply =>
  calls[`app/${path}`]!({
    fields, query: {}, user: account(number), files: Object.fromEntries(Array.from({ length: signatures }, (_, place) => [place ? `file${place}` : 'FFILE', picture])),
  }) ?? {}

/**
 * `toISOString` writes UTC, so the zone offset is taken off first to make the text read as local
 * time. At UTC+8 the offset is -480, so 480 minutes are added and 08:00 on the wall prints as
 * 08:00. The slice cuts the seconds.
 */
const text = (date: Date) => new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16).replace('T', ' ')
const minutesFromNow = (minutes: number) => text(new Date(Date.now() + minutes * 60_000))

/**
 * The number of the sample account that acts for each role. Some accounts hold two roles, such as
 * 3 for CONFIRM and CONSTRUCTION.
 */
const holders: Record<string, number> = {
  ANALYZE: 8, CONFIRM: 3, CONSTRUCTION: 3, LEADER: 4, PRODUCTION: 5, AUDIT: 5, APPROVE: 6, SAFETY: 6, MONITOR: 7, GUARDIAN: 9, CONFESS: 10, ACCEPT_CONFESS: 2, ACCEPT: 11, OVERHAUL: 1,
}
/**
 * The `!` hides a role that has no entry above, so a kind that gains a role needs one there too.
 */
const holderOf = (role: string) => holders[role]!
/**
 * Holds none of the roles above, which is why the applicant can stand for the wrong person in
 * every step.
 */
const APPLICANT = 14

/** Submits a permit that names a different person for every role. */
function submitted(kind: Kind, more: TextFields = {}) {
  // Later entries win: every form field starts as 'x', then the parts list, the people and the
  // times replace theirs, and `more` has the last word.
  const pd: TextFields = {
    ...Object.fromEntries(formFields(kind).map(field => [field, 'x'])),
    ...(kind.parts && { [kind.parts.list]: JSON.stringify([Object.fromEntries(kind.parts.columns.map(([, field]) => [field, 'x']))]) }),
    ...Object.fromEntries(Object.keys(kind.roles).map(role => [`${role}_USER_ID`, account(holderOf(role)).USER_ID])),
    WORK_START_DATE: minutesFromNow(-5), WORK_END_DATE: minutesFromNow(60), BOARD_INSTALL_TIME: minutesFromNow(-5), APPLY_STATUS: '1', ...more,
  }
  // The id is not taken from the answer to `add` but from the first row of the applicant's own
  // list, so the new permit has to come first there.
  as(APPLICANT, `${kind.server}/add`, pd, 1)
  const [row] = as(APPLICANT, `${kind.server}/list`, { CREATOR: account(APPLICANT).USER_ID }).varList as TextFields[]
  const id = { [idField(kind)]: row![idField(kind)]! }
  // Both ask the server anew at each call, so they show what the last step has left behind.
  return { id, load: () => as(APPLICANT, `${kind.server}/goEdit`, id), status: () => as(APPLICANT, `${kind.server}/goEdit`, id).pd.APPLY_STATUS }
}

function analyse(kind: Kind, id: TextFields, minutes: number) {
  // Account 8 is the holder of ANALYZE. For a kind without gas this does nothing, so callers need
  // not ask first.
  if (kind.gas) as(8, `${kind.server}/gas/save`, { ...id, ANALYZE_TIME: minutesFromNow(minutes), ANALYZE_PLACE: 'x', ANALYZE_RESULT: 'x', OXYGEN_CONTENT: '20%' })
}

const marked = (measuresList: TextFields[]) => JSON.stringify(measuresList.map(row => ({ ...row, STATUS: '-1', ANSWER: 'B' })))

test.each(kinds.map(kind => [kind.folder, kind] as const))('a permit passes every step, and only by its person: %s', (_folder, kind) => {
  // A kind with levels gets the first one whose `without` is empty, because the loop below expects
  // the permit to stop at every queue of the chain.
  const { id, load, status } = submitted(kind, kind.levels ? { [kind.levels.field]: kind.levels.list.find(({ without }) => !without.length)!.id } : {})
  analyse(kind, id, -1)
  for (const { role, save } of fieldSigners(kind)) as(holderOf(role), `${kind.server}/${save}`, { ...id, SIGNER_TIME: 't' }, 1)
  for (const step of chain(kind)) {
    // The step that archives has a call of its own; the others share `editStatus`.
    const call = `${kind.server}/${step.archives ? 'editAcceptStatus' : 'editStatus'}`
    // A checklist with a template gets its rows from `goAdd`; otherwise they come with the permit
    // itself.
    const rows = kind.checklist?.template ? as(holderOf(step.role), `${kind.server}/goAdd`, {}).measuresList : load().measuresList
    // The false CREATOR is there to be ignored: the check after the step still expects the
    // applicant. The step's word goes out both as its opinion and as its measures, so each text
    // can be traced to its step.
    const fields = { ...id, STATUS: String(step.pass), measuresList: marked(rows as TextFields[]), CONTENT: step.word, CREATOR: 'somebody', OTHER_PROTECTIVE_MEASURES: step.word }
    expect(status()).toBe(String(step.queue))
    // The wrong person tries first. Had that moved the permit, the right person's call just below
    // would be refused.
    expect(() => as(APPLICANT, call, fields, 1)).toThrow('您不是这一步的办理人')
    as(holderOf(step.role), call, fields, 1)
    expect(load().pd).toMatchObject({ [`${step.role}_CONTENT`]: step.word, CREATOR: account(APPLICANT).USER_ID })
    // The same fields once more, from the right person: the permit has left the queue, so a stale
    // list can't decide it twice.
    expect(() => as(holderOf(step.role), call, fields, 1), 'taken again from an old list').toThrow('已经不在这一步')
  }
  expect(status()).toBe(String(kind.archived))
  // The analyst keeps his analyses up, whatever has become of the permit.
  analyse(kind, id, 0)
  // Only steps with a slot leave a text in the joined measures, though every step has sent one.
  const texts = chain(kind).filter(({ slot }) => slot !== undefined).map(({ word }) => word)
  expect(load().pd.OTHER_PROTECTIVE_MEASURES.split(';_;').filter(Boolean)).toEqual(texts)
})

test('a returned permit is mended by its applicant alone; a signature goes with the person who gave it', () => {
  const { id, load } = submitted(hotwork, { WORK_LEVEL: '二级' })
  as(9, 'hotwork/editGuardian', { ...id, SIGNER_TIME: 't' }, 1)
  as(10, 'hotwork/editConfess', { ...id, SIGNER_TIME: 't' }, 1)
  // While it waits in the first queue even its applicant can't change it.
  expect(() => as(APPLICANT, 'hotwork/edit', { ...load().pd, APPLY_STATUS: '0' })).toThrow('已经提交')
  // Account 3 sends it back with the negative status. From here on the applicant may edit, but the
  // one who returned it may not, as the next call shows.
  as(3, 'hotwork/editStatus', { ...id, STATUS: '-2' })
  expect(() => as(3, 'hotwork/edit', { ...load().pd, APPLY_STATUS: '1' })).toThrow()

  // The guardian changes from account 9 to 5 and the confessor stays, so just the guardian's
  // signature is emptied. The analysis time is slipped in to show that an edit can't set it.
  as(APPLICANT, 'hotwork/edit', { ...load().pd, APPLY_STATUS: '1', GUARDIAN_USER_ID: account(5).USER_ID, ANALYZE_TIME: minutesFromNow(0) })
  const { pd } = load()
  expect(pd).toMatchObject({ APPLY_STATUS: '1', GUARDIAN_USER_SIGNER_TIME: '', CONFESS_USER_SIGNER_TIME: 't' })
  expect(pd.ANALYZE_TIME ?? '', 'only an analysis sets it').toBe('')
})

test('a guardian who signs right after a fresh analysis signs again when the permit has been sent back', () => {
  const { id, load } = submitted(confinedspace)
  analyse(confinedspace, id, -1)
  as(9, 'confinedspace/editGuardian', { ...id, SIGNER_TIME: 't' }, 1)
  as(10, 'confinedspace/editConfess', { ...id, SIGNER_TIME: 't' }, 1)
  // Nobody is replaced in this test. The guardian's signature is emptied all the same when the
  // permit is sent in again, while the confessor's stays.
  as(3, 'confinedspace/editStatus', { ...id, STATUS: '-4' })
  as(APPLICANT, 'confinedspace/edit', { ...load().pd, APPLY_STATUS: '1' })
  expect(load().pd).toMatchObject({ GUARDIAN_USER_SIGNER_TIME: '', CONFESS_USER_SIGNER_TIME: 't' })
})

test('a void permit takes no decision and no signature', () => {
  const { id } = submitted(hotwork, { WORK_LEVEL: '二级' })
  calls['demo/void']!({ fields: { kind: 'hotwork', id: id.HOTWORK_ID!, status: '-98' }, query: {}, files: {}, user: account(1) })
  // Accounts 3 and 9 are the right people for these calls, so it is the void status alone that
  // stops them.
  expect(() => as(3, 'hotwork/editStatus', { ...id, STATUS: '-2' })).toThrow('已经不在这一步')
  expect(() => as(9, 'hotwork/editGuardian', { ...id }, 1)).toThrow('已作废')
})

test.each(kinds.map(kind => [kind.folder, kind] as const))('the main account finds something in every queue: %s', (_folder, kind) => {
  const { count } = as(1, `${kind.server}/countCheck`, {})
  // Keeps the queues with a count of zero, so a failure names the empty ones.
  expect(Object.entries(count).filter(([, waiting]) => !waiting)).toEqual([])
  for (const { path, whose, filter } of hubLists(kind)) {
    // `as` puts `app/` in front again, so the four characters are cut from the path here.
    expect(as(1, path.slice(4), { [whose]: account(1).USER_ID, ...filter }).varList, path).not.toEqual([])
  }
})
