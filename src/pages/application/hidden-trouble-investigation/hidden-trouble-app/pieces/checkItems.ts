// The check items of a part: what the server knows of them, and what it gets when they are saved.
export interface CheckItem {
  LISTCHECKITEM_ID: string
  RISK_DESCR: string
  CHECK_CONTENT: string
  /** Hazards found here in earlier checks and not yet dealt with. */
  HASHIDDEN?: number | string
  RECORDITEM_ID: string
  LISTMANAGER_ID: string
  RISKUNIT_ID?: string
  RISKUNITNAME?: string
  ISNORMAL?: number | string | null
  HIDDEN_ID?: string | null
}
export type SavedItem = Pick<CheckItem, 'LISTCHECKITEM_ID' | 'RECORDITEM_ID' | 'ISNORMAL' | 'HIDDEN_ID'>

export const PASSED = 0
export const FAILED = 1
export const NOT_CONCERNED = 2

export const resultOf = ({ ISNORMAL }: Pick<CheckItem, 'ISNORMAL'>) =>
  (ISNORMAL === undefined || ISNORMAL === null || ISNORMAL === '' ? undefined : Number(ISNORMAL))
export const isBlocked = ({ HASHIDDEN }: CheckItem) => Number(HASHIDDEN) > 0
/** Nothing is left to do at this item. */
export const isSettled = (item: CheckItem) => isBlocked(item) || resultOf(item) !== undefined

/** The items with the results that the open check holds already. */
export const withResults = (items: readonly CheckItem[], records: readonly SavedItem[] = []): CheckItem[] =>
  items.map(item => {
    const saved = records.filter(({ LISTCHECKITEM_ID }) => LISTCHECKITEM_ID === item.LISTCHECKITEM_ID).at(-1)
    return saved ? { ...item, ISNORMAL: saved.ISNORMAL, HIDDEN_ID: saved.HIDDEN_ID, RECORDITEM_ID: saved.RECORDITEM_ID } : item
  })

/** The fields that save the items; one without a result goes along only when an old hazard blocks it. */
export function savedFields(items: readonly CheckItem[]) {
  const settled = items.filter(isSettled)
  return {
    ITEMS: settled.map(({ LISTCHECKITEM_ID, RECORDITEM_ID, ...item }) => ({ LISTCHECKITEM_ID, ISNORMAL: resultOf(item), RECORDITEM_ID })),
    IDS: settled.map(({ HIDDEN_ID }) => HIDDEN_ID).filter(Boolean).join(','),
  }
}
