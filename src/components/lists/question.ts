// What a list has been asked for: its filters and its search text.
import type { PagedList } from './pagedList'

/** Starts a list again. Rows that answered another question go first; those of the same one stay until there are new ones. */
export function restart(list: PagedList<unknown>, filters: unknown) {
  const question = JSON.stringify([list.search, filters])
  if (question === list.question && list.state !== 'failed') return
  Object.assign(list, { question, searched: list.search, rows: [], state: 'asking' })
}

/** The rows of a reply. Anything else than a list must not read as an empty one. */
export function rowsOf<T>(sent: T[] = []): T[] {
  if (!Array.isArray(sent)) throw new TypeError('The server has sent no list')
  return sent
}
