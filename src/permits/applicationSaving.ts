// Saves an application, as a draft or submitted. A try whose answer got lost leaves no second permit behind.
import type { Ref } from 'vue'
import { store } from '@/common/tool'
import { toast } from '@/kit/feedback'
import { useServer } from '@/kit/request'
import { applicationFaults, isSameApplication } from './application'
import { isApplicants } from './chain'
import type { Kind } from './kind'
import { type Fields, idField, type Permit, statusOf } from './record'
import { type usePermit, useSending } from './usePermit'
import { applicationWrite, type Write } from './writes'

export function useApplicationSaving(kind: Kind, permit: Ref<Permit | undefined>, isStill: ReturnType<typeof usePermit>['isStill']) {
  const { post } = useServer()
  const id = idField(kind)
  let sent: Write['fields'] = {}

  /** The id of a new permit that the last try has left on the server. */
  async function findSent(): Promise<string | undefined> {
    const { varList = [] } = await post<{ varList: Fields[] }>(
      `app/${kind.server}/list`, { CREATOR: store.loginUserId, APPLY_STATUS: sent.APPLY_STATUS, tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 } })
    return varList.find(row => isSameApplication(kind, row, sent))?.[id]
  }

  const send = useSending(async () => {
    const { pd } = permit.value!
    pd[id] ||= await findSent() ?? ''
    return !pd[id] || isStill(now => isApplicants(statusOf(now.pd)))
  })

  return async function save({ pd }: Permit, status: '0' | '1') {
    const fault = status === '1' && applicationFaults(kind, pd).at(-1)
    if (fault) return toast(fault)
    await send(() => {
      const write = applicationWrite(kind, pd, status, store.loginUser!)
      sent = write.fields
      return write
    })
  }
}
