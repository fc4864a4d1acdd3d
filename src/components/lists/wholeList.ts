// A list that the server hands out whole, in the shape that `PagedList.vue` shows.
import { reactive } from 'vue'
import { usePage } from '@/kit/pages'
import type { PagedList } from './pagedList'
import { restart, rowsOf } from './question'

/** `filters` gives what else than the search text the rows are asked for with. */
export function useWholeList<T>(load: (search: string) => Promise<T[]>, filters: () => unknown = () => ''): PagedList<T> {
  const page = usePage()
  let run = 0
  const list: PagedList<T> = reactive({
    rows: [], search: '', searched: '', question: '', state: 'asking', isEnd: true,
    async getQuery() {
      const { quiet } = page
      // Asked for quietly, the rows and their question stay until an answer comes.
      if (!quiet) {
        run += 1
        restart(list, filters())
      }
      const mine = run
      try {
        const rows = rowsOf(await load(list.searched))
        if (mine !== run) return
        list.rows = rows as typeof list.rows
        list.state = 'shown'
      } catch (error) {
        // What was there stays; why nothing new has come has been told.
        if (mine === run && !quiet && !list.rows.length) list.state = 'failed'
        throw error
      }
    },
    async scrolltolower() {},
  }) as PagedList<T>
  return list
}
