/*
 * Follows a hazard from its report through rectification to acceptance, and checks the rules by
 * which a phone finds out what has become of it. The first tests go through a server that is
 * started before each test and closed after it; every call names its user, since the answer
 * depends on whose turn it is. The later ones need no server: they compare the hazard as it was
 * read before with the hazard as it stands now, and decide whether something sent without an
 * answer has arrived. The last two cover the path of a hazard type and the text made from photo
 * findings.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { User } from '@/common/tool'
import { type Hazard, hasRectified, hasReviewed, type HazardRecord, isAsRead, ownAcceptance } from '@/components/hazards/hazard'
import { identified } from '@/components/hazards/identification'
import { typeWithin } from '@/components/hazards/reports'
import type { Person } from '../server/enterprise/people'
import { account, type Reply, startServer } from './server/demo'

let server: Awaited<ReturnType<typeof startServer>>
beforeEach(async () => { server = await startServer() })
afterEach(() => server.close())

/**
 * The cast tells the compiler that there are five entries, so it has to change together with the
 * list of numbers.
 */
const [safety, worker, foreman, head, general] = [1, 2, 3, 4, 10].map(account) as [Person, Person, Person, Person, Person]

/**
 * The worker always reports, and the head is named to rectify. The given fields are spread last:
 * an empty string blanks a default, and a HIDDEN_ID turns the report into a correction of that
 * hazard.
 */
async function report(fields: Record<string, string> = {}): Promise<Reply> {
  return server.call('app/hidden/appAdd', {
    HIDDENDESCR: '法兰渗漏', HIDDENPART: '反应釜', HIDDENLEVEL: 'hiddenLevel0001', HIDDENTYPE: 'types-江苏-1', RECTIFICATIONTYPE: '2',
    RECTIFICATIONDEPT: head.DEPARTMENT_ID, RECTIFICATIONOR: head.USER_ID, RECTIFICATIONDEADLINE: '2099-01-01', ...fields,
  }, worker)
}
/**
 * OTHER carries the people who accept the work as JSON text. Here it is the foreman, so the hazard
 * turns up with him next.
 */
const rectification = { RECTIFYDESCR: '已更换垫片', RECTIFICATIONTIME: '2027-01-01', HAVESCHEME: '0', OTHER: JSON.stringify([{ USER_ID: foreman.USER_ID }]) }
const isListed = async (id: string, DISPOSESTATE: string, user: Person) =>
  (await server.call('app/hidden/list', { DISPOSESTATE, showCount: '100' }, user)).varList.some((row: Reply) => row.HIDDEN_ID === id)

test('a hazard waits for one person after another, and an unqualified rectification goes back to its rectifier', async () => {
  const { pd: { HIDDEN_ID } } = await report()
  // A refusal comes back as the result 'error' and isn't thrown, so each step can be compared with
  // one word.
  const step = async (path: string, fields: Record<string, string>, user: Person) => (await server.call(`app/hidden/${path}`, { ...fields, HIDDEN_ID }, user)).result

  expect(await isListed(HIDDEN_ID, '2', head)).toBe(true)
  expect(await step('rectify', rectification, worker)).toBe('error')
  expect(await step('rectify', rectification, head)).toBe('success')
  // The same call by the same person fails the second time, because the hazard now waits for the
  // foreman.
  expect(await step('rectify', rectification, head)).toBe('error')

  expect(await isListed(HIDDEN_ID, '3', foreman)).toBe(true)
  expect(await step('check', { ISQUALIFIED: '1', CHECKDESCR: '合格' }, head)).toBe('error')
  // Turning the work down is itself a success; its effect is that the hazard is back in the head's
  // list.
  expect(await step('check', { ISQUALIFIED: '0' }, foreman)).toBe('success')
  expect(await isListed(HIDDEN_ID, '2', head)).toBe(true)

  await step('rectify', rectification, head)
  expect(await step('check', { ISQUALIFIED: '1', CHECKDESCR: '合格' }, foreman)).toBe('success')
  const { pd, checkList } = await server.call('app/hidden/goEdit', { HIDDEN_ID }, safety)
  // Both verdicts stay in the list in the order they were given, the refusal before the approval.
  expect([pd.STATE, checkList.map(({ STATUS }: Reply) => STATUS)]).toEqual(['4', ['0', '1']])
})

// The first case is refused for its combination: the same level with the default RECTIFICATIONTYPE
// '2' is accepted in the next test.
test.each([
  ['a major hazard rectified at once', { HIDDENLEVEL: 'hiddenLevel0002', RECTIFICATIONTYPE: '1', RECTIFYDESCR: '已处理' }],
  ['a report without anyone to rectify it', { RECTIFICATIONOR: '' }],
  ['a report without a description', { HIDDENDESCR: '' }],
])('refused: %s', async (_, fields) => {
  expect((await report(fields)).result).toBe('error')
})

