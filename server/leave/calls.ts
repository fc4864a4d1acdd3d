// The calls around leave from duty: asking for it, deciding, cancelling.
import { type Call, type Calls, Refusal } from '../http/call'
import { people, type Person } from '../enterprise/people'
import { addLeave, approversOf, foundLeave, isOffDuty, type Leave, leaves, mayDecide, needsApproval, setup, shownLeave, today } from './record'
import './samples'

/**
 * Answers the leave calls on the shared `leaves` list, whose records are changed in place. `add`
 * and `edit` pass their fields through `requested`, which throws a Refusal before anything is
 * stored. `review` and `cancel` both run through `decide` and differ in who is allowed and what
 * gets written. `add` and `edit` take the caller from `user`, while `decide` looks the person up
 * by the OPERATOR field.
 */
function requested(fields: Call['fields'], user: Person) {
  const { STARTTIME = '', ENDTIME = '', DESCR = '', REVIEW_USER_ID } = fields
  // Dates are `YYYY-MM-DD` text, so comparing the strings compares the days. A leave of one day,
  // with both dates equal, passes.
  if (STARTTIME < today() || ENDTIME < STARTTIME) throw new Refusal('离岗时间有误')
  if (!DESCR) throw new Refusal('缺少离岗原因')
  const approver = approversOf(user).find(({ USER_ID }) => USER_ID === REVIEW_USER_ID)
  if (needsApproval() && !approver) throw new Refusal('审批人无权审批')
  return { STARTTIME, ENDTIME, DESCR, approver }
}

/** A request is decided once; the same decision may arrive twice. */
function decide({ fields }: Call, isAllowed: (leave: Leave, user: Person) => boolean, decision: Pick<Leave, 'REVIEW_STATUS' | 'ISDELETE'>) {
  const leave = foundLeave(fields.OFFDUTY_ID)
  const user = people.find(({ USER_ID }) => USER_ID === fields.OPERATOR)
  if (!user || !isAllowed(leave, user)) throw new Refusal('无权处理这条离岗申请')
  if (!fields.REVIEW_DESC) throw new Refusal('缺少意见')
  // A rejection and a cancellation both have status "-1", so ISDELETE is needed to tell them
  // apart. A repeat has to come from the same operator.
  const isRepeated = leave.OPERATOR === user.USER_ID && leave.REVIEW_STATUS === decision.REVIEW_STATUS && leave.ISDELETE === decision.ISDELETE
  // A leave that needed no approval has status "2", which no decision carries, so it is refused
  // here as well.
  if (leave.REVIEW_STATUS !== '0' && !isRepeated) throw new Refusal('离岗申请已处理')
  Object.assign(leave, decision, { REVIEW_DESC: fields.REVIEW_DESC, OPERATOR: user.USER_ID })
}

export const calls: Calls = {
  'app/offduty/getSetup': () => ({ pd: setup }),
  'app/sys/listUserLeader': ({ user }) => ({ userList: approversOf(user).map(({ USER_ID, NAME }) => ({ USER_ID, NAME })) }),
  'app/offduty/goEdit': ({ fields }) => ({ pd: shownLeave(foundLeave(fields.OFFDUTY_ID)) }),
  'app/offduty/list': ({ fields, user }) => ({
    page: { totalPage: 1 },
    varList: leaves.filter(leave => leave.applicant === user || (fields.TYPE === 'edit' ? mayDecide(leave, user) : fields.ISMAIN === '1')).map(shownLeave),
  }),

  'app/offduty/add'({ fields, user }) {
    addLeave(user, requested(fields, user))
    // A pending leave doesn't count as off duty, so a new request that awaits approval doesn't
    // turn this to "1".
    return { ISREST: isOffDuty(user) }
  },
  'app/offduty/edit'({ fields, user }) {
    const leave = foundLeave(fields.OFFDUTY_ID)
    if (leave.applicant !== user || leave.REVIEW_STATUS !== '0') throw new Refusal('离岗申请已处理，不能修改')
    Object.assign(leave, requested(fields, user))
    return { ISREST: isOffDuty(user) }
  },
  'app/offduty/review'(call) {
    // Whatever isn't "1" counts as a rejection, a missing field included.
    const REVIEW_STATUS = call.fields.REVIEW_STATUS === '1' ? '1' : '-1'
    decide(call, mayDecide, { REVIEW_STATUS, ISDELETE: '0' })
  },
  'app/offduty/cancel': call => decide(call, (leave, user) => [leave.applicant, leave.approver].includes(user), { REVIEW_STATUS: '-1', ISDELETE: '1' }),
}

export const openCalls = ['app/offduty/getSetup', 'app/offduty/goEdit', 'app/offduty/review', 'app/offduty/cancel']
