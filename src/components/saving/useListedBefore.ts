// For records without a time of their own: what the server lists as the form opens, where nobody waits for it. So a record that a try
// without an answer has left can be told from one that said the same before.
import type { CallOptions } from '@/kit/request'

const quiet = { loading: '', refused: '', undelivered: '' }

/** Gives the ids that were listed. Where the line was broken then, it asks now: that belongs before the first write. */
export function useListedBefore(list: (options: CallOptions) => Promise<readonly unknown[]>) {
  let listed = list(quiet).catch(() => undefined)
  return async function listedBefore(): Promise<ReadonlySet<unknown>> {
    const ids = await listed ?? await list({})
    listed = Promise.resolve(ids)
    return new Set(ids)
  }
}
