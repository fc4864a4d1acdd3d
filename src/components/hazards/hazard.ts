// A hazard as the server answers it.
import type { User } from '@/common/tool'
import { type Fields, useServer } from '@/kit/request'
import type { AttachedFile } from '../media/pictures'
import { sameText, saysTheSame } from '../saving/sameText'

export const GENERAL = 'hiddenLevel0001'
export const MAJOR = 'hiddenLevel0002'

/** A hazard record, every value as text. */
export type HazardRecord = Partial<Record<
  | 'HIDDEN_ID' | 'SOURCE' | 'STATE' | 'HIDDENDESCR' | 'HIDDENPART' | 'HIDDENLEVEL' | 'HIDDENLEVELNAME' | 'HIDDENTYPE_NAME'
  | 'HIDDEN_CATEGORY' | 'HIDDEN_CATEGORY_NAME' | 'AI_FLAG' | 'LEGALBASIS'
  | 'RISK_UNIT' | 'IDENTIFICATION' | 'RISK_DESCR' | 'LEVEL' | 'CHECK_CONTENT' | 'LIST_NAME'
  | 'CREATOR' | 'CREATORNAME' | 'CREATTIME' | 'HIDDENFINDDEPT' | 'HIDDENFINDDEPTNAME'
  | 'RECTIFICATIONTYPE' | 'RECTIFICATIONDEPT' | 'RECTIFICATIONDEPTNAME' | 'RECTIFICATIONOR' | 'RECTIFICATIONORNAME' | 'RECTIFICATIONDEADLINE'
  | 'RECTIFYDESCR' | 'RECTIFICATIONTIME' | 'ISCONFIRM' | 'HAVESCHEME' | 'HAVEPLAN'
  | 'REJECTREASON' | 'CHECKDEPT' | 'CHECKDEPTNAME' | 'CHECKORNAME' | 'CHECKDESCR' | 'CHECKTIME' | 'ISQUALIFIED', string>>

export type Scheme = Partial<Record<
  | 'HIDDENSCHEME_ID' | 'SCREENINGDATE' | 'LISTNAME' | 'GOVERNSTANDARDS' | 'GOVERNMETHOD' | 'EXPENDITURE' | 'PRINCIPAL' | 'PROGRAMMING'
  | 'TIMELIMITFOR' | 'FILEPATH' | 'JOBREQUIREMENT' | 'OTHERBUSINESS', string>>

export type Acceptance = Partial<Record<'HIDDENCHECK_ID' | 'CHECKDESCR' | 'STATUS' | 'CHECKDEPTNAME' | 'CHECKORNAME' | 'CHECK_TIME', string>> & { cImgs?: AttachedFile[] }

export interface Hazard {
  pd: HazardRecord
  /** Ids of the hazard type, the top level first. */
  types: string[]
  hs?: Scheme
  /** Photos and video of the hazard; photos after rectification, of the acceptance, the scheme and the plan. */
  hImgs: AttachedFile[]
  rImgs: AttachedFile[]
  cImgs: AttachedFile[]
  sImgs: AttachedFile[]
  pImgs: AttachedFile[]
  checkList: Acceptance[]
}

/** Rectified, and not turned down since. */
export const isRectified = ({ pd }: Hazard) => Number(pd.STATE) >= 2 && Number(pd.STATE) <= 4

/** The steps that follow a report, and when a hazard waits for each. The server has several states for one that isn't rectified. */
const waiting = {
  rectify: (hazard: Hazard) => !isRectified(hazard),
  review: ({ pd }: Hazard) => pd.STATE === '2',
  accept: ({ pd }: Hazard) => pd.STATE === '3',
}
export type NextStep = keyof typeof waiting
export const waitsFor = (step: NextStep, hazard: Hazard) => waiting[step](hazard)

/** Read when a hazard isn't any more what the user has seen. Who would have judged it learns what somebody else has decided. */
export function changeOf(step: NextStep, hazard: Hazard): string {
  const changed = '隐患已有变化，请查看'
  if (step === 'rectify') return changed
  if (!isRectified(hazard)) return `已被驳回，${changed}`
  const { passed, state } = { review: { passed: '复查已通过', state: 2 }, accept: { passed: '验收合格', state: 3 } }[step]
  return Number(hazard.pd.STATE) > state ? `${passed}，${changed}` : changed
}

const story = ['HIDDENDESCR', 'RECTIFICATIONOR', 'RECTIFYDESCR', 'RECTIFICATIONTIME', 'REJECTREASON'] as const
/** Nobody takes a step on what he hasn't read: the hazard may have been turned down and rectified anew meanwhile. */
export const isAsRead = (read: Hazard, now: Hazard) =>
  story.every(field => sameText(read.pd[field], now.pd[field])) && sameText(judged(read), judged(now))
const judged = ({ checkList }: Hazard) => checkList.map(({ HIDDENCHECK_ID }) => HIDDENCHECK_ID).sort().join()

/** Whether this rectification has arrived. It may have been turned down already. */
export const hasRectified = (loaded: Hazard, now: Hazard, { RECTIFYDESCR: sent }: Fields) =>
  sameText(now.pd.RECTIFYDESCR, sent) && (isRectified(now) || !sameText(loaded.pd.RECTIFYDESCR, sent))

/** Whether the review has ended as this one would have. Someone else may have been faster, and of another mind. */
export const hasReviewed = (now: Hazard, { ISPASS, CHECKDEPT = now.pd.CHECKDEPT, REJECTREASON }: Fields) =>
  (ISPASS === '1' ? isRectified(now) && !waitsFor('review', now) && sameText(now.pd.CHECKDEPT, CHECKDEPT) : !isRectified(now) && sameText(now.pd.REJECTREASON, REJECTREASON))

/** This acceptance, if the user has added it since the hazard was loaded. From another phone he may have judged otherwise. */
export function ownAcceptance(loaded: Hazard, now: Hazard, { NAME }: User, { ISQUALIFIED, CHECKDESCR }: Fields): { check: Acceptance } | undefined {
  const before = new Set(loaded.checkList.map(({ HIDDENCHECK_ID }) => HIDDENCHECK_ID))
  const check = now.checkList.find(check =>
    !before.has(check.HIDDENCHECK_ID) && check.CHECKORNAME === NAME && saysTheSame(check, { STATUS: ISQUALIFIED, CHECKDESCR }))
  return check && { check }
}

/** How the server tells a hazard's files apart. */
export const fileKinds = { hazard: 3, rectified: 4, accepted: 5, scheme: 8, plan: 22 } as const

interface Sent extends Omit<Hazard, 'pd' | 'types'> { pd: Record<string, unknown> }

/** The server writes codes as numbers here and as text there. */
const asTexts = (sent: Record<string, unknown>): HazardRecord =>
  Object.fromEntries(Object.entries(sent).filter(([, value]) => typeof value !== 'object').map(([name, value]) => [name, String(value)]))

const readTypes = (sent: unknown): string[] => (Array.isArray(sent) ? sent.map(String) : String(sent ?? '').split(',')).filter(Boolean)

/** Asks the server for a hazard. */
export function useHazardReader() {
  const { post } = useServer()
  return async function read(id: string): Promise<Hazard> {
    const { pd = {}, hs, hImgs = [], rImgs = [], cImgs = [], sImgs = [], pImgs = [], checkList = [] } =
      await post<Sent>('app/hidden/goEdit', { HIDDEN_ID: id }, { loading: '请稍候' })
    return { pd: asTexts(pd), types: readTypes(pd.HIDDENTYPE), hs, hImgs, rImgs, cImgs, sImgs, pImgs, checkList }
  }
}
