// How many permit steps wait for the user. The home screen and the menu of high-risk work show the same numbers.
import { store } from '@/common/tool'
import { onShow } from '@/kit/pages'
import { type Reply, useServer } from '@/kit/request'
import { permitKinds } from './permitKinds'

interface Waiting { count: Record<string, number> }

/** Counts them in each kind whenever the page is shown. Where the server doesn't say, the last number stays. */
export function usePendingSteps() {
  const { post } = useServer()
  onShow(async () => {
    // What is answered after a sign-out must not reach the next user, who gets a new object.
    const { pendingSteps } = store
    // One after another: what the user taps meanwhile needn't wait for them all.
    for (const { key, server } of permitKinds) {
      const { result, count = {} } = await post<Waiting>(`app/${server}/countCheck`, { tm: Date.now() }, { refused: '', undelivered: '' })
        .catch((): Reply<Waiting> => ({}))
      if (result === 'success') pendingSteps[key] = Object.values(count).reduce((sum, waiting) => sum + Number(waiting), 0)
    }
  })
}
