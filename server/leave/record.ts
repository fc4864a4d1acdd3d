// Leave from duty: the requests, who may decide them, and who is off duty today.
import { newId, now, Refusal } from '../http/call'
import { people, type Person } from '../enterprise/people'

export interface Leave {
  OFFDUTY_ID: string
  applicant: Person
  approver?: Person
  STARTTIME: string
  ENDTIME: string
  DESCR: string
  /** Pending, approved, rejected or cancelled, or needing no approval. */
  REVIEW_STATUS: '0' | '1' | '-1' | '2'
  REVIEW_DESC: string
  ISDELETE: '0' | '1'
  OPERATOR: string
}

export const leaves: Leave[] = []
export const today = () => now().slice(0, 10)

/** "2": a request has to name its approver. With anything else it needs no approval at all. */
export const setup = { SETUP_STATE: '2' }
export const needsApproval = () => setup.SETUP_STATE === '2'
/** Nobody can approve for the electricians yet. */
export const approversOf = (user: Person) => (user.DEPARTMENT_ID === 'dept-electric' ? []
  : people.filter(({ ISLEADER, CORPINFO_ID, USER_ID }) => ISLEADER === '1' && CORPINFO_ID === user.CORPINFO_ID && USER_ID !== user.USER_ID))

/** "1" while a valid leave covers today. */
export const isOffDuty = (user: Person) => (leaves.some(({ applicant, STARTTIME, ENDTIME, REVIEW_STATUS }) =>
  applicant === user && ['1', '2'].includes(REVIEW_STATUS) && STARTTIME <= today() && today() <= ENDTIME) ? '1' : '0')

export const mayDecide = ({ applicant, approver }: Leave, user: Person) =>
  (approver ? approver === user : user.ISLEADER === '1' && user.CORPINFO_ID === applicant.CORPINFO_ID)

export function foundLeave(id = ''): Leave {
  const leave = leaves.find(({ OFFDUTY_ID }) => OFFDUTY_ID === id)
  if (!leave) throw new Refusal('离岗申请不存在')
  return leave
}

export function addLeave(applicant: Person, given: Partial<Leave>): Leave {
  const leave: Leave = {
    OFFDUTY_ID: newId(), applicant, STARTTIME: '', ENDTIME: '', DESCR: '', REVIEW_STATUS: needsApproval() ? '0' : '2', REVIEW_DESC: '',
    ISDELETE: '0', OPERATOR: applicant.USER_ID, ...given,
  }
  leaves.unshift(leave)
  return leave
}

export const shownLeave = ({ applicant, approver, ...leave }: Leave) => ({
  ...leave, CORPINFO_ID: applicant.CORPINFO_ID, USER_ID: applicant.USER_ID, CREATOR: applicant.USER_ID, USER_NAME: applicant.NAME,
  DEPARTMENTNAME_ALL: applicant.DEPARTMENT_NAME, POSTNAME: applicant.POST_NAME,
  REVIEW_USER_ID: approver?.USER_ID ?? '', REVIEW_USER_NAME: approver?.NAME ?? '', REVIEW_USER_DEPARTMENTNAME: approver?.DEPARTMENT_NAME ?? '',
})
