// Tells whether the server holds what was sent.
import type { Fields } from '@/kit/request'
import { textOf } from '../forms/form'

/** A browser sends the line breaks of an upload as two characters, and the server keeps them so; to a time it may add the seconds. */
const asSent = (value: unknown) => textOf(value).replace(/\r\n/g, '\n').replace(/^(\d{4}-\d\d-\d\d \d\d:\d\d):00$/, '$1')
export const sameText = (one: unknown, other: unknown) => asSent(one) === asSent(other)

/** Whether a row of the server's says what was sent, as far as it holds the same fields: a list rarely holds them all. */
export function saysTheSame(row: Fields, sent: Fields): boolean {
  const shared = Object.keys(sent).filter(field => field in row)
  return shared.length > 0 && shared.every(field => sameText(row[field], sent[field]))
}
