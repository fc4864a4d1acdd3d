// The one way into a checklist, from its card or its QR code. An enterprise may let people check their own
// checklists only.
import { store } from '@/common/tool'
import { toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { type CallOptions, useServer } from '@/kit/request'

export interface Checklist {
  LISTMANAGER_ID: string
  NAME: string
  /** Who is responsible for it. */
  USER_ID: string
  /** "1" on a package-responsibility checklist. */
  BAO_BAO_TYPE?: string
}

const folder = '/pages/application/hidden-trouble-investigation/hidden-trouble-app'

export function useChecklistEntry() {
  const page = usePage()
  const { post } = useServer()
  let ownOnly: boolean | undefined

  const entry = {
    /** Asks for the enterprise's rule; once it is on, it stays on while the page lives. */
    async askRule(options?: CallOptions) {
      const { pd } = await post<{ pd: { CORPFUNC_ID?: string } }>('app/corpfunc/findByKey', { FKEY: 'examine' },
        { loading: '加载中', refused: '系统异常', ...options })
      ownOnly ||= Boolean(pd?.CORPFUNC_ID)
    },

    async open({ LISTMANAGER_ID, NAME, USER_ID, BAO_BAO_TYPE }: Checklist) {
      if (ownOnly === undefined) await entry.askRule()
      if (ownOnly && USER_ID !== store.loginUserId) toast('仅允许检查本人清单', 2000)
      else page.open(`${folder}/hidden-trouble-spot`, { listId: LISTMANAGER_ID, listName: NAME, baoBaoType: BAO_BAO_TYPE })
    },

    /** Opens the checklist whose code has been scanned. */
    async openCode(code: string, lists: Iterable<Checklist>) {
      const found = [...lists].find(({ LISTMANAGER_ID }) => LISTMANAGER_ID === code)
      if (found) await entry.open(found)
      else toast('无法检查该清单', 2000)
    },
  }
  return entry
}
