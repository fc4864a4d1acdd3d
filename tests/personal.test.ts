// Leave from duty: how a request reads, and what the user may do with it.
import { expect, test } from 'vitest'
import { setUser } from '@/common/tool'
import { type Leave, rightsOn, statusText } from '@/pages/my/offduty/pieces/leave'
import { account } from './server/demo'

const leave = (more: Partial<Leave>): Leave => ({ OFFDUTY_ID: 'leave', ...more })

// '-1' has three readings. With ISDELETE '0' the request was sent back; with '1' it was cancelled,
// by the applicant if OPERATOR equals CREATOR and otherwise by the approver. An unknown status
// gives an empty text.
test.each([
  [{ REVIEW_STATUS: '0' }, '待审批'],
  [{ REVIEW_STATUS: '-1', ISDELETE: '0', CREATOR: 'a', OPERATOR: 'b' }, '审批打回'],
  [{ REVIEW_STATUS: '-1', ISDELETE: '1', CREATOR: 'a', OPERATOR: 'a' }, '申请人取消'],
  [{ REVIEW_STATUS: '-1', ISDELETE: '1', CREATOR: 'a', OPERATOR: 'b' }, '审批人取消'],
  [{ REVIEW_STATUS: '2' }, '无需审批'],
  [{ REVIEW_STATUS: '7' }, ''],
])('%o reads %s', (fields, text) => expect(statusText(leave(fields))).toBe(text))

const today = '2026-05-10'
const [worker, leader] = [account(2), account(4)]
const pending = { REVIEW_STATUS: '0', USER_ID: worker.USER_ID, REVIEW_USER_ID: leader.USER_ID, STARTTIME: today, ENDTIME: today }

// The approver may cancel until the leave begins and decide until it ends. The text 'undefined' as
// approver counts as nobody named, and then a leader may decide.
test.each([
  ['its approver', leader, {}, 'decides cancels'],
  ['its applicant', worker, {}, 'cancels changes'],
  ['its approver once it has begun', leader, { STARTTIME: '2026-05-09' }, 'decides'],
  ['its approver when it is over', leader, { STARTTIME: '2026-05-08', ENDTIME: '2026-05-09' }, ''],
  ['a leader where nobody is named', leader, { REVIEW_USER_ID: 'undefined' }, 'decides'],
  ['a leader where another one is named', leader, { REVIEW_USER_ID: account(1).USER_ID }, ''],
  ['its approver after the decision', leader, { REVIEW_STATUS: '1' }, ''],
])('%s', (_, user, more, allowed) => {
  // `rightsOn` is given no user, so the one it judges by has to be set first.
  setUser(user)
  // Joins the names of the rights that are granted, in the order of the object's keys.
  expect(Object.entries(rightsOn(leave({ ...pending, ...more }), today)).filter(([, may]) => may).map(([right]) => right).join(' ')).toBe(allowed)
})