test('a major hazard is rectified only once the management has confirmed it, and its reporter can correct it until then', async () => {
  const { pd: { HIDDEN_ID } } = await report({ HIDDENLEVEL: 'hiddenLevel0002' })
  // The message is compared and not just the result, so that a refusal for another reason can't
  // pass for this one.
  expect((await server.call('app/hidden/rectify', { ...rectification, HAVESCHEME: '1', HIDDEN_ID }, head)).message).toBe('管理人员未确认该隐患')
  expect((await report({ HIDDEN_ID, HIDDENPART: '反应釜底阀' })).pd.HIDDEN_ID).toBe(HIDDEN_ID)
  expect((await server.call('app/hidden/goEdit', { HIDDEN_ID }, general)).pd.HIDDENPART).toBe('反应釜底阀')
})

const stands = (pd: HazardRecord): Hazard => ({ pd, types: [], hImgs: [], rImgs: [], cImgs: [], sImgs: [], pImgs: [], checkList: [] })

test.each<[told: string, arrived: boolean, before: string, now: HazardRecord]>([
  ['it waits for acceptance', true, '', { STATE: '3', RECTIFYDESCR: '已更换' }],
  ['it has been turned down since', true, '', { STATE: '1', RECTIFYDESCR: '已更换' }],
  ['nothing has come since it was turned down', false, '已更换', { STATE: '1', RECTIFYDESCR: '已更换' }],
  ['somebody else has rectified it', false, '', { STATE: '3', RECTIFYDESCR: '已紧固' }],
])('after a rectification without an answer, %s: it has arrived, %s', (_, arrived, before, now) => {
  // Neither the state nor the text decides alone. In the second case the state is '1' before and
  // after, but the text is new; in the fourth the state has moved on, but with somebody else's
  // text.
  expect(hasRectified(stands({ STATE: '1', RECTIFYDESCR: before }), stands(now), { RECTIFYDESCR: '已更换' })).toBe(arrived)
})

test('a colleague\'s review of another mind isn\'t one\'s own', () => {
  const rejected = stands({ STATE: '1', REJECTREASON: '没有照片' })
  // In turn: a pass against a rejected hazard, a rejection for another reason, and the very
  // rejection that stands there.
  expect([{ ISPASS: '1' }, { ISPASS: '0', REJECTREASON: '孔洞还在' }, { ISPASS: '0', REJECTREASON: '没有照片' }].map(sent => hasReviewed(rejected, sent))).toEqual([false, false, true])
  const passed = stands({ STATE: '3', CHECKDEPT: '储运部' })
  // A department that was sent must match the one on record; a review sent without one fits any.
  expect(['储运部', '生产技术部', undefined].map(CHECKDEPT => hasReviewed(passed, { ISPASS: '1', CHECKDEPT }))).toEqual([true, false, true])
})

test('who has read a rectification hasn\'t read the one that follows a colleague\'s verdict, though it says the same', () => {
  const read = stands({ STATE: '3', RECTIFYDESCR: '已整改', RECTIFICATIONTIME: '2027-01-01' })
  // State, text and time are equal in both readings, so only the added verdict can tell them
  // apart.
  expect([[], [{ HIDDENCHECK_ID: '1', STATUS: '0' }]].map(checkList => isAsRead(read, { ...read, checkList }))).toEqual([true, false])
})

test('after an acceptance without an answer, one of another mind from the user\'s other phone isn\'t this one', () => {
  const judged = { ...stands({ STATE: '1' }), checkList: [{ HIDDENCHECK_ID: '1', CHECKORNAME: '李国强', STATUS: '0', CHECKDESCR: '' }] }
  // The name fits both times. What was sent as '1' finds no check, because the one on record has
  // STATUS '0'; what was sent as '0' finds it.
  const found = ['1', '0'].map(ISQUALIFIED => ownAcceptance(stands({ STATE: '3' }), judged, { NAME: '李国强' } as User, { ISQUALIFIED, CHECKDESCR: '' })?.check.HIDDENCHECK_ID)
  expect(found).toEqual([undefined, '1'])
})

test('a type is kept with those above it, down to the third level', () => {
  const path = ['设备', '电气', '配电', '箱柜'].map((name, place) => ({ id: String(place + 1), name }))
  // The fourth level breaks the pattern: it stands alone, with its own id and name and without the
  // three above it.
  expect([1, 2, 3, 4].map(length => typeWithin(path.slice(0, length)))).toEqual([
    { id: ['1'], name: '设备' }, { id: ['1', '2'], name: '设备/电气' }, { id: ['1', '2', '3'], name: '设备/电气/配电' }, { id: ['4'], name: '箱柜' },
  ])
})

test('what a photo shows is joined into the report; an answer without findings changes nothing', () => {
  const findings = [{ hiddenDescr: '通道堵塞', legalBasis: '消防法' }, { hiddenDescr: '箱门未关', rectificationSuggestions: '关闭箱门' }]
  // Each finding ends with a semicolon even where it has nothing to say, so the second place in
  // each text belongs to the second finding: ';关闭箱门;' begins with the gap of the first.
  expect(identified(findings.map(finding => JSON.stringify(finding)))).toMatchObject({
    HIDDENDESCR: '通道堵塞;箱门未关;', RECTIFYDESCR: ';关闭箱门;', LEGALBASIS: '消防法;;', RECTIFICATIONTYPE: '1',
  })
  expect([identified([]), identified(['not json'])]).toEqual([undefined, undefined])
})
