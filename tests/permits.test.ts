// The rules of the permits, without a screen: each table reads one rule for both kinds.
import { describe, expect, test } from 'vitest'
import type { User } from '@/common/tool'
import { applicationFaults, isSameVersion, withoutStaleSignatures } from '@/permits/application'
import { flow, statusAfter, stepAt } from '@/permits/chain'
import { firstObstacle } from '@/permits/gates'
import type { Kind } from '@/permits/kind'
import { type TextFields, measureTexts, type Permit, permitOf as permit, readPermit } from '@/permits/record'
import { applicationWrite, decisionWrite, signOffWrite } from '@/permits/writes'
import { kindIn } from '../server/permits/store'

const [hotwork, confinedspace] = ['hotwork', 'confinedspace'].map(kindIn) as [Kind, Kind]

const user: User = { USER_ID: 'me', NAME: '王建平', CORPINFO_ID: 'corp', DEPARTMENT_ID: 'd', DEPARTMENT_NAME: '合成车间', USERNAME: '138' }
/**
 * What each write stamps on its fields from the user. It replaces a CREATOR that the record brings
 * along.
 */
const actor = { CREATOR: 'me', OPERATOR: 'me', ACTION_USER: '王建平' }
/**
 * `queue` is the status at which a permit waits for the step. The `!` means that a number without
 * a step fails only where the step is used.
 */
const at = (kind: Kind, queue: number) => stepAt(kind, queue)!

// Hotwork at 2 goes on to the auditor at 4, without one to the approver at 5, and without either
// to 6. An id of '0', a blank or nothing at all counts as nobody named. Confinedspace goes to 4
// from 1 as well as from 3.
test.each<[number, TextFields, number, Kind]>([
  [1, {}, 2, hotwork],
  [2, { AUDIT_USER_ID: 'a', APPROVE_USER_ID: 'b' }, 4, hotwork],
  [2, { AUDIT_USER_ID: '0', APPROVE_USER_ID: 'b' }, 5, hotwork],
  [2, { AUDIT_USER_ID: ' ', APPROVE_USER_ID: '' }, 6, hotwork],
  [4, {}, 6, hotwork],
  [7, {}, 8, hotwork],
  [1, {}, 4, confinedspace],
  [3, {}, 4, confinedspace],
  [5, {}, 6, confinedspace],
])('a pass at %i with %j leads to %i', (queue, pd, next, kind) => {
  expect(statusAfter(kind, at(kind, queue), pd)).toBe(next)
})

