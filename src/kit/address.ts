// Keeps the browser's address and history in step with the open pages: its back button is the phone's back key, and an address opens its page.
import { askBeforeUnload, pressBack } from './leaving'
import { type App, openPages, type Page, push, type Query, startStack } from './pages'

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

const replaceEntry = () => history.replaceState({ depth }, '', addressOf(openPages.at(-1)))

function addEntry() {
  depth += 1
  history.pushState({ depth }, '', addressOf(openPages.at(-1)))
}

function addMissingEntries() {
  while (depth < openPages.length) addEntry()
}

function showAddress() {
  if (depth < openPages.length) addMissingEntries()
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

/** Starts with the entry page; the page that the address names opens once the user is signed in. */
export function startPages(settings: App) {
  const asked = readAddress()
  depth = (history.state as { depth?: number } | null)?.depth ?? 0
  replaceEntry()
  startStack(settings, showAddress)
  if (asked && asked.route !== settings.entry) push(asked.route, asked.query)
  addEventListener('popstate', onHistory)
  addEventListener('click', addMissingEntries)
  addEventListener('beforeunload', askBeforeUnload)
}
