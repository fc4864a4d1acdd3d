// How many permit steps wait for the user. The home screen and the menu of high-risk work show the same numbers.
import { store } from '@/common/tool'
import { onShow } from '@/kit/pages'
import { useServer } from '@/kit/request'
import { permitKinds } from './permitKinds'

/** Counts them in each kind whenever the page is shown. Where the server doesn't say, the last number stays. */
export function usePendingSteps() {
  const { post } = useServer()
  onShow(() => {
    // What is answered after a sign-out must not reach the next user.
    const { pendingSteps } = store
    permitKinds.forEach(async ({ key, server }) => {
      const { result, count = {} } = await post<{ count: Record<string, number> }>(
        `app/${server}/countCheck`, { tm: Date.now() }, { refused: '', undelivered: '' })
      if (result === 'success') pendingSteps[key] = Object.values(count).reduce<number>((sum, waiting) => sum + Number(waiting), 0)
    })
  })
}