describe('what a write posts', () => {
  const signature = (name: string, time: string) => ({ filePath: `blob:${name}`, name: 'signature.jpg', time })
  const first = signature('1', '2026-03-01 08:00')
  const second = signature('2', '2026-03-01 08:05')
  // Four texts in one field, split at `;_;`. The place of a text tells which step it belongs to.
  const slots = { OTHER_PROTECTIVE_MEASURES: 'a;_;b;_;c;_;d' }

  test('a pass carries the whole record, the texts of earlier steps apart, and the signature', () => {
    // No approver is named, so this pass at 4 skips queue 5. That is why STATUS and APPLY_STATUS
    // differ below: 5 is the step's own pass, 6 is where the permit lands.
    const pd = { HOTWORK_ID: 'h', APPLY_STATUS: '4', CREATOR: 'applicant', APPROVE_USER_ID: '', ...slots }
    const given = { content: '同意', measures: '设警戒线', signatures: [first] }
    // The first three texts move to fields of their own, and the fourth, 'd', gives way to what is
    // typed now. `toEqual` compares the whole write, so a field too many fails as well.
    expect(decisionWrite(hotwork, at(hotwork, 4), permit(pd), true, given, user)).toEqual({
      path: 'app/hotwork/editStatus',
      fields: {
        HOTWORK_ID: 'h', APPROVE_USER_ID: '', ...actor, CONFIRM_USER_MEASURES: 'a', GUARDIAN_USER_MEASURES: 'b', LEADER_USER_MEASURES: 'c',
        OTHER_PROTECTIVE_MEASURES: '设警戒线', CONTENT: '同意', SIGNER_TIME: first.time, STATUS: '5', APPLY_STATUS: '6',
      },
      files: { FFILE: first },
    })
  })

  test('the record travels in the order in which it has come', () => {
    // A number and an empty text are among the values, and neither may cost a key its place.
    const sent = { WORK_PLACE: '罐区', HOTWORK_ID: 'h', APPLY_STATUS: 1, CHECK_NO: '' }
    expect(Object.keys(readPermit(hotwork, { pd: sent })!.pd)).toEqual(Object.keys(sent))
  })

  test('the first step adds the checklist to its pass, and nothing to its reject', () => {
    // The record holds four texts, yet none is sent apart, as no step comes before this one. The
    // 'a' in the result is the text that was typed.
    const loaded = permit({ CONFINEDSPACE_ID: 'c', ...slots }, { measuresList: [{ STATUS: '1' }] })
    const given = { content: '', measures: 'a', signatures: [] }
    const { fields } = decisionWrite(confinedspace, at(confinedspace, 1), loaded, true, given, user)
    expect(fields).toEqual({ CONFINEDSPACE_ID: 'c', ...actor, OTHER_PROTECTIVE_MEASURES: 'a', measuresList: [{ STATUS: '1' }], STATUS: '4', APPLY_STATUS: '4' })
    // A reject goes to the same path with -4 in both status fields. The checklist stays behind
    // and, without signatures, there are no files.
    expect(decisionWrite(confinedspace, at(confinedspace, 1), loaded, false, given, user)).toEqual({
      path: 'app/confinedspace/editStatus',
      fields: { CONFINEDSPACE_ID: 'c', ...actor, OTHER_PROTECTIVE_MEASURES: 'a', STATUS: '-4', APPLY_STATUS: '-4' },
    })
  })

  // The typed text can break the split in two ways: it may hold a whole separator, or it may end
  // in `;_` and form one with the separator that follows.
  test.each([';_;', '先断电;_', ';_;_;'])('%j typed among the measures stays one text', typed => {
    const { fields } = decisionWrite(hotwork, at(hotwork, 2), permit({}), true, { content: '', measures: typed, signatures: [] }, user)
    // Joins the text as the third of four and reads it back. If `;_;` went through as typed, two
    // empty texts would stand in its place and 'd' would slip to fifth. With `;_` at the end the
    // fourth text would read '_;d'.
    expect(measureTexts({ OTHER_PROTECTIVE_MEASURES: ['a', 'b', fields.OTHER_PROTECTIVE_MEASURES, 'd'].join(';_;') }).slice(3)).toEqual(['d'])
  })

  test('completion acceptance takes several signatures; its reject sends their times alone', () => {
    const given = { content: '', measures: '', signatures: [first, second] }
    // With several signatures the times go into one SIGNTIME, joined by commas, instead of
    // SIGNER_TIME. Their order is that of the files.
    const times = { SIGNTIME: '2026-03-01 08:00,2026-03-01 08:05' }
    const pass = decisionWrite(confinedspace, at(confinedspace, 5), permit({ CONFINEDSPACE_ID: 'c' }), true, given, user)
    // The texts of earlier steps are sent even when they are empty. Several files are numbered
    // from `file0`, whereas a single signature went as `FFILE`.
    expect(pass).toEqual({
      path: 'app/confinedspace/editAcceptStatus',
      fields: {
        CONFINEDSPACE_ID: 'c', ...actor, ...times, CONFIRM_USER_MEASURES: '', APPROVE_USER_MEASURES: '', OTHER_PROTECTIVE_MEASURES: '', STATUS: '6', APPLY_STATUS: '6',
      },
      files: { file0: first, file1: second },
    })
    // Same step, same signatures, but a reject goes to `editStatus` and must not carry the
    // pictures.
    const reject = decisionWrite(confinedspace, at(confinedspace, 5), permit({ CONFINEDSPACE_ID: 'c' }), false, given, user)
    expect(reject).toMatchObject({ path: 'app/confinedspace/editStatus', fields: { ...times, STATUS: '-6' } })
    expect(reject).not.toHaveProperty('files')
  })

  test('a signature in the field moves no status; an application names its own', () => {
    // The record's own APPLY_STATUS goes back unchanged, and no STATUS goes with it, so signing
    // can't push the permit to another queue.
    const signed = signOffWrite(hotwork, 'acceptconfess', permit({ HOTWORK_ID: 'h', APPLY_STATUS: '1' }), [first, second], user)
    expect(signed).toMatchObject({ path: 'app/hotwork/editAcceptconfess', fields: { APPLY_STATUS: '1', SIGNTIME: `${first.time},${second.time}` }, files: { file1: second } })
    expect(signed.fields).not.toHaveProperty('STATUS')
    // Whether the permit has an id decides the path: without one it is added, with one it is
    // edited. The status comes from the caller, here '0' and then '1'.
    expect(applicationWrite(hotwork, permit({ WORK_PLACE: '罐区' }), '0', [], user)).toEqual({
      path: 'app/hotwork/add', fields: { WORK_PLACE: '罐区', ...actor, OTHER_PROTECTIVE_MEASURES: '', APPLY_STATUS: '0' },
    })
    expect(applicationWrite(hotwork, permit({ HOTWORK_ID: 'h' }), '1', [], user)).toMatchObject({ path: 'app/hotwork/edit', fields: { APPLY_STATUS: '1' } })
  })
})

