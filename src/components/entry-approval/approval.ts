// The approval to enter a confined space: its statuses, who takes which step, and who sees it in which queue. The demo server reads
// this too.
import type { Fields } from '@/kit/request'
import type { Option } from '../forms/form'

/** 7 is a return that other clients may have written. */
export const statuses = { stored: 1, submitted: 2, confirmed: 3, approved: 4, archived: 5, returned: 6, returnedElsewhere: 7 } as const

export const statusOf = (pd: Fields) => Number(pd.STATUS)

/** The work leader changes his application as long as it is still, or again, his own. */
export const isApplicants = (pd: Fields) => ([statuses.stored, statuses.returned] as number[]).includes(statusOf(pd))

/** A step that one person takes and signs for. It waits at `queue`; once passed, the approval stands at the next status. */
export interface Step {
  role: 'SITESUPERVISOR' | 'APPROVER' | 'INSPECTOR'
  queue: number
  /** The fields of the opinion, "1" or "0", and of its date. */
  opinion?: string
  time: string
  /** How the server tells the step's signatures from other files, and where it hands them out. */
  fileKind: number
  files: 'qrImgs' | 'shImgs' | 'jcImgs'
}

export const steps = {
  confirm: { role: 'SITESUPERVISOR', queue: statuses.submitted, opinion: 'SITEOPINION', time: 'SITEOPINIONTIME', fileKind: 9, files: 'qrImgs' },
  approve: { role: 'APPROVER', queue: statuses.confirmed, opinion: 'APPROVEROPINION', time: 'APPROVERTIME', fileKind: 10, files: 'shImgs' },
  archive: { role: 'INSPECTOR', queue: statuses.approved, time: 'INSPECTORTIME', fileKind: 11, files: 'jcImgs' },
} as const satisfies Record<string, Step>

/** The fields of what was said on the way to a status. */
export const saidBefore = (status: number): string[] =>
  Object.values<Step>(steps).filter(({ queue }) => queue < status).flatMap(({ opinion, time }) => (opinion ? [opinion, time] : [time]))

/** What is left to do for a step's own person: to take it, or only to sign, where the signature got lost after the step was taken. */
export function taskOf({ role, queue }: Step, pd: Fields, signatures: readonly unknown[], userId: string): 'take' | 'sign' | undefined {
  const status = statusOf(pd)
  if (pd[role] !== userId) return undefined
  if (status === queue) return 'take'
  return status > queue && status <= statuses.archived && !signatures.length ? 'sign' : undefined
}

/** What the work leader writes, in the order in which it travels. */
export const applicationFields = [
  'LIMITSPACEAPPROVE_ID', 'APPROVENUMBER', 'LIMITSPACE_ID', 'LIMITSPACENAME', 'UNIT', 'CONTONT', 'STARTTIME', 'ENDTIME', 'PRINCIPAL', 'STATUS',
  'GUARDIAN', 'WORKER', 'OTHERPERSON', 'HARMFULFACTOR', 'ISFLOW', 'ISTRAIN', 'ISEQUIPMENT', 'ISRESCUE', 'SITESUPERVISOR', 'APPROVER', 'USER', 'INSPECTOR',
] as const

/** A list of the approvals in which the user holds one role. */
export interface Queue {
  title: string
  role: 'PRINCIPAL' | Step['role']
  /** `PAGEFLAG` on the wire. */
  flag: string
  /** The only status that is shown, or those that can be chosen. */
  status?: string
  choices?: readonly Option[]
  texts: Readonly<Record<number, string>>
  /** The page of a tapped approval. */
  opens: string
}

const texts = { 1: '待提交', 2: '待确认', 3: '待审批', 4: '已审批', 5: '验收归档', 6: '已打回', 7: '已打回' }
const inspectorsTexts = { ...texts, 4: '待填写', 5: '完成检测' }

const choices = (names: Readonly<Record<number, string>>, ...offered: number[]): Option[] =>
  [{ id: '', name: '请选择' }, ...offered.map(status => ({ id: String(status), name: names[status]! }))]

const pages = '/pages/application'
export const queues = {
  applications: {
    title: '受限空间作业申请', role: 'PRINCIPAL', flag: '1', choices: choices(texts, 1, 2, 3, 4, 6), texts,
    opens: `${pages}/limit-space-approve/limit-space-approve-detail`,
  },
  confirm: {
    title: '现场负责人确认', role: 'SITESUPERVISOR', flag: '2', choices: choices(texts, 2, 3), texts, opens: `${pages}/limit-space-affirm/limit-space-affirm-detail`,
  },
  approve: { title: '审批负责人审核', role: 'APPROVER', flag: '2', status: '3', texts, opens: `${pages}/limit-space-check/limit-space-check-detail` },
  archive: {
    title: '气体检测记录', role: 'INSPECTOR', flag: '3', choices: choices(inspectorsTexts, 4, 5, 7), texts: inspectorsTexts, opens: `${pages}/gas-detection/gas-detection-record`,
  },
} as const satisfies Record<string, Queue>
