// The page stack: which pages are open, and how a page moves on. `leaving.ts` has the back key, `address.ts` the browser's history.
import { type Component, inject, type InjectionKey, onMounted, onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'

export type Query = Record<string, string>
export type QueryValues = Record<string, string | number | boolean | null | undefined>
type Answered = (answer: unknown) => void
type BackKey = () => boolean | void

/** Something that the user fills in. It compares what it holds with what stood there before he touched the page. */
export interface Input {
  touch: () => void
  isChanged: () => boolean
  /** What it holds now is on the server. */
  settle: () => void
}

/** Something that the user waits for on his page. */
interface Busy {
  /** What the back key does meanwhile, if it doesn't ask whether to leave. */
  back?: () => void
}

export interface App {
  /** The page that the app starts with; its back key leaves the app. */
  entry: string
  /** Where the back key leads from a page that has none below it. */
  home: string
  /** Loads a route's page; undefined for a route that the app doesn't have. */
  load: (route: string) => Promise<Component | undefined>
  /** Whether the route may be shown now; if not, the entry page opens and the route waits for `openWaiting`. */
  mayOpen: (route: string) => boolean
  quit: () => void
}

let app: App
let onMove = () => {}
let opened = 0
const stack = shallowReactive<Page[]>([])
export const openPages: readonly Page[] = stack
export const loadPage = (route: string) => app.load(route)

/** One open page. It moves the app only while it is open, and opens pages only while it is on top. */
export class Page {
  readonly id = ++opened
  /** The refresh mark: a page above has saved something. */
  private initflag = false
  /** How often the mark has been set, for a page that is shown already. */
  readonly marks = shallowRef(0)
  /** What runs each time the page is shown. */
  readonly shows = new Set<() => void>()
  /** While `comeBack` shows the page anew: of what is asked for at once, the user sees nothing but the answer. */
  quiet = false
  closed = false
  /** A save, signature or delete is on its way. */
  busy?: Busy
  readonly backKeys: BackKey[] = []
  /** What has been filled in here. Unless it is saved, the back key asks before it goes. */
  readonly inputs = new Set<Input>()
  /** What the user has to know before he leaves: what he has sent may count without an answer. */
  readonly warnings = new Set<() => string | undefined>()
  /** Where the back key leads in the end. */
  leave = () => this.back()
  private readonly closers = new Set<() => void>()

  constructor(readonly route: string, readonly query: Query, private readonly answered?: Answered) {}

  get visible() { return stack.at(-1) === this }

  open(route: string, query?: QueryValues, answered?: Answered) {
    if (this.visible) push(route, query, answered)
  }

  replace(route: string, query?: QueryValues) {
    if (!this.visible) return
    closeAll(stack.splice(-1))
    push(route, query)
  }

  restart(route: string, query?: QueryValues) {
    if (!this.closed) restartAt(route, query)
  }

  /** Closes this page, and `steps - 1` pages below it. */
  back(steps = 1) {
    if (this.closed) return
    const place = stack.indexOf(this)
    const lowest = Math.max(place - steps + 1, 0)
    if (lowest === 0 && place === stack.length - 1) return restartAt(app.home)
    closeAll(stack.splice(lowest, place - lowest + 1))
    onMove()
  }

  /** Leaves for a certain page: back to it if it is open below, else in this page's place. */
  backTo(route: string) {
    const steps = stack.indexOf(this) - stack.map(page => page.route).lastIndexOf(route)
    if (steps <= stack.indexOf(this)) this.back(steps)
    else this.replace(route)
  }

  /** Sets the refresh mark: what the page shows has changed. */
  mark() {
    this.initflag = true
    this.marks.value += 1
  }

  markBelow(steps = 1) {
    if (!this.closed) stack[stack.indexOf(this) - steps]?.mark()
  }

  /** Sets the refresh mark on the page it returns to, and goes back. */
  goback(steps = 1) {
    this.markBelow(steps)
    this.back(steps)
  }

  /** Hands something to the page that opened this one. */
  answer(answer: unknown) {
    this.answered?.(answer)
  }

  /** True once after a page above has saved something. */
  takeMark() {
    const marked = this.initflag
    this.initflag = false
    return marked
  }

  /** Loads anew what a page above has changed. What doesn't come is asked for again when the page is next shown. */
  async refresh(load: () => Promise<unknown>) {
    if (!this.takeMark()) return
    try {
      await load()
    } catch (error) {
      this.initflag = true
      throw error
    }
  }

  /** Does something a little later, unless the page has closed by then. */
  after(ms: number, act: () => void) {
    setTimeout(() => { if (!this.closed) act() }, ms)
  }

  /** Runs something for whose end the user waits here. */
  async keepBusy<T>(work: () => T | Promise<T>, busy: Busy = {}): Promise<T> {
    this.busy = busy
    try {
      return await work()
    } finally {
      this.busy = undefined
    }
  }

  /** Runs when the page closes, unless the returned function is called before. */
  whenClosed(act: () => void): () => void {
    this.closers.add(act)
    return () => this.closers.delete(act)
  }

  static close(page: Page) {
    page.closed = true
    for (const act of page.closers) act()
  }
}

const closeAll = (pages: Page[]) => pages.forEach(Page.close)

const asQuery = (values: QueryValues = {}): Query =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined && value !== null).map(([name, value]) => [name, String(value)]))

