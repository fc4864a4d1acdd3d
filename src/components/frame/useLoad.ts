// What a page loads to show it, in the states that `LoadState.vue` knows.
import { shallowReactive } from 'vue'
import { type Page, usePage } from '@/kit/pages'
import { sentFrom } from '@/kit/work'

/** Loads at once. A reply without anything to show counts as not loaded. A page that begins a new record mostly has no query. */
export function useLoad<T>(ask: () => Promise<T | undefined>, isNew = !Object.keys(usePage().query).length) {
  const page = usePage()
  const isSame = ({ route, query }: Page) => route === page.route && JSON.stringify(query) === JSON.stringify(page.query)
  async function load() {
    if (loaded.state === 'failed') loaded.state = 'asking'
    try {
      // The user would read a record as it was before his own change, and write that back with the next one.
      const sent = isNew ? undefined : sentFrom(isSame, page)
      // Else it asks at once: only then can it do so quietly.
      if (sent) await sent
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
