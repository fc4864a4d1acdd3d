// Work that goes on without its page, in the name of the user who has begun it. Whoever signs out or ends the app meanwhile is
// asked; the app itself waits for its end.
import { watch } from 'vue'
import { dialog, loading } from './feedback'
import type { Page } from './pages'

const running = new Map<Promise<unknown>, Kind>()
interface Kind {
  /** Waits for the line for as long as that takes. A sign-out doesn't end it; the end of the app would. */
  lasting?: boolean
  /** The page from which the user has sent it. */
  from?: Page
}

/** Counts the work as under way until it has ended. */
export function trackWork<T>(work: Promise<T>, kind: Kind = {}): Promise<T> {
  const end = () => running.delete(work)
  running.set(work, kind)
  work.then(end, end)
  return work
}

export const isUnderway = () => running.size > 0

/** Whether the user may sign out or end the app, though something of his is on its way. */
export const mayGo = async () =>
  !isUnderway() || dialog.ask({ message: '还有内容正在提交，现在退出可能会丢失', confirm: '退出', cancel: '继续等待' })

type IsSuch = (left: Page) => boolean
const leftFrom = (isSuch: IsSuch) => [...running].flatMap(([work, { from }]) => (from?.closed && isSuch(from) ? [{ work, from }] : []))

/** Ends with what the user has sent from such a page before he left it; a `page` that waits for that shows it. Undefined where nothing is under way. */
export function sentFrom(isSuch: IsSuch, page?: Page): Promise<unknown> | undefined {
  const sent = leftFrom(isSuch).map(({ work }) => work)
  return sent.length ? Promise.allSettled(sent).finally(page && loading('请稍候', { page, holds: true })) : undefined
}

/** Ends once each such page has answered the one that opened it, or can't any more: files may still follow what it has sent. */
export const answeredFrom = (isSuch: IsSuch) => Promise.allSettled(
  leftFrom(left => isSuch(left) && left.given.value === undefined)
    .map(({ work, from }) => Promise.race([work, new Promise(resolve => watch(from.given, resolve))])))

/** Resolves once nothing is under way but lasting work. */
export async function allEnded(): Promise<void> {
  const left = () => [...running].filter(([, kind]) => !kind.lasting).map(([work]) => work)
  while (left().length) await Promise.allSettled(left())
}