/**
 * Fills every checked field, so that a row of the table below is refused only for what it
 * overrides.
 */
const filled = (kind: Kind) => Object.fromEntries(kind.checks.map(([field]) => [field, 'x']))
const span = (WORK_START_DATE: string, WORK_END_DATE: string) => ({ WORK_START_DATE, WORK_END_DATE })

// The spans sit right at their limits. Hotwork may last 8 hours at the higher levels and 72 at 二级,
// the limit included; one minute more is refused. Confinedspace must stay below 24 hours: 23:59
// passes, 24:00 does not. An approver who is left empty is no fault at 一级 or 二级, but is one while
// no level is chosen. Empty times are reported as missing, not as a wrong span.
test.each<[TextFields, string[], Kind]>([
  [{ WORK_LEVEL: '特级', ...span('2026-03-01 08:00', '2026-03-01 16:00') }, [], hotwork],
  [{ WORK_LEVEL: '9', ...span('2026-03-01 08:00', '2026-03-01 16:00') }, ['请输入高处作业级别'], kindIn('high-work')],
  [{ WORK_LEVEL: '一级', ...span('2026-03-01 08:00', '2026-03-01 16:01'), APPROVE_USER_ID: '' }, [hotwork.spans![0]!.message], hotwork],
  [{ WORK_LEVEL: '二级', ...span('2026-03-01 08:00', '2026-03-04 08:00'), APPROVE_USER_ID: '', AUDIT_USER_ID: '' }, [], hotwork],
  [{ WORK_LEVEL: '二级', ...span('2026-03-01 08:00', '2026-03-04 08:01') }, [hotwork.spans![1]!.message], hotwork],
  [{ WORK_LEVEL: '', ...span('', ''), APPROVE_USER_ID: '' }, ['请选择动火级别', '请选择工作开始时间', '请选择工作结束时间', '请选择动火审批人'], hotwork],
  [span('2026-03-01 08:00', '2026-03-02 07:59'), [], confinedspace],
  [span('2026-03-01 08:00', '2026-03-02 08:00'), [confinedspace.spans![0]!.message], confinedspace],
  [{ ...span('2026-03-01 08:00', '2026-03-01 08:00'), ANALYZE_USER_ID: '' }, ['请选择分析人', '作业开始时间不能晚于或等于结束时间，请重新选择'], confinedspace],
])('an application with %j is refused for %j', (pd, faults, kind) => {
  // Compares the whole list of messages, so their order counts too.
  expect(applicationFaults(kind, permit({ ...filled(kind), ...pd })).map(({ message }) => message)).toEqual(faults)
})

