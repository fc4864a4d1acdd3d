// Code that is loaded when it is first needed. On a broken line the user is told, and the next try loads it again.
import { type AsyncComponentOptions, type Component, defineAsyncComponent } from 'vue'
import { toast } from './feedback'
import { NotDone } from './request'

export async function lazily<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load()
  } catch (error) {
    console.error(error)
    toast('没有加载成功，请检查网络后重试', 2000)
    throw new NotDone('not loaded')
  }
}

/** `instead` stands in its place while it loads, and when it hasn't loaded. */
export const lazyComponent = <T extends Component>(
  load: () => Promise<{ default: T }>, instead?: Pick<AsyncComponentOptions, 'loadingComponent' | 'errorComponent'>,
) => defineAsyncComponent({ ...instead, loader: () => lazily(load).then(loaded => loaded.default), delay: 0 })
