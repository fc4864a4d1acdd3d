// A list that the server hands out page by page.
import { shallowReactive } from 'vue'
import { type Fields, type Reply, useServer } from '@/kit/request'
import { type QueryValues, usePage } from '@/kit/pages'
import { restart, rowsOf } from './question'

export interface ListReply<T> { varList: T[], page: { totalPage?: number, totalResult?: number } }

interface ListCall<T> {
  path: string
  /** The list's own filters, read anew whenever it starts again. */
  fields?: () => Fields
  /** What goes into the address beside the page's number. */
  query?: () => QueryValues
  /** Where the page's number travels: in the address, or in the body with the total of the reply before. */
  paging?: 'query' | 'body'
  /** Rows a page; -1 asks for all at once. */
  showCount?: number
  /** The body field of the search text; false in a list that can't be searched. */
  searchField?: string | false
  /** Whether the time travels along. */
  timed?: boolean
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
  /** What the rows were searched with. */
  searched: string
  /** All that the rows were asked for with. */
  question: string
  state: 'asking' | 'shown' | 'failed'
  isEnd: boolean
  /** Starts again from the first page. */
  getQuery: () => Promise<void>
  /** Asks for the next page. */
  scrolltolower: () => Promise<void>
}

export function usePagedList<T>({
  path, fields = () => ({}), query = () => ({}), paging = 'query', showCount = -1, searchField = 'KEYWORDS', timed = true, id, loading = '请稍候', read = () => {},
}: ListCall<T>): PagedList<T> {
  const page = usePage()
  const { post } = useServer()
  const inBody = paging === 'body'
  let run = 0
  /** What every page is asked with. */
  let filters: { fields: Fields, query: QueryValues }
  let nextPage = 1
  let totalResult = 0
  let asking = false

  async function load(currentPage: number, indicator?: string) {
    const place = { showCount, currentPage }
    const reply = await post<ListReply<T>>(path, {
      ...filters.fields, ...(inBody && { ...place, totalResult: currentPage === 1 ? 0 : totalResult }), ...(timed && { tm: Date.now() }),
      ...(searchField && { [searchField]: list.searched }),
    }, { loading: indicator, query: { ...filters.query, ...(!inBody && place) } })
    read(reply)
    return { rows: rowsOf(reply.varList), page: reply.page ?? {} }
  }

  const unseen = (rows: T[], before: readonly T[]) => {
    const known = new Set(id && before.map(row => row[id]))
    return id ? rows.filter(row => !known.has(row[id])) : rows
  }

  // A reply belongs to the run that asked for it: after a new search, what an older one finds is dropped.
  async function ask(currentPage: number, indicator?: string) {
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
      nextPage = currentPage + 1
      list.isEnd = inBody ? isComplete : nextPage > Number(page.totalPage ?? 1)
      list.state = 'shown'
    } finally {
      if (mine === run) asking = false
    }
  }

  // Rows are only shown. Watching each of thousands for changes would cost a cheap phone its memory.
  const list: PagedList<T> = shallowReactive({
    rows: [], search: '', searched: '', question: '', state: 'asking', isEnd: false,
    async getQuery() {
      if (page.quiet) {
        // Else further pages would go, and with them the reader's place.
        if (nextPage <= 2) await ask(1)
        return
      }
      const mine = run += 1
      nextPage = 1
      filters = { fields: fields(), query: query() }
      restart(list, filters)
      try {
        await ask(1, loading)
      } catch (error) {
        // What was there stays; why nothing new has come has been told.
        if (mine === run && !list.rows.length) list.state = 'failed'
        throw error
      }
    },
    async scrolltolower() {
      if (!asking && !list.isEnd && list.state === 'shown') await ask(nextPage)
    },
  })
  return list
}
