// The readings of an analysis: one for each gas that the analyst has named, by the place of its name.
import type { Check, Row } from '@/components/forms/form'
import type { Query } from '@/kit/pages'

export const places = [1, 2, 3, 4] as const

const namedGases = (query: Query) =>
  places.map(place => ({ name: query[`GAS_NAME${place}`] ?? '', standard: query[`GAS_STANDARD${place}`], field: `DATA${place}` })).filter(({ name }) => name)

/** The limit stands beside the reading that it is for. */
export const readingRows = (query: Query): Row[] =>
  namedGases(query).map(({ name, standard, field }) => ({ label: standard ? `${name}（合格标准 ${standard}）：` : `${name}：`, field, input: 'text' }))
export const readingLines = (query: Query): [label: string, field: string][] => namedGases(query).map(({ name, field }) => [`${name}：`, field])
/** A named gas without a reading would look as if none had been found. */
export const readingChecks = (query: Query): Check[] => namedGases(query).map(({ name, field }) => [field, `请输入${name}`])
