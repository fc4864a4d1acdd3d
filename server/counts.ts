// What waits for a user and what has been done, as the home screen, the badges and the selectors ask for it. The
// answers are samples until the module that keeps the records gives them.
import { timeText } from './call'
import { checksMade, checksToDo } from './checks'
import type { Person } from './enterprise'

const hasWork = (user: Person) => user.USERNAME === '13800000001'

/** To check, to rectify, overdue, to accept, accepted. */
export const hazardCounts = (user: Person) =>
  ({ dpc: checksToDo(user), ...hasWork(user) ? { dzg: 3, ycq: 1, dys: 2, yys: 12 } : { dzg: 0, ycq: 0, dys: 0, yys: 0 } })

/** Checks made, hazards found and hazards accepted by the people of these departments, or by one user. */
export function inspectionFigures(of: { user: Person } | { departments: string[] }) {
  const share = 'user' in of ? Number(hasWork(of.user)) : of.departments.length
  const made = checksMade(person => ('user' in of ? person === of.user : of.departments.includes(person.DEPARTMENT_ID)))
  return { check_count: made, hidden_count: 9 * share, rectify_count: 7 * share }
}

/** The enterprise's latest hazards, newest first. */
export const latestHazards = (_corpinfoId: string) => [
  ['反应釜安全阀铅封缺失，校验标签已过期', '陈大勇'], ['消防通道堆放物料', '赵静怡'], ['装卸台静电接地夹锈蚀', '丁伟'],
  ['配电柜门未关闭', '高磊'], ['临边护栏松动，存在坠落风险', '李国强'], ['洗眼器水压不足', '郑晓雯'],
].map(([HIDDENDESCR, CREATORNAME], index) => ({
  HIDDEN_ID: `sample-${index + 1}`, HIDDENDESCR, CREATORNAME, CREATTIME: timeText(new Date(Date.now() - (index * 5 + 1) * 3_600_000)),
}))

/** Server words of the permit kinds. */
export const permitKinds = ['hotwork', 'confinedspace', 'highwork', 'hoisting', 'electricity', 'breakground', 'blindboard', 'cutroad']

/** How many permits of a kind wait for the user, by step. */
export const pendingSteps = (_kind: string, user: Person): Record<string, number> => ({ COUNTBACK: Number(hasWork(user)) })

/** Numbers of the enterprise's permits of every kind. */
export const permitNumbers = (_corpinfoId: string) => ['DH-2026-001', 'DH-2026-0012', 'SX-2026-003', 'GC-2026-007']

/** Whether a safety commitment waits for the user's signature. */
export const hasUnsignedCommitment = (user: Person) => user.USERNAME === '13800000013'

/** The questionnaire that is open for the user, if any. */
export const openSurvey = (user: Person) => (hasWork(user) ? 'survey-1' : '')
