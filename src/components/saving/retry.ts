// Brings a step of a submission to its end. On a page that has closed there is no button to try again with: a question stands in
// its place.
import { dialog } from '@/kit/feedback'
import type { Page } from '@/kit/pages'
import { NotDone, Refused } from '@/kit/request'
import { trackWork } from '@/kit/work'

/** What can't go on, however often it is tried, or has been given up. The user knows. */
export class Stopped extends NotDone {}

/** `lack` says what is missing as long as the step isn't done. */
export function retry<T>(page: Page, step: () => Promise<T>, lack: () => string): Promise<T> {
  async function bring(): Promise<T> {
    for (;;) {
      try {
        return await step()
      } catch (error) {
        if (!page.closed || !(error instanceof NotDone) || error instanceof Stopped) throw error
        const reason = error instanceof Refused ? error.reply.message ?? '' : error.message
        if (!await dialog.ask({ title: page.title, message: `${lack()}\n${reason}`.trim(), confirm: '重新提交', cancel: '放弃' })) throw new Stopped(reason)
      }
    }
  }
  return trackWork(bring())
}
