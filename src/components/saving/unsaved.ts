// Asks before the back key takes away what the user has entered.
import { dialog } from '@/kit/feedback'
import { onBackKey, usePage } from '@/kit/pages'

export function useUnsaved(isUnsaved: () => boolean, message = '填写的内容还没有提交，离开后不会保留') {
  const page = usePage()
  onBackKey(() => {
    const asks = isUnsaved()
    if (asks) void leave()
    return asks
  })
  async function leave() {
    if (await dialog.ask({ message, confirm: '离开', cancel: '留下' })) page.back()
  }
}
