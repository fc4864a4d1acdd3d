// What can stand in the way of opening, signing or passing a permit. A definition lists its gates in the order in which
// they are tested; the first that is shut ends the attempt.
import { timeOf } from '@/common/times'
import { type Check, missing } from '@/components/forms/form'
import type { Parts } from './kind'
import { type TextFields, isNamed, type Permit } from './record'
import { type FieldRole, isSigned } from './signatures'

export interface Attempt {
  permit: Permit
  /** How many signatures have been drawn. */
  drawn: number
  now: number
}

export interface Obstacle {
  text: string
  /**
   * toast: something is still to be done here. notice and refusal: it can't be done here, so the page closes once it has
   * been read. question: the user may go on.
   */
  as: 'toast' | 'notice' | 'refusal' | 'question'
  /** The row of the checklist that is still to be done, from 1. */
  measure?: number
  /** The field of the permit that is still empty. */
  field?: string
  /** Only the user himself can do it, on this page: nothing that others have done meanwhile would change that. */
  own?: true
}

export type Gate = (attempt: Attempt) => Obstacle | undefined

const gate = (isOpen: (attempt: Attempt) => boolean, as: Obstacle['as'], text: string): Gate =>
  attempt => (isOpen(attempt) ? undefined : { as, text })

export const firstObstacle = (gates: readonly Gate[], attempt: Attempt): Obstacle | undefined => {
  for (const test of gates) {
    const obstacle = test(attempt)
    if (obstacle) return obstacle
  }
}

/** A gate that concerns some permits alone. */
export const where = (concerns: (pd: TextFields) => boolean, test: Gate): Gate => attempt => (concerns(attempt.permit.pd) ? test(attempt) : undefined)

export const signature: Gate = ({ drawn }) => (drawn > 0 ? undefined : { as: 'toast', text: '请签字', own: true })

/** What the applicant has filled in is complete; of everything that is missing, the last is said. */
export const filled = (checks: readonly Check[]): Gate => ({ permit }) => {
  const fault = missing(permit.pd, checks).at(-1)
  return fault && { as: 'toast', text: fault.message, field: fault.field }
}

/** The first of the listed parts that isn't filled in whole, from 1. */
export const incompletePart = ({ columns, message }: Parts, parts: readonly TextFields[]): string | undefined => {
  const place = parts.findIndex(part => columns.some(([, field]) => !part[field]))
  return place < 0 ? undefined : `第${place + 1}项,${message}`
}
export const partsComplete = (kind: Parts): Gate => ({ permit }) => {
  const text = incompletePart(kind, permit.parts)
  return text ? { as: 'toast', text } : undefined
}

export const analystNamed = gate(({ permit }) => isNamed(permit.pd.ANALYZE_USER_ID), 'toast', '请选择分析人')

export const hasSigned = ({ pd, imgList }: Permit, role: FieldRole) => isSigned(pd, role, role === 'ACCEPT_CONFESS' ? imgList : [])

export const signedInTheField = (roles: readonly FieldRole[], text: string) =>
  gate(({ permit }) => roles.every(role => hasSigned(permit, role)), 'refusal', text)

export const everyoneSigned = signedInTheField(
  ['GUARDIAN', 'CONFESS', 'ACCEPT_CONFESS'], '没有进行监护人、安全交底人或接受交底人签字,不能进行审核!')

/** A start that is missing or unreadable doesn't stand in the way. */
export const startedAt = (field: string) => gate(({ permit, now }) => !(timeOf(permit.pd[field]) > now), 'refusal', '作业未开始之前不能进行验收')
export const started = startedAt('WORK_START_DATE')

interface Question { number: number, question: string, answer: string }
export const questionsOf = (measure: TextFields): Question[] =>
  [1, 2, 3, 4].map(number => ({ number, question: measure[`QUESTION${number}`] ?? '', answer: `ANSWER${number}` })).filter(({ question }) => question)

/** Every measure is complete; `lackOf` says what the first one lacks that isn't. */
const checklist = (lackOf: (measure: TextFields) => string, own?: true): Gate => ({ permit }) => {
  for (const [index, row] of permit.measuresList.entries()) {
    const lack = lackOf(row)
    if (lack) return { as: 'toast', text: `第${index + 1}项${lack}`, measure: index + 1, own }
  }
}
const unmarked = ({ STATUS }: TextFields) => (STATUS ? '' : '未勾选')

/** For a step that reads the checklist: it could not answer what is still open. */
export const checklistMarked = checklist(unmarked)

/** For the step that marks it: two options have one chosen, and a measure that applies has its questions answered. */
export const checklistAnswered = (unanswered: (question: Question) => string) => checklist(row => {
  const open = row.STATUS === '1' && questionsOf(row).find(({ answer }) => !row[answer])
  return unmarked(row) || (row.SELECTIONA && !row.ANSWER ? '未勾选选项' : open ? unanswered(open) : '')
}, true)
export const checklistDone = checklistAnswered(({ number }) => `未填写第${'一二三四'[number - 1]}项`)

const FRESH = 30 * 60_000

/** "无" is how some permits say that there has been no analysis. */
export const gasAnalysed = gate(({ permit }) => !['', '无', undefined].includes(permit.pd.ANALYZE_TIME), 'notice', '请进行气体检测后在审核')

/** A time ahead of the phone's clock is fresh; no time, or an unreadable one, never is. */
export const gasFresh = gate(({ permit, now }) => now - timeOf(permit.pd.ANALYZE_TIME) <= FRESH, 'notice', '气体检测时间已超出半小时，请重新进行气体检测')

export const gasRecorded = gate(({ permit }) => permit.gasList.length > 0, 'question', '没有进行气体检测,是否继续验收？')
