// The two decisions on an application, in the words of those who take them.
import type { Option } from '../forms/form'
import { type Step, steps } from './approval'

export interface Decision {
  title: string
  step: Step & { opinion: string }
  label: string
  options: readonly Option[]
  note: string
  missing: string
  signer: string
  /** Stands above the signatures. */
  caption: string
}

export const decisions = {
  confirm: {
    title: '现场负责人确认', step: steps.confirm, label: '现场作业负责人意见', options: [{ id: '1', name: '符合' }, { id: '0', name: '不符合' }],
    note: '*现场作业负责人确认以上安全防护措施是否符合要求', missing: '请填现场作业负责人意见', signer: '现场作业负责人签字', caption: '签字照片',
  },
  approve: {
    title: '审批负责人审核', step: steps.approve, label: '审批负责人意见', options: [{ id: '1', name: '批准' }, { id: '0', name: '不批准' }],
    note: '*审批负责人是否批准作业', missing: '请填审批负责人意见', signer: '审批负责人签字', caption: '审批负责人签字照片',
  },
} as const satisfies Record<string, Decision>
