// The road of a permit: which step comes next, what a status is called, and what the flow drawer shows.
import type { Kind, Step } from './kind'
import { type TextFields, isNamed, type Permit, statusOf } from './record'
import { isSigned } from './signatures'

/** The steps that a permit passes, without those that stand apart. */
export const chain = (kind: Kind) => kind.steps.filter(step => !step.apart)

const isSkipped = (step: Step, pd: TextFields) => Boolean(step.optional) && !isNamed(pd[`${step.role}_USER_ID`])

/** What a step has left on a permit counts until the permit starts anew: after that, an earlier round's signature is none. */
const counts = (step: Step, pd: TextFields) => {
  const status = statusOf(pd)
  return status < 0 || status > step.queue
}

/** A step has been taken with its signature, whatever of it has come along: picture, time, or the rows of those who accepted. */
export const isStepDone = (step: Step, { pd, imgList1 }: Permit) =>
  isSigned(pd, step.role, step.archives && imgList1) && counts(step, pd) && !isSkipped(step, pd)

/** The steps that may follow: no permit comes by itself to those that stand apart. */
const roadOf = (kind: Kind, step: Step) => (step.apart ? kind.steps : chain(kind))
const passesOver = (step: Step, later: Step, pd: TextFields) =>
  isSkipped(later, pd) || (step.apart === 'skipping' && !later.archives && !isNamed(pd[`${later.role}_USER_ID`]))

/** Where a pass sends the permit: the next step that it doesn't skip, or the archive. The persons decide, not the level. */
export const statusAfter = (kind: Kind, step: Step, pd: TextFields): number =>
  roadOf(kind, step).find(later => later.queue >= step.pass && !passesOver(step, later, pd))?.queue ?? kind.archived

/** The status to which a decision leads. */
export const statusBy = (kind: Kind, step: Step, pd: TextFields, passes: boolean) => (passes ? statusAfter(kind, step, pd) : rejectCode(step))

export const rejectCode = (step: Step) => step.reject ?? -step.pass

/** The step that decides on a permit of this status. */
export const stepAt = (kind: Kind, status?: number) => kind.steps.find(({ queue }) => queue === status)

/** The server voids a permit with a status far below every reject code. */
export const isVoid = (status = 0) => status < -90
/** Unsubmitted and returned permits belong to their applicant. */
export const isApplicants = (status = 0) => status < 1 && !isVoid(status)

export const statusText = (kind: Kind, status?: number) => kind.statuses.find(([known]) => known === status)?.[1] ?? ''

interface FlowNode {
  name: string
  person: string
  /** Follows the person: what he has done, or is to do. */
  state: string
  time: string
  look: 'done' | 'current' | 'returned' | 'ahead'
  /** Why the permit is back, or void, and since when. */
  message?: string
  since?: string
}

const SKIPPED = '已跳过'

export function flow(kind: Kind, pd: TextFields): FlowNode[] {
  const status = statusOf(pd)
  const lookOf = (at: number): FlowNode['look'] => {
    if (status === kind.archived || status > at) return 'done'
    return status === at ? 'current' : 'ahead'
  }
  const stateOf = (look: FlowNode['look'], [waiting, done]: readonly [string, string]) =>
    ({ done, current: waiting, returned: waiting, ahead: '' })[look]

  const back = status < 0
  const message = back ? kind.flowTexts?.[status] ?? statusText(kind, status) : undefined
  const start = back ? 'returned' : lookOf(0)
  const submission: FlowNode = {
    name: `${kind.name}提交`, look: start, message, since: back ? pd.OPERATTIME : undefined,
    // A void permit has nothing left to submit.
    ...(isVoid(status)
      ? { person: '', state: '', time: '' }
      : { person: pd[applicantField(kind)] ?? '', state: stateOf(start, ['待提交', '已提交']), time: pd.CREATTIME ?? '' }),
  }

  const steps = chain(kind).map((step): FlowNode => {
    const look = lookOf(step.queue)
    const name = step.node ?? step.title
    const person = pd[`${step.role}_USER_NAME`] ?? ''
    // A row of a list may bring the names alone.
    if (isSkipped(step, pd) && !person) return { name, look, time: '', person: SKIPPED, state: look === 'done' ? '审核' : '' }
    const time = counts(step, pd) ? pd[`${step.role}_USER_SIGNER_TIME`] ?? '' : ''
    return { name, look, time, person, state: stateOf(look, step.states ?? ['待审核', '已审核']) }
  })

  const last = steps.at(-1)
  const archive: FlowNode | undefined = last && { ...last, name: '验收归档', look: lookOf(kind.archived), state: status === kind.archived ? '已归档' : '' }
  return [submission, ...steps, ...(archive ? [archive] : [])]
}

export const applicantField = (kind: Kind) => kind.applicant?.nameField ?? 'APPLY_USER_NAME'
