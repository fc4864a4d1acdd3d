// Brings a step of a submission to its end. On a page that has closed there is no button to try again with: a question stands in
// its place.
import { dialog } from '@/kit/feedback'
import type { Page } from '@/kit/pages'
import { NotDone, Refused } from '@/kit/request'
import { trackWork } from '@/kit/work'

/** What can't go on, however often it is tried, or has been given up. The user knows. */
export class Stopped extends NotDone {}

/** The question may come just as the back key is pressed: only its own button gives up. */
export const givesUp = async (title: string | undefined, message: string) =>
  await dialog.open({ title, message, confirm: '重新提交', cancel: '放弃' }) === 'cancel'

/** `lack` says what is missing as long as the step isn't done. */
export function retry<T>(page: Page, step: () => Promise<T>, lack: () => string): Promise<T> {
  async function bring(): Promise<T> {
    for (;;) {
      try {
        return await step()
      } catch (error) {
        if (!page.closed || !(error instanceof NotDone) || error instanceof Stopped) throw error
        const reason = error instanceof Refused ? error.reply.message ?? '' : error.message
        if (await givesUp(page.title, `${lack()}\n${reason}`.trim())) throw new Stopped(reason)
      }
    }
  }
  return trackWork(bring())
}
