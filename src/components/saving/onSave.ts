// Lets the parts of a page hear what is saved from it.
import { onScopeDispose } from 'vue'
import { type Page, usePage } from '@/kit/pages'
import type { Reply } from '@/kit/request'
import type { Content, UNKNOWN } from './recordState'

interface Listener {
  /** Something is on its way: the server may hold it from now on. */
  sent?: () => void
  /** The server holds it: what is written there, and its answer. */
  saved?: (written: Content | typeof UNKNOWN, reply: Reply<unknown>) => void
}
const listeners = new WeakMap<Page, Set<Listener>>()

export function onSave(listener: Listener) {
  const page = usePage()
  const onPage = listeners.get(page) ?? new Set()
  listeners.set(page, onPage.add(listener))
  onScopeDispose(() => onPage.delete(listener))
}

export const tellSent = (page: Page) => listeners.get(page)?.forEach(({ sent }) => sent?.())
export const tellSaved = (page: Page, written: Content | typeof UNKNOWN, reply: Reply<unknown>) => listeners.get(page)?.forEach(({ saved }) => saved?.(written, reply))
