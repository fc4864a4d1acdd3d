// What every call of the demo server gets and gives.
import type { Person } from '../enterprise/people'

export interface StoredFile { name: string, type: string, content: Uint8Array }

export interface Call {
  /** Body fields; a list of a form arrives as its JSON text. */
  fields: Record<string, string>
  query: Record<string, string>
  files: Record<string, StoredFile>
  /** Who calls. Calls without the identity fields are listed in `openCalls`. */
  user: Person
}

/** Answers a call with the reply's own keys; `result` "success" is added. Null answers with an empty body. */
export type Calls = Record<string, (call: Call) => object | null | void>

/** Refuses a call: the reply's `result` is not "success", and its `message` says why. */
export class Refusal extends Error {
  constructor(message: string, readonly result = 'error') { super(message) }
}

let given = 0
/** A new record id, in the shape of the enterprise's own server. */
export const newId = () => (++given).toString(16).padStart(8, '0') + crypto.randomUUID().replaceAll('-', '').slice(8)

/** The present time as the server writes it. */
export const now = () => timeText(new Date())
export function timeText(date: Date): string {
  const two = (value: number) => String(value).padStart(2, '0')
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`
}
