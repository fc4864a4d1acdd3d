// Saves an application, as a draft or submitted. A try whose answer got lost leaves no second permit behind.
import { store } from '@/common/tool'
import { useFaults } from '@/components/forms/faults'
import type { Fields as Sent, Server } from '@/kit/request'
import { applicationFaults, isSameApplication } from './application'
import { isApplicants } from './chain'
import type { Kind } from './kind'
import { type Fields, idField, type Permit, statusOf } from './record'
import { type usePermit, useSending } from './usePermit'
import { applicationWrite } from './writes'

export function useApplicationSaving(kind: Kind, { find }: Pick<ReturnType<typeof usePermit>, 'find'>) {
  const { add, change, submit } = useSending()
  const passes = useFaults()
  const id = idField(kind)

  /** The applicant's permits that can't be told from the one that was sent. */
  async function alike({ post }: Server, sent: Sent): Promise<string[]> {
    const { varList = [] } = await post<{ varList: Fields[] }>(
      `app/${kind.server}/list`, { CREATOR: store.loginUserId, APPLY_STATUS: sent.APPLY_STATUS, tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 } })
    return varList.filter(row => isSameApplication(kind, row, sent)).map(row => row[id] ?? '')
  }

  return async function save({ pd }: Permit, status: '0' | '1') {
    if (status === '1' && !passes(applicationFaults(kind, pd).at(-1))) return
    const write = (own: Fields) => applicationWrite(kind, own, status, store.loginUser!)
    // A draft can be saved again and again; a submission is known by its status.
    const isSubmitted = ({ pd: now }: Permit) => status === '1' && statusOf(now) === 1
    await submit(() => (pd[id]
      ? change(write(pd), () => find(now => isApplicants(statusOf(now.pd)), isSubmitted))
      : add(write(pd), alike, { mend: found => write({ ...pd, [id]: found }) })))
  }
}
