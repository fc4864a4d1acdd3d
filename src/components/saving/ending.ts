// How a page ends that has saved everything: it says so for a moment and goes back to a page that shows it anew.
import { toast } from '@/kit/feedback'
import { onBackKey, usePage } from '@/kit/pages'

export function useEnding({ backSteps = 1, text = '提交成功', ms = 1500, success = false } = {}) {
  const page = usePage()
  let isOver = false
  // Who doesn't wait for that moment to pass arrives no differently.
  onBackKey(() => {
    if (isOver) page.goback(backSteps)
    return isOver
  })

  return function end() {
    isOver = true
    page.working = false
    toast(text, ms, { success })
    // The button that saved stays held until the page has gone.
    return new Promise<void>(resolve => page.after(ms, () => resolve(page.goback(backSteps))))
  }
}
