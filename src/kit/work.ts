// Work that waits for the line as long as that takes, without a page. A sign-out doesn't end it; the end of the app would, so whoever
// wants that is asked.
import { dialog } from './feedback'

const running = new Set<Promise<unknown>>()

/** Counts the work as under way until it has ended. */
export function trackWork<T>(work: Promise<T>): Promise<T> {
  const end = () => running.delete(work)
  running.add(work)
  work.then(end, end)
  return work
}

export const isUnderway = () => running.size > 0

/** Whether the user may end the app, though something of his is on its way. */
export const mayGo = async () =>
  !isUnderway() || dialog.ask({ message: '还有内容正在提交，现在退出可能会丢失', confirm: '退出', cancel: '继续等待' })
