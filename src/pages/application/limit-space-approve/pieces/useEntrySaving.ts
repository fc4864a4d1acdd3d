// Saves an application, kept or submitted. A try whose answer got lost leaves no second one behind.
import { store } from '@/common/tool'
import { applicationChecks } from '@/components/entry-approval/application'
import { applicationFields, type Fields, isApplicants, saidBefore, statuses, statusOf } from '@/components/entry-approval/approval'
import type { Approval, useApproval } from '@/components/entry-approval/useApproval'
import { textOf } from '@/components/forms/form'
import { useForm } from '@/components/forms/useForm'
import { sameText } from '@/components/saving/sameText'
import type { Server } from '@/kit/request'
import { fromNowOn } from '@/kit/serverTime'

type Standing = Pick<ReturnType<typeof useApproval>, 'ask' | 'check' | 'find' | 'stop' | 'isUnchanged'>

export function useEntrySaving({ ask, check, find, stop, isUnchanged }: Standing) {
  /** Where the application stands in the end, whichever try has brought it there. */
  let status: number = statuses.submitted
  const { isSaved, add, change, submit, isUnanswered } = useForm({ text: () => (status === statuses.stored ? '已经暂存为待提交数据' : '提交成功') })

  /** Where the user's applications stand. */
  const known = new Map<string, number>()
  const isSinceOpened = fromNowOn()

  /** The user's applications of a status, or of any, with the same number. */
  async function listed({ post, user }: Server, { APPROVENUMBER }: Fields, STATUS: unknown): Promise<Fields[]> {
    const { varList = [] } = await post<{ varList: Fields[] }>(
      'app/limitspaceapprove/list', { PRINCIPAL: user?.USER_ID, PAGEFLAG: '1', STATUS, tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 } })
    const rows = varList.filter(row => textOf(row.APPROVENUMBER) === APPROVENUMBER)
    for (const row of rows) known.set(String(row.LIMITSPACEAPPROVE_ID), statusOf(row))
    return rows
  }
  const idsOf = (rows: readonly Fields[]) => rows.map(({ LIMITSPACEAPPROVE_ID }) => String(LIMITSPACEAPPROVE_ID))
  const alike = async (server: Server, sent: Fields) => idsOf(await listed(server, sent, sent.STATUS))
  const moved = async (server: Server, sent: Fields) => idsOf((await listed(server, sent, '')).filter(({ CREATTIME }) => isSinceOpened(textOf(CREATTIME))))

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
    const mayChange = ({ pd: now }: Approval) => isApplicants(now) && (isUnanswered() ? !isReturnedSince(now) : isUnchanged(now, statuses.returned))
    const saveAgain = () => change(write(), () => find(isSubmitted, mayChange), { first: () => check(mayChange) })
    await submit(pd, applicationChecks, async () => {
      status = asked
      if (pd.LIMITSPACEAPPROVE_ID) return saveAgain()
      await add(write(), alike, {
        moved,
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
