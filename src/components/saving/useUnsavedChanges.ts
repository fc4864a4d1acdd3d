// Lets the back key ask before something is lost that the user has filled in. The pieces of a form do this by themselves.
import { onScopeDispose } from 'vue'
import { type Input, usePage } from '@/kit/pages'

/**
 * `read` gives what has been filled in; it is compared with what stood there before the user touched the page. Undefined as long
 * as nothing can be filled in.
 */
export function useUnsavedChanges(read: () => unknown) {
  const { inputs } = usePage()
  const held = (): string | undefined => JSON.stringify(read())
  let before: string | undefined
  const input: Input = {
    touch: () => { before ??= held() },
    isChanged() {
      const now = held()
      return before !== undefined && now !== undefined && now !== before
    },
    settle: () => { before = held() },
  }
  inputs.add(input)
  onScopeDispose(() => inputs.delete(input))
}
