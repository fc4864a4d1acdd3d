// Saves an application, kept or submitted. A try whose answer got lost leaves no second one behind.
import { store } from '@/common/tool'
import { applicationChecks } from '@/components/entry-approval/application'
import { applicationFields, type Fields, isApplicants, saidBefore, statuses, statusOf } from '@/components/entry-approval/approval'
import type { Approval, useApproval } from '@/components/entry-approval/useApproval'
import { textOf } from '@/components/forms/form'
import { useForm } from '@/components/forms/useForm'
import { sameText } from '@/components/saving/sameText'
import { usePage } from '@/kit/pages'
import type { Server } from '@/kit/request'

type Standing = Pick<ReturnType<typeof useApproval>, 'ask' | 'check' | 'find' | 'stop' | 'isUnchanged'>

export function useApplicationSaving({ ask, check, find, stop, isUnchanged }: Standing) {
  const page = usePage()
  /** Where the application stands in the end, whichever try has brought it there. */
  let status: number = statuses.submitted
  const { isSaved, add, change, submit } = useForm({ text: () => (status === statuses.stored ? '已经暂存为待提交数据' : '提交成功') })

  /** The user's applications with the same number, and where they stand. */
  const known = new Map<string, number>()
  async function alike({ post, user }: Server, { APPROVENUMBER }: Fields): Promise<string[]> {
    const { varList = [] } = await post<{ varList: Fields[] }>(
      'app/limitspaceapprove/list', { PRINCIPAL: user?.USER_ID, PAGEFLAG: '1', STATUS: '', tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 } })
    const found = varList.filter(row => textOf(row.APPROVENUMBER) === APPROVENUMBER).map((row): [string, number] => [String(row.LIMITSPACEAPPROVE_ID), statusOf(row)])
    for (const [id, standing] of found) known.set(id, standing)
    return found.map(([id]) => id)
  }

  async function save(pd: Fields, asked: number) {
    const USER = store.loginUserId
    const write = () => {
      const sent: Fields = { ...pd, STATUS: asked, USER }
      return {
        path: `app/limitspaceapprove/${pd.LIMITSPACEAPPROVE_ID ? 'edit' : 'add'}`, options: { refused: '系统错误' },
        fields: Object.fromEntries(applicationFields.map(field => [field, sent[field]])),
      }
    }
    /** Others may have taken their steps since. */
    const isSubmitted = ({ pd: now }: Approval) => asked === statuses.submitted && statusOf(now) >= asked && statusOf(now) < statuses.returned
    const isReturnedSince = (now: Fields) => statusOf(now) === statuses.returned && saidBefore(statuses.returned).some(field => !sameText(now[field], pd[field]))
    // After a save without an answer, the server may hold what that one has sent.
    const mayChange = ({ pd: now }: Approval) => isApplicants(now) && (page.isUnsure ? !isReturnedSince(now) : isUnchanged(now, statuses.returned))
    const saveAgain = () => change(write(), () => find(isSubmitted, mayChange), { first: () => check(mayChange) })
    await submit(pd, applicationChecks, async () => {
      status = asked
      if (pd.LIMITSPACEAPPROVE_ID) return saveAgain()
      await add(write(), alike, {
        found: async id => { if (known.get(id)! >= statuses.returned) stop(await ask(id)) },
        mend(id) {
          if (known.get(id) === statuses.stored) {
            pd.LIMITSPACEAPPROVE_ID = id
            return saveAgain()
          }
          // An earlier try has submitted it: it is out of the work leader's hands.
          status = statuses.submitted
        },
      })
    })
  }
  return { isSaved, save }
}
