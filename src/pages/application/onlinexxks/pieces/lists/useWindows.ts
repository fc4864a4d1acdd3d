// Lets the rows of a list count to the start and the end of their windows, each second. The server's clock counts: on a phone that
// is ahead, exams would be over before they begin.
import { ref, watch } from 'vue'
import type { PagedList } from '@/components/lists/pagedList'
import { every } from '@/kit/pages'
import { serverTime } from '@/kit/serverTime'
import { countdown, type Step, stepAt, stepNames, type Window } from './windows'

export function useWindows<T extends object>(list: PagedList<T>, { windowOf, arrives, tick }: {
  windowOf: (row: T) => Window
  /** Whether a row that arrives counts, is over already, or has no state at all. */
  arrives: (row: T, step?: Step) => 'counts' | 'over' | 'stateless'
  /** Sees each counting row each second; after the one that finds its window over the row counts no more. */
  tick: (row: T, step: Step, toStart: number) => void
}) {
  /** The time of the last tick; rows that have just arrived wait for theirs. */
  const now = ref(0)
  let counting = new Set<T>()
  let over = new Set<T>()

  watch(() => list.rows, rows => {
    now.value = 0
    const kinds = rows.map(row => [row, arrives(row, stepAt(windowOf(row), serverTime()))] as const)
    counting = new Set(kinds.filter(([, kind]) => kind === 'counts').map(([row]) => row))
    over = new Set(kinds.filter(([, kind]) => kind === 'over').map(([row]) => row))
  }, { flush: 'sync' })

  every(1000, () => {
    const time = serverTime()
    for (const row of counting) {
      const window = windowOf(row)
      const step = stepAt(window, time)
      if (!step) continue
      if (step === '3') {
        counting.delete(row)
        over.add(row)
      }
      tick(row, step, window.start - time)
    }
    now.value = time
  })

  /** What a row shows now. */
  return function shown(row: T): { step?: Step, name: string, left: string } {
    const time = now.value
    const window = windowOf(row)
    const step = over.has(row) ? '3' : time && counting.has(row) ? stepAt(window, time) : undefined
    return { step, name: step ? stepNames[step] : '', left: step === '1' ? countdown(window.start - time) : step === '2' ? countdown(window.end - time) : '' }
  }
}
