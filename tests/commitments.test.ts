// Safety commitments: what keeps one from being sent, and how the signed one reads.
import { expect, test } from 'vitest'
import { faultIn, linesOf } from '@/components/commitments/level'
import { company } from '@/pages/application/commitment-company/level'
import { team } from '@/pages/application/commitment-team/level'
import { letterOf } from '@/pages/my/promise/pieces/letter'
import { calls } from '../server/calls'
import { account, type Reply } from './server/demo'

/**
 * Thirty days to the minute, the longest period that the cases below let pass.
 */
const period = { START_TIME: '2026-05-01 08:00', END_TIME: '2026-05-31 08:00' }
/**
 * Every question gets an answer that could be mistaken for none: '-1' for the fields that begin
 * with RADIO, '0' for the rest. The period is spread last, so its times stand whatever the
 * questions have put there.
 */
const filled = { ...Object.fromEntries(team.groups.flatMap(({ questions }) => questions.map(([field]) => [field, field.startsWith('RADIO') ? '-1' : '0']))), ...period }

// One message comes back however much is wrong, and the cases pin which one wins: too long a
// period beats the signature, the signature beats a missing answer, and a missing START_TIME beats
// a missing RADIO16.
test.each([
  ['zero and 否 are answers, and thirty days may pass', {}, true, undefined],
  ['a minute more may not, whatever else is missing', { END_TIME: '2026-05-31 08:01', INPUT1: '' }, false, '只能选择30天内的日期'],
  ['the signature comes before the answers', { INPUT1: '' }, false, '请签字'],
  ['of all that is missing the last is said, by number and not by place', { INPUT15: '', INPUT19: '', RADIO1: '' }, true, '请选择风险辨识、作业许可及管控措施的落实情况'],
  ['a count whose label needs its group', { INPUT4: '', INPUT16: '' }, true, '请输入班组安全状态运行数'],
  ['the period is checked last', { RADIO16: '', START_TIME: '' }, true, '请选择承诺时间'],
])('%s', (_name, changes, isSigned, message) => {
  expect(faultIn(team, { ...filled, ...changes }, isSigned)?.message).toBe(message)
})

test('an announcement reads in sentences, and only a 1 is a yes', () => {
  const record = { INPUT1: '4', INPUT2: '3', INPUT3: '0', INPUT4: '1', INPUT14: '2', INPUT15: '反应釜 4 台', RADIO2: 1, RADIO3: '-1', RADIO4: '1', RADIO5: '1' }
  // Each piece of a line has its value between the text before and after it. A missing count
  // leaves nothing between them, as in 其中运行处.
  const read = (groups: typeof team.groups) =>
    groups.flatMap(group => linesOf(group, record)).map(line => line.map(({ before, value, after }) => before + value + after).join(''))
  expect(read(company.groups)[0]).toBe('生产装置4套，其中运行3套，停产0套，检修1套。')
  expect(read(team.groups)).toEqual(expect.arrayContaining([
    '处于试生产情况：是', '处于开停车情况：停', '承包商作业2处，管控情况：受控', '变更情况：是', '落实审批程序情况：否',
    '岗位主要设备（装置）名称、数量反应釜 4 台，其中运行处，停产处，检修处。',
  ]))
})

test('a letter without items, for which the server has an empty text, can be read and signed', () => {
  expect(letterOf({ TEXT: '遵守规程' }, '', [{ USERNAME: '周启明' }])).toEqual({ TEXT: '遵守规程', DETAIL: [], COVERPEOPLE: '周启明' })
})

test('a department commits itself once at a time, and is read by those above it alone', () => {
  const signature = { name: 'signature.jpg', type: 'image/jpeg', content: new Uint8Array(1) }
  // The handler is called directly, so what it throws reaches the test, and one that returns
  // nothing counts as an empty reply.
  const as = (number: number, action: string, fields: Record<string, string> = {}, files = {}): Reply =>
    calls[`app/commitment/team/${action}`]!({ fields, query: {}, files, user: account(number) }) ?? {}
  const now = { START_TIME: '2000-01-01 00:00', END_TIME: '2000-01-02 00:00', SIGNER_TIME: '2000-01-01 00:00' }
  const names = (number: number) => as(number, 'list').varList.map(({ SIGN_USER_NAME }: Reply) => SIGN_USER_NAME)

  expect(as(4, 'check')).toMatchObject({ result: 'error', msg: '本部门的安全承诺仍在承诺期内' })
  // A period from the year 2000 is refused as well: the dates sent don't get round the commitment
  // that stands.
  expect(() => as(4, 'add', { ...filled, ...now }, { FFILE: signature })).toThrow('仍在承诺期内')
  expect(() => as(3, 'add', { ...filled, ...now })).toThrow('请签字')
  as(3, 'add', { ...filled, ...now }, { FFILE: signature })
  expect(names(4)).toContain('李国强')
  expect(names(14)).toEqual([])
})
