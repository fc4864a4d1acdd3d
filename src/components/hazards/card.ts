// What the hazard card shows, line by line, and how much of it each page shows.
import { type Hazard, type HazardRecord, isRectified, type Scheme } from './hazard'

type Words = Record<string, string>
/**
 * The text is either a field that is read as it stands or a function that derives it from the
 * record. The condition comes last, so a line without one is simply a pair.
 */
export type Line<T> = readonly [label: string, text: keyof T | ((record: T) => string | undefined), when?: (record: T) => boolean]

/**
 * Codes 2 and 3 read alike here, yet `isFromItem` tells them apart, so the shown word can't stand
 * in for the code.
 */
export const sources: Words = { 1: '隐患快报', 2: '隐患排查', 3: '隐患排查' }
const rectificationTypes: Words = { 1: '立即整改', 2: '延期整改' }
/**
 * An empty code and '0' both read 无, but a field that is missing altogether gives no text, because
 * `word` returns '' for undefined before it looks here.
 */
const presence: Words = { '': '无', '0': '无', '1': '有' }
const yesOrNo: Words = { 1: '是', 0: '否' }
export const yesNoOptions = [{ id: '1', name: '是' }, { id: '0', name: '否' }]

/**
 * Compares with text, which holds because the reader turns the values of `pd` into strings. A
 * record with SOURCE '3' gets none of the five item lines.
 */
const isFromItem = ({ SOURCE }: HazardRecord) => SOURCE === '2'
/** The word of a code; none for a code that is missing or unknown. */
export const word = (words: Words, code?: string) => (code === undefined ? '' : words[code] ?? '')

export interface HazardView {
  sources: Words
  hasCategory?: boolean
  hasLevel?: boolean
  /** Why the review has rejected the rectification. */
  hasRejection?: boolean
  /** From which state on the rectification shows; on the pages that judge it, always. */
  rectification?: 'always' | 'once done'
  /** The rectification's scheme shows when the hazard has one, or only when the rectification says so too. */
  scheme?: 'held' | 'chosen'
  /** The last acceptance as the record keeps it, or each one with its photos. */
  acceptance?: 'last' | 'each'
}

/**
 * Without an entry for 3, a record with that SOURCE has an empty source text in the older views.
 */
const older = { sources: { 1: sources[1]!, 2: sources[2]! } }
/**
 * An option left out switches its part off: `overdue` names no `scheme`, so `shownScheme` gives
 * undefined there even when the hazard has one. `satisfies` checks each entry and still keeps the
 * exact keys for whoever picks a view.
 */
export const views = {
  toRectify: { sources, hasCategory: true, hasLevel: true },
  toReview: { sources, rectification: 'always', scheme: 'held' },
  toAccept: { sources, hasCategory: true, rectification: 'always', scheme: 'chosen' },
  record: { sources, hasCategory: true, hasRejection: true, rectification: 'once done', scheme: 'chosen', acceptance: 'each' },
  accepted: { sources, hasCategory: true, hasRejection: true, rectification: 'once done', scheme: 'held', acceptance: 'last' },
  overdue: { sources, hasCategory: true, hasRejection: true, rectification: 'once done', acceptance: 'last' },
  olderToRectify: { ...older, hasRejection: true },
  olderStep: { ...older, rectification: 'always' },
  olderRecord: { ...older, hasRejection: true, rectification: 'once done', acceptance: 'last' },
} satisfies Record<string, HazardView>

/**
 * The order here is the order of the lines. Some conditions look at the record, some at the view:
 * the level asks only the view, while the category needs the view's consent and a code in the
 * record. The deadline belongs to type '2' alone, so type '1' has no such line.
 */