let waiting: { route: string, query: Query } | undefined

export function push(route: string, values?: QueryValues, answered?: Answered) {
  const query = asQuery(values)
  if (app.mayOpen(route)) {
    stack.push(new Page(route, query, answered))
  } else {
    waiting = { route, query }
    if (stack.at(-1)?.route !== app.entry) stack.push(new Page(app.entry, {}))
  }
  onMove()
}

export function restartAt(route: string, query?: QueryValues) {
  closeAll(stack.splice(0))
  push(route, query)
}

/**
 * The user comes back from another app, or his line does. What stands on his page may be old by then, so it is shown anew: quietly, since
 * he has asked for nothing. A page at work, or with a form, is left alone.
 */
export function comeBack() {
  const page = stack.at(-1)
  if (!page || page.busy || page.inputs.size) return
  page.quiet = true
  try {
    for (const act of page.shows) act()
  } finally {
    page.quiet = false
  }
}

export const isEntry = ({ route }: Page) => route === app.entry

/** Leaves the app, or starts it again where it can't be left. */
export const quit = () => app.quit()

/** Starts with the entry page. `moved` runs whenever another page is shown. */
export function startStack(settings: App, moved: () => void) {
  app = settings
  onMove = moved
  restartAt(app.entry)
}

/** Opens the page that had to wait for the sign-in, if there is one. */
export function openWaiting() {
  const next = waiting
  waiting = undefined
  if (next && next.route !== app.home) push(next.route, next.query)
}

// --- The page in its components

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that a component stands on. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() belongs into the setup of a component on a page')
  return page
}

/**
 * Runs when the page is first shown, each time it is shown again, when it gets its refresh mark while it is shown, and when the user
 * comes back from another app or his line does. What it asks for before its first `await` is asked for quietly then.
 */
export function onShow(act: () => void) {
  const page = usePage()
  page.shows.add(act)
  onScopeDispose(() => page.shows.delete(act))
  onMounted(() => { if (page.visible) act() })
  watch([() => page.visible, page.marks], ([visible]) => { if (visible) act() }, { flush: 'post' })
}

/** Repeats something while the page is shown. */
export function every(ms: number, act: () => void) {
  const page = usePage()
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  watch(() => page.visible, visible => { stop(); if (visible) timer = setInterval(act, ms) }, { immediate: true })
  onScopeDispose(stop)
}

/** Gives the back key to a component first; it returns true when it has used the key. */
export function onBackKey(act: BackKey) {
  const { backKeys } = usePage()
  backKeys.push(act)
  onScopeDispose(() => backKeys.splice(backKeys.indexOf(act), 1))
}