test('a signature that is on record with its time alone goes with its person too', () => {
  // There is a time but no path to a picture, so a check on the path alone would let the old
  // signature pass to the new person.
  const before = { GUARDIAN_USER_ID: 'a', GUARDIAN_USER_SIGNER_TIME: 't' }
  expect(withoutStaleSignatures(hotwork, before, { ...before, GUARDIAN_USER_ID: 'b' })).toMatchObject({ GUARDIAN_USER_SIGNER_TIME: '' })
  expect(withoutStaleSignatures(hotwork, before, before)).toMatchObject({ GUARDIAN_USER_SIGNER_TIME: 't' })
})

/**
 * A date and time without a zone is read as local time, so the result does not depend on where the
 * test runs.
 */
const now = new Date('2026-03-01T10:00').getTime()
/**
 * Gives each role both halves of a signature, the path and the time.
 */
const signedBy = (...roles: string[]) => Object.fromEntries(roles.flatMap(role => [[`${role}_USER_SIGNER_PATH`, '/s'], [`${role}_USER_SIGNER_TIME`, 't']]))
/**
 * One picture in `imgList` counts as the signature of those who were briefed.
 */
const briefed = { imgList: [{}] }

// Each row clears the gates before the one that it is about. At 5 in confinedspace the analysis
// comes first, then the guardian's signature, then the start of the work. In the checklist a row
// with STATUS '-1' needs no answers, one with '1' needs an answer to each question it has, and '0'
// is an answer. The messages count rows from 1. Gas that is 30 minutes old still passes, 31 does
// not, and a missing time counts as too old.
test.each<[string, Kind, number, TextFields, Partial<Permit>, string | undefined]>([
  ['everyone has signed, the checklist is done', hotwork, 1, signedBy('GUARDIAN', 'CONFESS'),
    { ...briefed, measuresList: [{ STATUS: '-1', QUESTION1: 'q' }, { STATUS: '1', QUESTION3: 'q', ANSWER3: '0' }] }, undefined],
  ['nobody who was briefed has signed', hotwork, 1, signedBy('GUARDIAN', 'CONFESS'), {}, '没有进行监护人、安全交底人或接受交底人签字,不能进行审核!'],
  ['an answer is missing', hotwork, 1, signedBy('GUARDIAN', 'CONFESS'), { ...briefed, measuresList: [{ STATUS: '-1' }, { STATUS: '1', QUESTION4: 'q' }] }, '第2项未填写第四项'],
  ['a row is unmarked', confinedspace, 1, { ANALYZE_USER_ID: 'a', ...signedBy('CONFESS') }, { ...briefed, measuresList: [{ QUESTION1: 'q' }] }, '第1项未勾选'],
  ['nobody analyses the gas', confinedspace, 1, {}, {}, '请选择分析人'],
  ['the gas was analysed 30 minutes ago', hotwork, 6, { ANALYZE_TIME: '2026-03-01 09:30' }, {}, undefined],
  ['the gas was analysed 31 minutes ago', hotwork, 6, { ANALYZE_TIME: '2026-03-01 09:29' }, {}, '气体检测时间已超出半小时，请重新进行气体检测'],
  ['the gas was never analysed', hotwork, 6, {}, {}, '气体检测时间已超出半小时，请重新进行气体检测'],
  ['there is no analysis to accept', confinedspace, 5, {}, {}, '没有进行气体检测,是否继续验收？'],
  ['the guardian has not signed', confinedspace, 5, {}, { gasList: [{}] }, '没有进行监护人签字,不能进行验收!'],
  ['the work has not begun', confinedspace, 5, { ...signedBy('GUARDIAN'), WORK_START_DATE: '2026-03-01 10:01' }, { gasList: [{}] }, '作业未开始之前不能进行验收'],
])('a pass when %s', (_when, kind, queue, pd, more, text) => {
  // Only the first obstacle is reported; undefined means that the pass may go ahead.
  expect(firstObstacle(at(kind, queue).gates, { permit: permit(pd, more), drawn: 1, now })?.text).toBe(text)
})

