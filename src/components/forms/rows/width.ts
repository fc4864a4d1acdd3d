// Whether a text has room beside its label. One that hasn't stands below it.
import { textOf } from '../form'

/** Two Latin letters or digits take the room of one Chinese character. */
const widthOf = (text: string) => text.replace(/[ -~]{2}/g, '-').length

/** A longer label would leave a single character on a second line. */
export const isShort = (label: string) => widthOf(label) <= 10

/** The server may send a number where a text belongs. */
export function fitsBeside(label: string, value: unknown, room = 19) {
  const text = textOf(value)
  return isShort(label) && widthOf(text) <= 14 && widthOf(label + text) <= room && !text.includes('\n')
}
