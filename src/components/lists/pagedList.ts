// A list that the server hands out page by page.
import { shallowReactive } from 'vue'
import { type Fields, useServer } from '@/kit/request'

export interface ListCall {
  path: string
  /** The list's own filters, read anew for each request. */
  fields?: () => Fields
  /** Where the page's number travels: in the address, or in the body with the total of the reply before. */
  paging?: 'query' | 'body'
  /** Rows a page; -1 asks for all at once. */
  showCount?: number
  /** The body field of the search text. */
  searchField?: string
  /** Text of the loading indicator while the first page is asked for. */
  loading?: string
}

interface ListReply<T> { varList: T[], page: { totalPage?: number, totalResult?: number } }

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

export function usePagedList<T>({ path, fields = () => ({}), paging = 'query', showCount = -1, searchField = 'KEYWORDS', loading = '请稍候' }: ListCall): PagedList<T> {
  const { post } = useServer()
  let run = 0
  let currentPage = 1
  let totalResult = 0
  let asking = false

  // A reply belongs to the run that asked for it: after a new search, what an older one finds is dropped.
  async function ask(indicator?: string) {
    const mine = run
    const inBody = paging === 'body'
    asking = true
    try {
      const { varList = [], page = {} } = await post<ListReply<T>>(path, {
        tm: Date.now(), ...fields(), [searchField]: list.search, ...(inBody && { showCount, currentPage, totalResult }),
      }, { loading: indicator, query: inBody ? undefined : { showCount, currentPage } })
      if (mine !== run) return
      const before = currentPage === 1 ? [] : list.rows
      totalResult = Number(page.totalResult ?? 0)
      const complete = inBody && before.length >= totalResult
      if (currentPage === 1 || !complete) list.rows = [...before, ...varList]
      currentPage += 1
      list.isEnd = inBody ? complete : currentPage > Number(page.totalPage ?? 1)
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