/**
 * Puts each entry of the flow into one short text, so a whole flow can be compared at a glance.
 */
const drawn = (kind: Kind, pd: TextFields) => flow(kind, pd).map(({ person, state, look }) => `${person}${state} ${look}`)

// What others add while somebody reads must not stop the decision, but a change to the content or
// to an earlier step must.
test.each<[what: string, changed: TextFields, isSame: boolean]>([
  ['signatures in the field, a new analysis and what one\'s own step left before', { GUARDIAN_USER_SIGNER_TIME: '10:00', ANALYZE_TIME: '10:00', LEADER_USER_SIGNER_TIME: '10:00' }, true],
  ['another place of work', { WORK_PLACE: '甲醇储罐旁' }, false],
  ['an earlier step, taken anew after a return', { CONFIRM_USER_SIGNER_TIME: '10:00' }, false],
])('who decides has read %s: %j', (_, changed, isSame) => {
  const pd = { WORK_PLACE: '空场地A', CONFIRM_USER_SIGNER_TIME: '08:00', LEADER_USER_SIGNER_TIME: '09:00' }
  // The step at 2 is the leader's. A new LEADER time is therefore the reader's own and ignored,
  // while CONFIRM lies before it and counts.
  expect(isSameVersion(hotwork, permit(pd), permit({ ...pd, ...changed }), at(hotwork, 2))).toBe(isSame)
})

test('the flow follows the status: skipped steps, a return and a void permit', () => {
  const people = { APPLY_USER_NAME: '甲', CONFIRM_USER_NAME: '乙', LEADER_USER_NAME: '丙', MONITOR_USER_NAME: '丁', ACCEPT_USER_NAME: '戊', AUDIT_USER_NAME: '' }
  // At 6 the steps of the auditor and the approver are behind, but nobody is named for them, so
  // they read as skipped. 戊 appears twice, as the last two entries are both his.
  expect(drawn(hotwork, { ...people, APPLY_STATUS: '6' })).toEqual([
    '甲已提交 done', '乙已审核 done', '丙已审核 done', '已跳过审核 done', '已跳过审核 done', '丁待验票 current', '戊 ahead', '戊 ahead'])
  expect(drawn(hotwork, { ...people, APPLY_STATUS: '8' }).at(-1)).toBe('戊已归档 done')
  // There is no AUDIT_USER_ID here. The name alone is enough for the step not to count as skipped.
  const byName = flow(hotwork, { APPLY_STATUS: '5', AUDIT_USER_NAME: '己', AUDIT_USER_SIGNER_TIME: 'now' })
  expect(byName[3], 'a list may bring names without ids').toMatchObject({ person: '己', state: '已审核', time: 'now' })
  // The leader's step is the current one again, so the time of the earlier signature must not
  // show. The step before it is done and keeps its time.
  const signedBefore = flow(hotwork, { ...people, APPLY_STATUS: '2', CONFIRM_USER_SIGNER_TIME: 'now', LEADER_USER_SIGNER_TIME: 'before it came back' })
  expect(signedBefore.slice(1, 3).map(({ time }) => time)).toEqual(['now', ''])
  // A return puts the applicant's entry back to waiting, names the step that sent the permit back,
  // and takes OPERATTIME as the start of the wait.
  expect(flow(hotwork, { ...people, APPLY_STATUS: '-4', OPERATTIME: 't' })[0]).toMatchObject({ person: '甲', state: '待提交', look: 'returned', message: '所在单位审核打回', since: 't' })
  // A void permit waits for nobody, so person and state are empty although the names are there.
  expect(flow(confinedspace, { ...people, APPLY_STATUS: '-99' })[0]).toMatchObject({ person: '', state: '', message: '已作废（监护人未签字）' })
})