export const hazardLines = (view: HazardView): readonly Line<HazardRecord>[] => [
  ['隐患来源', ({ SOURCE }) => word(view.sources, SOURCE)],
  ['风险点（单元）', 'RISK_UNIT', isFromItem],
  ['辨识部位', 'IDENTIFICATION', isFromItem],
  ['存在风险', 'RISK_DESCR', isFromItem],
  ['风险分级', 'LEVEL', isFromItem],
  ['检查内容', 'CHECK_CONTENT', isFromItem],
  ['隐患部位', 'HIDDENPART'],
  ['发现人', 'CREATORNAME'],
  ['发现时间', 'CREATTIME'],
  ['隐患级别', 'HIDDENLEVELNAME', () => Boolean(view.hasLevel)],
  ['隐患类别', 'HIDDEN_CATEGORY_NAME', ({ HIDDEN_CATEGORY }) => Boolean(view.hasCategory && HIDDEN_CATEGORY)],
  ['隐患类型', 'HIDDENTYPE_NAME'],
  ['整改类型', ({ RECTIFICATIONTYPE }) => word(rectificationTypes, RECTIFICATIONTYPE)],
  ['整改期限', 'RECTIFICATIONDEADLINE', ({ RECTIFICATIONTYPE }) => RECTIFICATIONTYPE === '2'],
]

export const rectificationLines: readonly Line<HazardRecord>[] = [
  ['整改描述', 'RECTIFYDESCR'], ['整改部门', 'RECTIFICATIONDEPTNAME'], ['整改人', 'RECTIFICATIONORNAME'], ['整改时间', 'RECTIFICATIONTIME'],
]
export const hasScheme: Line<HazardRecord> = ['整改方案', ({ HAVESCHEME }) => word(presence, HAVESCHEME)]
export const hasPlan: Line<HazardRecord> = ['整改计划', ({ HAVEPLAN }) => word(presence, HAVEPLAN)]

/** The emergency plan's document stands between these two. */
export const schemeLines: readonly Line<Scheme>[] = [
  ['排查日期', 'SCREENINGDATE'], ['隐患清单', 'LISTNAME'], ['治理标准要求', 'GOVERNSTANDARDS'], ['治理方法', 'GOVERNMETHOD'],
  ['经费和物资的落实', 'EXPENDITURE'], ['负责治理人员', 'PRINCIPAL'], ['工时安排', 'PROGRAMMING'], ['时限要求', 'TIMELIMITFOR'],
]
export const schemeClosingLines: readonly Line<Scheme>[] = [['工作要求', 'JOBREQUIREMENT'], ['其他事项', 'OTHERBUSINESS']]

/**
 * Common shape for two sources that name things differently: the record has ISQUALIFIED and
 * CHECKTIME, an entry of `checkList` has STATUS and CHECK_TIME. Both become `result` and `time`.
 */
interface ShownAcceptance { CHECKDESCR?: string, result: string, CHECKDEPTNAME?: string, CHECKORNAME?: string, time?: string, cImgs: Hazard['cImgs'] }
export const acceptanceLines: readonly Line<ShownAcceptance>[] = [
  ['验收描述', 'CHECKDESCR'], ['是否合格', 'result'], ['验收部门', 'CHECKDEPTNAME'], ['验收部门负责人', 'CHECKORNAME'], ['验收时间', 'time'],
]

/**
 * Empty unless the view asks for acceptances and STATE is '4'. With STATE '3', even a `checkList`
 * of two entries gives [], so earlier acceptances stay hidden until then.
 */
export function acceptances(view: HazardView, { pd, cImgs, checkList }: Hazard): ShownAcceptance[] {
  if (!view.acceptance || pd.STATE !== '4') return []
  if (view.acceptance === 'last') return [{ ...pd, result: word(yesOrNo, pd.ISQUALIFIED), time: pd.CHECKTIME, cImgs }]
  // The reader converts only `pd` to text, so STATUS may still be a number here: 1 becomes '1' and
  // reads 是. An entry without photos gets an empty list.
  return checkList.map(check => ({ ...check, result: word(yesOrNo, String(check.STATUS)), time: check.CHECK_TIME, cImgs: check.cImgs || [] }))
}

/**
 * For 'once done', STATE '3' shows the rectification and '1' doesn't. A view without the option
 * never shows it.
 */
export const showsRectification = ({ rectification }: HazardView, hazard: Hazard) =>
  rectification === 'always' || (rectification === 'once done' && isRectified(hazard))

/**
 * With HAVESCHEME '0' and a scheme present, 'held' gives the scheme and 'chosen' gives undefined.
 */
export const shownScheme = ({ scheme }: HazardView, { pd, hs }: Hazard) => (scheme === 'held' || (scheme === 'chosen' && pd.HAVESCHEME === '1') ? hs : undefined)
