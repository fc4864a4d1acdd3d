/*
 * Pins the small helpers that many pages can share, from dates, file names and versions to
 * permissions, trees, form checks and the signature pen. Each test stands alone and mostly
 * compares a plain input with its result; the tap guard is driven by fake timers and the pen by a
 * stub in place of a canvas. The import of distinctPush brings in no name: it is there for the
 * method that it adds to arrays.
 */
import { expect, test, vi } from 'vitest'
import '@/common/distinctPush'
import { readTime } from '@/common/times'
import { formatDate, isImage, noMultipleClicks } from '@/common/tool'
import { type FormRecord, missing } from '@/components/forms/form'
import { addItems } from '@/components/selectors/otherItems'
import { permissionsOf } from '@/components/session/session'
import { createPen } from '@/components/signature/signaturePen'
import { readTree } from '@/components/trees/tree'
import { isNewer } from '@/pages/index/version'

// The last pattern shows that each token is replaced once: the second hh stays as it is.
test.each([
  ['yyyy-MM-dd hh:mm:ss', '2026-03-05 07:08:09'],
  ['yy-M-d h:m', '26-3-5 7:8'],
  ['hh:mm hh', '07:08 hh'],
])('a date written as %s', (pattern, text) => {
  // Date counts months from zero, so 2 is March.
  expect(formatDate(new Date(2026, 2, 5, 7, 8, 9), pattern)).toBe(text)
  expect(formatDate(new Date('nothing'), pattern)).toBe('')
})

// A date without a time must become midnight on the phone, whereas Date itself reads such a text
// as UTC. The fourth text has a time but no date, and gives nothing.
test.each([
  ['2026-03-05', '2026-03-05 00:00:00'],
  ['2026-03-05 07:08', '2026-03-05 07:08:00'],
  ['2026-03-05 07:08:09.0', '2026-03-05 07:08:09'],
  ['undefined 23:59:59', ''],
  [undefined, ''],
])('the server writes %s: %s on the phone', (sent, text) => expect(formatDate(readTime(sent), 'yyyy-MM-dd hh:mm:ss')).toBe(text))

// Only the last ending counts, and in either case of letters.
test.each([['a.PNG', true], ['clip.mp4', false], ['photo', false], ['a.tar.gz', false]])('%s is a picture: %s', (name, picture) => {
  expect(isImage(name)).toBe(picture)
})

// The parts are compared as numbers, since as text 10 would come before 9. A part left out counts
// as zero, so 2.4 equals 2.4.0.
test.each([['2.4.10', '2.4.9', true], ['2.5', '2.4.6', true], ['2.4.6', '2.4.6', false], ['2.4', '2.4.0', false], ['', '2.4.6', false]])(
  'version %s is newer than %s: %s', (version, installed, newer) => { expect(isNewer(version, installed)).toBe(newer) })

test('the tap guard runs a handler once while it works, and at least two seconds apart', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'debug').mockReturnValue()
  const guard = { noClick: true }
  const handler = vi.fn(() => new Promise(resolve => setTimeout(resolve, 5000)))
  const tap = () => void noMultipleClicks(guard, handler)
  // The taps fall at 0, 1900 and 4400 ms, and the handler works until 5000. The second comes too
  // soon; the third is late enough, but the work still goes on. The tap after the loop, at 5400,
  // gets through.
  for (const wait of [0, 1900, 2500]) {
    await vi.advanceTimersByTimeAsync(wait)
    tap()
  }
  expect(handler).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1000)
  tap()
  expect(handler).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('the menu grants the permissions', () => {
  const row = (menu_NAME: string, hasMenu: boolean, ...sub: string[]) => ({ menu_NAME, hasMenu, subMenu: sub.map(name => ({ menu_NAME: name, hasMenu: true })) })
  // One granted row is enough where a name stands twice. 公司级承诺公告 grants nothing here, neither at
  // the top nor beneath a row that isn't granted itself.
  expect(permissionsOf([row('动火作业管理', false), row('动火作业管理', true), row('公司级承诺公告', true), row('安全承诺', false, '公司级承诺公告')]))
    .toEqual({ eightWork: true, hotwork: true })
  expect(permissionsOf([row('安全承诺', true, '班组级承诺公告'), row('设备设施管理', true)]))
    .toEqual({ 'commitment': true, 'commitment-team': true, 'speEquip': true })
})

test('a choice joins the text unless it stands there as a whole item', () => {
  expect(addItems('', ['A1', 'A12'])).toEqual({ text: 'A1,A12', left: 0 })
  expect(addItems('A12, B2', ['A1', 'A12', 'B2'])).toEqual({ text: 'A12, B2,A1', left: 0 })
  // With a limit of 8, 'A1,B2' has 5 characters and ',C34' would make 9. The D would fit, but
  // after the first item that doesn't, the rest is left too.
  expect(addItems('A1', ['B2', 'A1', 'C34', 'D'], 8)).toEqual({ text: 'A1,B2', left: 2 })
})

test('a list takes only items that it doesn\'t hold', () => {
  const list: unknown[] = ['b', '1']
  // The number 1 is added beside the text '1', and the second 'a' finds the first one already
  // there.
  list.distinctPush('a', 'b', 'a', 1)
  expect(list).toEqual(['b', '1', 'a', 1])
})

test('a tree keeps its levels, whatever the server calls the children', () => {
  expect(readTree('[{"id":"1","name":"a","nodes":[{"id":"2","name":"b","children":[{"id":"3","name":"c"}]}]}]'))
    .toMatchObject([{ id: '1', children: [{ id: '2', children: [{ id: '3', children: [] }] }] }])
})

test('checks name what is missing, in their own order', () => {
  const checks = [['A', '请输入A'], ['B', '请输入B', record => record.A === 'x'], ['C', '请选择C']] as const satisfies Parameters<typeof missing>[1]
  const messages = (record: FormRecord) => missing({ ...record }, checks).map(({ message }) => message)
  // '0' is an answer while an empty list is none, and B isn't asked for, because its condition
  // needs A to be 'x'.
  expect(messages({ A: '0', C: [] })).toEqual(['请选择C'])
  expect(messages({ A: 'x' })).toEqual(['请输入B', '请选择C'])
})

test('the pen is thin where the hand is fast, and never leaves its limits', () => {
  const context = { beginPath() {}, moveTo() {}, bezierCurveTo: vi.fn(), stroke() {}, fill() {} }
  const pen = createPen(context as unknown as CanvasRenderingContext2D)
  pen.move(0, 0, 0)
  pen.move(200, 0, 10)
  // 10 ms over a chord of 100 px: (0.1 + 0.5) × 1.5
  expect(pen.radius).toBeCloseTo(0.9)
  expect(context.bezierCurveTo).toHaveBeenCalledTimes(8)
  pen.lift()
  pen.move(5, 5, 100)
  // No time over no distance is 0/0, and that must not spoil the radius, which also outlasts the
  // lifting of the pen.
  pen.move(5, 5, 100)
  expect(pen.radius).toBeCloseTo(0.9)
  // Resting for 800 ms without moving would widen the line without end; 6 is where it stops.
  pen.move(5, 5, 900)
  expect(pen.radius).toBe(6)
})
