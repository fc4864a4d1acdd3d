// Sample requests: one in each state, and one for each way to decide.
import { people } from '../enterprise/people'
import { timeText } from '../http/call'
import { addLeave, type Leave } from './record'

/**
 * Fills the shared `leaves` list when the module is imported. Dates are counted in days from the
 * present, so the samples stay current, while people are picked by their place in `people`,
 * starting at 1. `addLeave` puts each request in front, so the last call here comes first in the
 * list.
 */
const day = (ahead: number) => timeText(new Date(Date.now() + ahead * 86_400_000)).slice(0, 10)
const person = (number: number) => people[number - 1]!

function sample(applicant: number, from: number, to: number, DESCR: string, approver?: number, more: Partial<Leave> = {}) {
  addLeave(person(applicant), { STARTTIME: day(from), ENDTIME: day(to), DESCR, approver: approver ? person(approver) : undefined, ...more })
}

// From yesterday to 30 days ahead and approved, so this person is off duty today.
sample(12, -1, 30, '脚踝扭伤，医生建议休息一个月', 4, { REVIEW_STATUS: '1', REVIEW_DESC: '同意，安心养伤', OPERATOR: person(4).USER_ID })
sample(7, -9, -8, '参加设备展会', undefined, { REVIEW_STATUS: '2' })
sample(1, -20, -18, '家中有事', 10, { REVIEW_STATUS: '-1', REVIEW_DESC: '大检修期间请调整日期', OPERATOR: person(10).USER_ID })
sample(1, -15, -13, '家中有事', 10, { REVIEW_STATUS: '1', REVIEW_DESC: '同意', OPERATOR: person(10).USER_ID })
sample(1, 9, 10, '外出培训', 10, { REVIEW_STATUS: '-1', ISDELETE: '1', REVIEW_DESC: '培训改期' })
sample(3, 5, 6, '回老家办理手续', 1, { REVIEW_STATUS: '-1', ISDELETE: '1', REVIEW_DESC: '该时段人手不足，已电话说明', OPERATOR: person(1).USER_ID })
// Its last day has passed without a decision.
sample(5, -6, -5, '体检', 1)
sample(8, -1, 1, '陪护家人就医', 1)
sample(2, 2, 4, '参加孩子的家长会，并带老人复查', 1)
// With no approver named, `mayDecide` accepts a leader of the same enterprise.
sample(9, 3, 3, '办理居住证')
sample(1, 7, 8, '参加安全总监复训', 10)
