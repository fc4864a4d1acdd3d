// The readings of an analysis: one for each gas that the analyst has named, by the place of its name.
import type { Check, Row } from '@/components/forms/form'
import type { Query } from '@/kit/pages'
import type { Line } from '@/permits/kind'

export const places = [1, 2, 3, 4] as const

const namedGases = (query: Query) =>
  places.map(place => ({ name: query[`GAS_NAME${place}`], field: `DATA${place}` })).filter((gas): gas is { name: string, field: string } => Boolean(gas.name))

export const readingRows = (query: Query): Row[] => namedGases(query).map(({ name, field }) => ({ label: `${name}：`, field, input: 'text' }))
export const readingLines = (query: Query): Line[] => namedGases(query).map(({ name, field }) => [`${name}：`, field])
/** A named gas without a reading would look as if none had been found. */
export const readingChecks = (query: Query): Check[] => namedGases(query).map(({ name, field }) => [field, `请输入${name}`])
