// A permit as the server hands it over, and what can be read from it without knowing its kind.
import type { Kind } from './kind'

/** The fields of a record; all values travel as text. */
export type TextFields = Record<string, string>

export interface Permit {
  pd: TextFields
  /** The checklist of safety measures. */
  measuresList: TextFields[]
  /** Signatures of those who were briefed. */
  imgList: TextFields[]
  /** Signatures at completion acceptance. */
  imgList1: TextFields[]
  gasList: TextFields[]
  /** Alike things that the permit lists, such as plates, where its kind has any. */
  parts: TextFields[]
}
export const permitOf = (pd: TextFields, more: Partial<Permit> = {}): Permit =>
  ({ pd, measuresList: [], imgList: [], imgList1: [], gasList: [], parts: [], ...more })

export const idField = (kind: Kind) => `${kind.server.toUpperCase()}_ID`
export const gasIdField = (kind: Kind) => `${kind.server.toUpperCase()}GAS_ID`
export const measureIdField = (kind: Kind) => `BUS_${kind.server.toUpperCase()}_MEASURES_ID`

const BETWEEN = ';_;'

/** What somebody types must not read as the end of his text. */
export const withoutEnd = (typed: string) => typed.replace(/;_(?=;|$)/g, '；_')

const asFields = (sent: unknown): TextFields =>
  Object.fromEntries(Object.entries(sent ?? {}).map(([name, value]) => [name, value === null || value === undefined ? '' : String(value)]))
export const asRows = (sent: unknown): TextFields[] => (Array.isArray(sent) ? sent.map(asFields) : [])

/** Reads a loaded permit; undefined when the reply holds none. */
export function readPermit(kind: Kind, reply: Record<string, unknown>): Permit | undefined {
  const pd = asFields(reply.pd)
  if (!pd[idField(kind)]) return undefined
  pd.APPLY_STATUS ??= '0'
  for (const field of kind.cut ?? []) pd[field] = (pd[field] ?? '').split(BETWEEN)[0]!
  return {
    pd, measuresList: asRows(reply.measuresList), imgList: asRows(reply.imgList), imgList1: asRows(reply.imgList1), gasList: asRows(reply.gasList),
    parts: kind.parts ? asRows(reply[kind.parts.list]) : [],
  }
}

/** Whether a person is named: an id of "0" or of blanks names nobody. */
export const isNamed = (userId?: string) => Boolean(userId) && Number(userId) !== 0

/** In a list the server may write it as a number; without one, a permit stands at 0. */
export const statusOf = ({ APPLY_STATUS: status = '0' }: TextFields): number => Number(status)

/** The steps' own texts under "其他安全措施", by slot. */
export const measureTexts = (pd: TextFields): string[] => (pd.OTHER_PROTECTIVE_MEASURES ?? '').split(BETWEEN)
export const measuresLabel = ({ slotsLabel = '其他安全措施：' }: Kind) => slotsLabel
export const withMeasureText = (pd: TextFields, slot: number, text: string): string =>
  Object.assign(measureTexts(pd), { [slot]: text }).join(BETWEEN)
