// A list that the server hands out page by page.
import { shallowReactive } from 'vue'
import { type Fields, type Reply, useServer } from '@/kit/request'
import type { QueryValues } from '@/kit/pages'

export interface ListReply<T> { varList: T[], page: { totalPage?: number, totalResult?: number } }

interface ListCall<T> {
  path: string
  /** The list's own filters, read anew for each request. */
  fields?: () => Fields
  /** What goes into the address beside the page's number. */
  query?: () => QueryValues
  /** Where the page's number travels: in the address, or in the body with the total of the reply before. */
  paging?: 'query' | 'body'
  /** Rows a page; -1 asks for all at once. */
  showCount?: number
  /** The body field of the search text; false in a list that can't be searched. */
  searchField?: string | false
  /** The field by which a row is known, so that none stands there twice when others have come in between two pages. */
  id?: keyof T
  /** Text of the loading indicator while the first page is asked for. */
  loading?: string
  /** Sees the whole reply, for what it holds beside the rows. */
  read?: (reply: Reply<ListReply<T>>) => void
}

export interface PagedList<T> {
  rows: T[]
  /** What the search field holds. */
  search: string
  state: 'asking' | 'shown' | 'failed'
  isEnd: boolean
  /** Starts again from the first page. */
  getQuery: () => Promise<void>
  /** Asks for the next page. */
  scrolltolower: () => Promise<void>
}

export function usePagedList<T>({
  path, fields = () => ({}), query = () => ({}), paging = 'query', showCount = -1, searchField = 'KEYWORDS', id, loading = '请稍候', read = () => {},
}: ListCall<T>): PagedList<T> {
  const { post } = useServer()
  const inBody = paging === 'body'
  let run = 0
  let currentPage = 1
  let totalResult = 0
  let asking = false

  async function load(page: number, indicator?: string) {
    const place = { showCount, currentPage: page }
    const reply = await post<ListReply<T>>(path, {
      tm: Date.now(), ...fields(), ...(searchField && { [searchField]: list.search }), ...(inBody && { ...place, totalResult }),
    }, { loading: indicator, query: inBody ? query() : { ...place, ...query() } })
    read(reply)
    return { rows: reply.varList ?? [], page: reply.page ?? {} }
  }

  const unseen = (rows: T[], before: readonly T[]) => {
    const known = new Set(id && before.map(row => row[id]))
    return id ? rows.filter(row => !known.has(row[id])) : rows
  }

  // A reply belongs to the run that asked for it: after a new search, what an older one finds is dropped.
  async function ask(indicator?: string) {
    const mine = run
    asking = true
    try {
      let { rows, page } = await load(currentPage, indicator)
      const before = currentPage === 1 ? [] : list.rows
      const isComplete = inBody && before.length >= Number(page.totalResult ?? 0)
      // What has come in since the first page was asked for stands there.
      if (inBody && !isComplete && !rows.length && currentPage > 1) ({ rows, page } = await load(1))
      if (mine !== run) return
      totalResult = Number(page.totalResult ?? 0)
      const more = isComplete && currentPage > 1 ? [] : unseen(rows, before)
      // An unchanged list stays the same list: a new one would ask for the next page by itself, and so on without end.
      if (currentPage === 1 || more.length) list.rows = [...before, ...more]
      currentPage += 1
      list.isEnd = inBody ? isComplete : currentPage > Number(page.totalPage ?? 1)
      list.state = 'shown'
    } catch (error) {
      if (mine === run && currentPage === 1) {
        list.rows = []
        list.state = 'failed'
      }
      throw error
    } finally {
      if (mine === run) asking = false
    }
  }

  // Rows are only shown. Watching each of thousands for changes would cost a cheap phone its memory.
  const list: PagedList<T> = shallowReactive({
    rows: [], search: '', state: 'asking', isEnd: false,
    async getQuery() {
      run += 1
      currentPage = 1
      totalResult = 0
      list.isEnd = false
      await ask(loading)
    },
    async scrolltolower() {
      if (!asking && !list.isEnd && list.state === 'shown') await ask()
    },
  })
  return list
}
