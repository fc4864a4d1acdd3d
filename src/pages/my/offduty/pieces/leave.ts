// A request for leave from duty, and what its state allows.
import { store } from '@/common/tool'
import type { CallOptions, Server } from '@/kit/request'

export type Leave = Partial<Record<
  | 'USER_ID' | 'USER_NAME' | 'DEPARTMENTNAME_ALL' | 'POSTNAME' | 'STARTTIME' | 'ENDTIME' | 'DESCR' | 'REVIEW_USER_ID' | 'REVIEW_USER_NAME'
  | 'REVIEW_USER_DEPARTMENTNAME' | 'REVIEW_STATUS' | 'REVIEW_DESC' | 'ISDELETE' | 'CREATOR' | 'OPERATOR', string>> & { OFFDUTY_ID: string }

/** Read when a request no longer stands as the user has seen it. */
export const CHANGED = '离岗申请已有变化，请查看'

/** `rejected` is said differently in lists and on the request's own page. */
export function statusText({ REVIEW_STATUS, ISDELETE, CREATOR, OPERATOR }: Leave, rejected = '审批打回'): string {
  if (REVIEW_STATUS === '-1' && ISDELETE === '1') return CREATOR === OPERATOR ? '申请人取消' : '审批人取消'
  return { '0': '待审批', '1': '审批通过', '-1': rejected, '2': '无需审批' }[REVIEW_STATUS as string] ?? ''
}

/** Nothing when the request names nobody. */
export const approverOf = ({ REVIEW_USER_NAME, REVIEW_USER_DEPARTMENTNAME = '' }: Leave) =>
  (REVIEW_USER_NAME ? `${REVIEW_USER_NAME} [${REVIEW_USER_DEPARTMENTNAME}]` : '')

/** What the user may do with a pending request. Days are compared as texts. */
export function rightsOn({ REVIEW_STATUS, REVIEW_USER_ID, USER_ID, STARTTIME = '', ENDTIME = '' }: Leave, today: string) {
  const user = store.loginUserId
  const isPending = REVIEW_STATUS === '0'
  const isAhead = isPending && STARTTIME >= today
  const namesNobody = !REVIEW_USER_ID || REVIEW_USER_ID === 'undefined'
  return {
    decides: isPending && ENDTIME >= today && (REVIEW_USER_ID === user || (namesNobody && store.loginUser?.ISLEADER === '1')),
    cancels: isAhead && [USER_ID, REVIEW_USER_ID].includes(user),
    changes: isAhead && USER_ID === user,
  }
}

/** "edit" lists what the user may still deal with, "show" what he may read. */
export async function listLeaves({ post, user }: Server, TYPE: 'edit' | 'show', options?: CallOptions): Promise<Leave[]> {
  const { DEPARTMENT_ID, ISMAIN, ISSUPERVISE } = user!
  const { varList = [] } = await post<{ varList: Leave[] }>('app/offduty/list', {
    ...TYPE === 'show' && { ISMAIN, ISSUPERVISE }, DEPARTMENT_ID, TYPE,
  }, { query: { showCount: -1, currentPage: 1 }, loading: '加载中...', ...options })
  return varList
}

export async function readLeave({ post }: Server, OFFDUTY_ID: string): Promise<Leave | undefined> {
  const { pd } = await post<{ pd: Leave }>('app/offduty/goEdit', { OFFDUTY_ID }, { identity: false, loading: '请稍候', refused: '错误' })
  return pd
}
