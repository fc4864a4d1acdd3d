// The off-duty flag, and the notice that checklists don't concern who is off duty.
import { store } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { UPGRADING, useServer } from '@/kit/request'

const checklistHome = '/pages/application/hidden-trouble-investigation/hidden-trouble-app/hidden-trouble-app'

export function useOffDuty() {
  const page = usePage()
  const { post } = useServer()
  return {
    /** Asks the server anew whether the user is off duty. */
    async load() {
      const { ISREST } = await post<{ ISREST: string }>('app/offduty/isRest', {}, { refused: '', undelivered: UPGRADING })
      if (ISREST !== undefined) store.isRest = ISREST
    },
    /** Opens the checklists, unless the user is off duty. */
    openChecklists(query?: { isIndex: number }) {
      if (store.isRest === '1') void dialog.open({ title: '提示', message: '您处于离岗状态，无需检查清单。', confirm: '返回', cancel: false })
      else page.open(checklistHome, query)
    },
  }
}
