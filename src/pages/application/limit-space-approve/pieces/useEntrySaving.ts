// Saves an application, kept or submitted. A try whose answer got lost leaves no second one behind.
import { store } from '@/common/tool'
import { applicationChecks } from '@/components/entry-approval/application'
import { applicationFields, isApplicants, saidBefore, statuses, statusOf } from '@/components/entry-approval/approval'
import type { Approval, useApproval } from '@/components/entry-approval/useApproval'
import { textOf } from '@/components/forms/form'
import { useForm } from '@/components/forms/useForm'
import { sameText } from '@/components/saving/sameText'
import type { Fields, Server } from '@/kit/request'
import { createdSinceNow } from '@/kit/serverTime'

type Standing = Pick<ReturnType<typeof useApproval>, 'read' | 'ask' | 'check' | 'stop' | 'isUnchanged'>

export function useEntrySaving({ read, ask, check, stop, isUnchanged }: Standing) {
  /** Where the application stands in the end, whichever try has brought it there. */
  let status: number = statuses.submitted
  const { isSaved, writeOnce, submit } = useForm({ text: () => (status === statuses.stored ? '已经暂存为待提交数据' : '提交成功') })
  const isSinceOpened = createdSinceNow()

  /** The user's new application with the same number. Others may have gone on with it. */
  async function findNew({ post, user }: Server, { APPROVENUMBER }: Fields): Promise<string | undefined> {
    const { varList = [] } = await post<{ varList: Fields[] }>(
      'app/limitspaceapprove/list', { PRINCIPAL: user?.USER_ID, PAGEFLAG: '1', STATUS: '', tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 } })
    const found = varList.find(row => textOf(row.APPROVENUMBER) === APPROVENUMBER && isSinceOpened(textOf(row.CREATTIME)))
    return found && textOf(found.LIMITSPACEAPPROVE_ID)
  }

  async function save(pd: Fields, asked: number) {
    const write = () => {
      const sent: Fields = { ...pd, STATUS: asked, USER: store.loginUserId }
      return {
        path: `app/limitspaceapprove/${pd.LIMITSPACEAPPROVE_ID ? 'edit' : 'add'}`, options: { refused: '系统错误' },
        fields: Object.fromEntries(applicationFields.map(field => [field, sent[field]])),
      }
    }
    const isReturnedSince = (now: Fields) => statusOf(now) === statuses.returned && saidBefore(statuses.returned).some(field => !sameText(now[field], pd[field]))

    /** One that was only kept is changed from then on, like any other. */
    async function arrived(server: Server, sent: Fields) {
      const id = pd.LIMITSPACEAPPROVE_ID || await findNew(server, sent)
      if (!id) return
      const now = await ask(id)
      // Others may have taken their steps since.
      if (now && statusOf(sent) === statuses.submitted && statusOf(now.pd) >= statuses.submitted && statusOf(now.pd) < statuses.returned) {
        status = statuses.submitted
        return {}
      }
      if (!now || !isApplicants(now.pd) || isReturnedSince(now.pd)) return stop(now)
      pd.LIMITSPACEAPPROVE_ID = id
      read.value = { ...now.pd }
    }

    async function first() {
      if (pd.LIMITSPACEAPPROVE_ID) await check(({ pd: now }: Approval) => isApplicants(now) && isUnchanged(now, statuses.returned))
    }

    await submit(pd, applicationChecks, () => {
      status = asked
      return writeOnce(write, arrived, { first })
    })
  }
  return { isSaved, save }
}
