// Brings a step of a submission to its end. On a page that has closed there is no button to try again with: a question stands in
// its place.
import { dialog } from '@/kit/feedback'
import type { Page } from '@/kit/pages'
import { NotDone, Refused } from '@/kit/request'
import { underway } from '@/kit/underway'

/** What can't go on, however often it is tried, or has been given up. The user knows. */
export class Stopped extends NotDone {}

/** What is known of a submission that hasn't succeeded: a try without an answer may have arrived. */
const outcome = ({ isUnsure, lacksFiles }: Page) => (isUnsure ? `没有得到确认，可能已经提交${lacksFiles ? '，但文件还没有上传' : ''}` : '没有提交成功')

/** Ends a submission that can't go on. `tellHere` says so on its page; whoever has left that reads it all the same. */
export function stopWork(page: Page, reason: string, tellHere: () => void): never {
  if (page.closed) void dialog.tell(page.isUnsure && reason ? reason : `${outcome(page)}\n${reason}`.trim(), page.title)
  else tellHere()
  throw new Stopped(reason)
}

/** `lack` says what is missing as long as the step isn't done. */
export type Insist = <T>(step: () => Promise<T>, lack?: () => string) => Promise<T>

export function insistOn(page: Page): Insist {
  async function bring<T>(step: () => Promise<T>, lack: () => string): Promise<T> {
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
  return (step, lack = () => outcome(page)) => underway(bring(step, lack))
}
