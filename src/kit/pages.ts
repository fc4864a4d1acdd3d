// The page stack: which pages are open, how a page moves on, and what the back key does.
import { type Component, inject, type InjectionKey, onMounted, onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'
import { dialog } from './feedback'
import { isUnderway } from './underway'

export type Query = Record<string, string>
export type QueryValues = Record<string, string | number | boolean | null | undefined>
type Answered = (answer: unknown) => void
type BackKey = () => boolean | void

/** Something that the user fills in. It compares what it holds with what stood there before he touched the page. */
export interface Input {
  touch: () => void
  /** What it holds, as text. */
  held: () => string | undefined
  isChanged: () => boolean
  /** What it holds now is on the server; `written` is the text of the write that the server holds. */
  settle: (written: string) => void
}

interface App {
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
let opened = 0
const stack = shallowReactive<Page[]>([])
export const openPages: readonly Page[] = stack
export const loadPage = (route: string) => app.load(route)

/** One open page. It moves the app only while it is open, and opens pages only while it is on top. */
export class Page {
  readonly id = ++opened
  /** The refresh mark: a page above has saved something. */
  initflag = false
  /** How often the mark has been set, for a page that is shown already. */
  readonly marks = shallowRef(0)
  closed = false
  /** Stands in the navigation bar. */
  title = ''
  /** A save, signature or delete is on its way; the back key then asks first. */
  working = false
  /** What stands here has changed under the user's hands: until he can have read it, no button acts. */
  reading?: Promise<unknown>
  /** Something has been written from here: the server may name what was sent ahead of it. */
  hasWritten = false
  /** Saves that have got no answer, so far: they may count all the same. Each tells whether files were to follow. */
  readonly unsure = new Map<unknown, boolean>()
  /** How to leave what is on its way to itself, where it comes to its end without the page. */
  outlived?: () => void
  readonly backKeys: BackKey[] = []
  /** What has been filled in here. Unless it is saved, the back key asks before it goes. */
  readonly inputs = new Set<Input>()
  /** Where the back key leads in the end. */
  leave = () => this.back()
  private readonly closers = new Set<() => void>()

  constructor(readonly route: string, readonly query: Query, private readonly answered?: Answered) {}

  get isUnsure() { return this.unsure.size > 0 }
  get lacksFiles() { return [...this.unsure.values()].includes(true) }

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
    showAddress()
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

  /** Does something a little later, unless the page has closed by then. */
  after(ms: number, act: () => void) {
    setTimeout(() => { if (!this.closed) act() }, ms)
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

function push(route: string, values?: QueryValues, answered?: Answered) {
  const query = asQuery(values)
  if (app.mayOpen(route)) {
    stack.push(new Page(route, query, answered))
  } else {
    waiting = { route, query }
    if (stack.at(-1)?.route !== app.entry) stack.push(new Page(app.entry, {}))
  }
  showAddress()
}

export function restartAt(route: string, query?: QueryValues) {
  closeAll(stack.splice(0))
  push(route, query)
}

/** Leaves the app, or starts it again where it can't be left. */
export const quit = () => app.quit()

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

/** Runs when the page is first shown, each time it is shown again, and when it gets its refresh mark while it is shown. */
export function onShow(act: () => void) {
  const page = usePage()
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

// --- The back key and the address

export const holdsInput = (page: Page) => [...page.inputs].some(input => input.isChanged())

/** Asks before what has been filled in is lost. */
export const mayDrop = async (page: Page) => !holdsInput(page) || dialog.ask({
  message: page.isUnsure
    ? `上一次提交没有收到回应，可能已经生效${page.lacksFiles ? '，但文件还没有上传' : ''}。离开后不会再次提交`
    : '填写的内容还没有提交，离开后不会保留',
  confirm: '离开', cancel: '留下', page,
})

export const pressBack = () => goBack()

/** `leave` leads elsewhere than the phone's key does. */
export async function goBack(leave?: () => void) {
  const page = stack.at(-1)
  if (!page || dialog.takeBackKey()) return
  if (page.working) {
    const message = page.outlived ? '正在提交，离开后会继续提交' : '正在处理，现在离开将看不到结果'
    if (!await dialog.ask({ message, confirm: '离开', cancel: '继续等待', page })) return
    if (page.working) (page.outlived ?? leave ?? page.leave)()
    // What has failed while the question stood goes on no longer.
    else await goBack(leave)
  } else if ([...page.backKeys].reverse().some(act => act())) {
    // A part of the page has used the key.
  } else if (page.route === app.entry) {
    app.quit()
  } else if (await mayDrop(page)) {
    (leave ?? page.leave)()
  }
}

const addressOf = (page: Page | undefined) => {
  if (!page) return '#'
  const query = new URLSearchParams(page.query).toString()
  return `#${page.route}${query && `?${query}`}`
}

function readAddress(): { route: string, query: Query } | undefined {
  const address = location.hash.slice(1)
  if (!address.startsWith('/')) return
  const cut = address.indexOf('?')
  const route = cut < 0 ? address : address.slice(0, cut)
  return { route, query: cut < 0 ? {} : Object.fromEntries(new URLSearchParams(address.slice(cut + 1))) }
}

// In the browser's history the app has an entry for each open page, and one below them: so its back button never leaves the app by
// itself, but returns to an entry below, which counts as the back key. Browsers pass over entries that were added without a touch.
let depth = 0

const replaceEntry = () => history.replaceState({ depth }, '', addressOf(stack.at(-1)))

function addEntry() {
  depth += 1
  history.pushState({ depth }, '', addressOf(stack.at(-1)))
}

function addMissingEntries() {
  while (depth < stack.length) addEntry()
}

function showAddress() {
  if (depth < stack.length) addMissingEntries()
  else replaceEntry()
}

function onHistory({ state }: PopStateEvent) {
  const reached = (state as { depth?: number } | null)?.depth
  if (reached === undefined) {
    depth += 1
    const asked = readAddress()
    replaceEntry()
    if (asked) push(asked.route, asked.query)
  } else {
    const isBack = reached < depth
    depth = reached
    if (depth === 0) addEntry()
    else replaceEntry()
    if (isBack) void pressBack()
  }
}

/** Whether something that is typed or under way would be lost if the app started afresh. */
export const wouldLose = () => isUnderway() || stack.some(page => page.working || holdsInput(page))

/** A browser asks by itself before it reloads the app or closes it; it only has to know that something would be lost. */
function askBeforeUnload(event: BeforeUnloadEvent) {
  if (!wouldLose()) return
  event.preventDefault()
  // The older way to say so, for browsers of 2023 and before.
  event.returnValue = true
}

/** Starts with the entry page; the page that the address names opens once the user is signed in. */
export function startPages(settings: App) {
  app = settings
  const asked = readAddress()
  depth = (history.state as { depth?: number } | null)?.depth ?? 0
  replaceEntry()
  restartAt(app.entry)
  if (asked && asked.route !== app.entry) push(asked.route, asked.query)
  addEventListener('popstate', onHistory)
  addEventListener('click', addMissingEntries)
  addEventListener('beforeunload', askBeforeUnload)
}
