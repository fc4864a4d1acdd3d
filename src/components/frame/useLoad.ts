// What a page loads to show it, in the states that `LoadState.vue` knows.
import { shallowReactive } from 'vue'

/** Loads at once. A reply without anything to show counts as not loaded. */
export function useLoad<T>(ask: () => Promise<T | undefined>) {
  const loaded = shallowReactive({
    shown: undefined as T | undefined,
    state: 'asking' as 'asking' | 'shown' | 'failed',
    async load() {
      if (loaded.state === 'failed') loaded.state = 'asking'
      try {
        loaded.shown = await ask()
      } finally {
        loaded.state = loaded.shown === undefined ? 'failed' : 'shown'
      }
    },
  })
  void loaded.load()
  return loaded
}
