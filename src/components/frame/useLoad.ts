// What a page loads to show it, in the states that `LoadState.vue` knows.
import { shallowReactive } from 'vue'

/** Loads at once. A reply without anything to show counts as not loaded. */
export function useLoad<T>(ask: () => Promise<T | undefined>) {
  async function load() {
    if (loaded.state === 'failed') loaded.state = 'asking'
    try {
      loaded.shown = await ask()
    } finally {
      loaded.state = loaded.shown === undefined ? 'failed' : 'shown'
    }
  }
  let running: Promise<void> | undefined
  const loaded = shallowReactive({
    shown: undefined as T | undefined,
    state: 'asking' as 'asking' | 'shown' | 'failed',
    /** Who asks while it loads waits for the same answer. */
    load: () => running ??= load().finally(() => { running = undefined }),
  })
  void loaded.load()
  return loaded
}
