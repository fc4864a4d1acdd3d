// Submits what a page has gathered, and then leaves it; the page below shows it anew.
import { dialog, loading, toast } from '@/kit/feedback'
import { onBackKey, openPages, usePage } from '@/kit/pages'
import { NotDone } from '@/kit/request'

/** How a page ends that has saved everything. */
export interface Ending {
  /** Pages to go back. */
  backSteps?: number
  /** What the user reads, if anything, and for how long. */
  text?: string | (() => string)
  ms?: number
  tick?: boolean
  /** The page below shows the text; otherwise this one stays for that time. */
  atOnce?: boolean
  /** What the user reads of files that haven't arrived. */
  lack?: (files: number) => string
}

export const filesLack = (files: number) => `还有 ${files} 个文件没有上传`

/** `unsent` counts the files that still have to follow what has been saved. */
export function useSubmit({ backSteps = 1, text = '提交成功', ms = 1500, tick = false, atOnce = false, lack = filesLack }: Ending, unsent: () => number) {
  const page = usePage()
  let hasEnded = false

  onBackKey(() => {
    // Who doesn't wait until the success has been shown arrives no differently.
    if (hasEnded) page.goback(backSteps)
    else if (unsent()) void leave()
    return hasEnded || unsent() > 0
  })
  async function leave() {
    if (await dialog.ask({ message: `${lack(unsent())}，离开后不会再上传`, confirm: '离开', cancel: '继续上传', page })) page.goback(backSteps)
  }

  async function end() {
    hasEnded = true
    const told = typeof text === 'function' ? text() : text
    if (told) toast(told, ms, { success: tick })
    if (atOnce) return page.goback(backSteps)
    // The button that saved stays held until the page has gone.
    await new Promise<void>(resolve => page.after(ms, () => resolve(page.goback(backSteps))))
  }

  /** Runs a submission to its end, and then leaves the page. Until the record has its answer, the user can't; then he can give up its files. */
  return async function submit(work: () => Promise<unknown>) {
    // What is changed from here on would no longer travel along: the keyboard closes, and nothing takes a touch until the end.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    const below = openPages.slice(0, openPages.indexOf(page)).slice(-backSteps)
    const done = loading('请稍候', { page, holds: true })
    try {
      await page.keepBusy(work, { back: () => (unsent() ? void leave() : toast('正在提交，请稍候')) })
    } catch (error) {
      // Somebody else was faster, or an answer got lost: what the pages below show may be old.
      if (error instanceof NotDone) below.forEach(page => page.mark())
      throw error
    } finally {
      done()
    }
    await end()
  }
}
