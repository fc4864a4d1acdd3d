// Every call that the demo server knows, by path. An area is a folder with a `calls.ts`; a new one is found by itself.
import type { Calls } from './http/call'

interface Area {
  calls: Calls
  /** Calls that the app sends without the identity fields, or before anyone has signed in. */
  openCalls?: readonly string[]
}
const areas = Object.values(import.meta.glob<Area>('./*/calls.ts', { eager: true }))

/** Without a prototype: a path like "constructor" is no call. */
export const calls: Calls = Object.assign(Object.create(null), ...areas.map(area => area.calls))
export const openCalls = new Set(areas.flatMap(area => area.openCalls ?? []))
