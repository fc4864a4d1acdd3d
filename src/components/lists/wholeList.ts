// A list that the server hands out whole, in the shape that `PagedList.vue` shows.
import { reactive } from 'vue'
import type { PagedList } from './pagedList'

export function useWholeList<T>(load: (search: string) => Promise<T[]>): PagedList<T> {
  let run = 0
  const list: PagedList<T> = reactive({
    rows: [], search: '', state: 'asking', isEnd: true,
    async getQuery() {
      const mine = run += 1
      if (!list.rows.length) list.state = 'asking'
      try {
        const rows = await load(list.search)
        if (mine !== run) return
        list.rows = rows as typeof list.rows
        list.state = 'shown'
      } catch (error) {
        // What was there stays; why nothing new has come has been told.
        if (mine === run && !list.rows.length) list.state = 'failed'
        throw error
      }
    },
    async scrolltolower() {},
  }) as PagedList<T>
  return list
}
