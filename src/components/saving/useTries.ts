// For a form in a layer above its own page: once the layer has closed, the page shows what has come of each try, also of one
// that got no answer.
import { onUnmounted } from 'vue'
import { usePage } from '@/kit/pages'

/** Gives what to call before each try. */
export function useTries(): () => void {
  const page = usePage()
  let isTried = false
  onUnmounted(() => { if (isTried) page.mark() })
  return () => { isTried = true }
}
