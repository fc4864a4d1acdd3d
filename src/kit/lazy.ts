// Code that is loaded when it is first needed. On a broken line the user is told, and the next try loads it again.
import { type AsyncComponentOptions, type Component, defineAsyncComponent } from 'vue'
import { toast } from './feedback'
import { wouldLose } from './leaving'
import { NotDone } from './request'

/**
 * Starts the app afresh, if its server answers and nothing would be lost. Many browsers remember what they couldn't load for as long as
 * the app runs, and a newer version may have replaced it.
 */
export async function startAfresh(): Promise<void> {
  const answers = await fetch(location.pathname, { cache: 'no-store' }).then(({ ok }) => ok, () => false)
  if (answers && !wouldLose()) location.reload()
}

type Load<T> = () => Promise<T>
const failed = new WeakSet<Load<unknown>>()

/** What is loaded by the same function is the same thing. */
export async function lazily<T>(load: Load<T>): Promise<T> {
  try {
    return await load()
  } catch (error) {
    console.error(error)
    toast('没有加载成功，请检查网络后重试', 2000)
    // Once the tap that has asked for it has come to its end.
    if (failed.has(load)) setTimeout(() => void startAfresh())
    failed.add(load)
    throw new NotDone('not loaded')
  }
}

/** `instead` stands in its place while it loads, and when it hasn't loaded. */
export const lazyComponent = <T extends Component>(
  load: Load<{ default: T }>, instead?: Pick<AsyncComponentOptions, 'loadingComponent' | 'errorComponent'>,
) => defineAsyncComponent({ ...instead, loader: () => lazily(load).then(loaded => loaded.default), delay: 0 })
