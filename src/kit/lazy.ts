// Code that is loaded when it is first needed. On a broken line the user is told, and the next try loads it again.
import { type Component, defineAsyncComponent } from 'vue'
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

export const lazyComponent = <T extends Component>(load: () => Promise<{ default: T }>) =>
  defineAsyncComponent(() => lazily(load).then(loaded => loaded.default))
