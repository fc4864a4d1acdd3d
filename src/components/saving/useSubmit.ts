// Submits what a page has gathered, and then leaves it: that comes to its end though the user leaves meanwhile, and the page below then
// shows it anew.
import { dialog, loading, toast } from '@/kit/feedback'
import { onBackKey, openPages, type Page, usePage } from '@/kit/pages'
import { NotDone } from '@/kit/request'
import { trackWork } from '@/kit/work'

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
    if (await dialog.ask({ message: `${lack(unsent())}，离开后不会再上传`, confirm: '离开', cancel: '继续上传' })) page.goback(backSteps)
  }

  async function end(below: Page[]) {
    hasEnded = true
    const told = typeof text === 'function' ? text() : text
    if (told) toast(page.closed ? `${page.title}：${told}` : told, ms, { success: tick })
    // Who has left before sees it come, wherever he has gone back to.
    if (page.closed) return below.filter(page => !page.closed).at(-1)?.mark()
    if (atOnce) return page.goback(backSteps)
    // The button that saved stays held until the page has gone.
    await new Promise<void>(resolve => page.after(ms, () => resolve(page.goback(backSteps))))
  }

  /** Runs a submission to its end, also when its page closes meanwhile, and then leaves the page. */
  return async function submit(work: () => Promise<unknown>) {
    const below = openPages.slice(0, Math.max(openPages.indexOf(page), 0))
    // What is changed from here on would no longer travel along: the keyboard closes, and nothing takes a touch until the end.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    const done = loading('请稍候', { page, holds: true })
    try {
      await page.keepBusy(() => trackWork(work(), { from: page }), { leave: () => page.goback(backSteps) })
    } catch (error) {
      // Somebody else was faster, or an answer got lost: what the pages below show may be old.
      if (error instanceof NotDone) below.slice(-backSteps).forEach(page => page.mark())
      throw error
    } finally {
      done()
    }
    await end(below)
  }
}
