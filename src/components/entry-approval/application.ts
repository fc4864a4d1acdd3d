// The work leader's application as a form; everybody after him reads the same lines.
import type { Fields } from '@/kit/request'
import type { Check, Option, Row } from '../forms/form'
import { everybody, spaces } from '../selectors/enterprise'
import type { applicationFields } from './approval'

/**
 * The end is also bound to STARTTIME by after. The leader's name is only shown here, while
 * applicationChecks asks for his id in PRINCIPAL.
 */
export const workRows = (earliest?: Date): Row[] => [
  { label: '申请审批编号', field: 'APPROVENUMBER', input: 'text', placeholder: '请输入申请审批编号' },
  { label: '受限空间名称', field: 'LIMITSPACE_ID', nameField: 'LIMITSPACENAME', input: 'choice', options: spaces },
  { label: '作业单位', field: 'UNIT', input: 'text', placeholder: '请输入作业单位' },
  { label: '作业内容', field: 'CONTONT', input: 'text', placeholder: '请输入作业内容' },
  { label: '作业开始时间', field: 'STARTTIME', input: 'minute', earliest: () => earliest },
  { label: '作业结束时间', field: 'ENDTIME', input: 'minute', earliest: () => earliest, after: 'STARTTIME' },
  { label: '可能存在风险及有害因素', field: 'HARMFULFACTOR', input: 'area', placeholder: '请输入可能存在风险及有害因素' },
  { label: '作业负责人', field: 'PRINCIPALNAME', input: 'show' },
  { label: '监护人员', field: 'GUARDIAN', nameField: 'GUARDIANNAME', input: 'choice', options: everybody },
  { label: '作业人员', field: 'WORKER', input: 'text', placeholder: '请输入作业人员' },
  { label: '其他人员', field: 'OTHERPERSON', input: 'text', placeholder: '请输入其他人员' },
]

/**
 * Feeds both the ticks and their checks, so a measure added here gets both. The const keeps the
 * field names as literal types, without which they wouldn't fit Check<Field>.
 */
const measures = [
  ['ISFLOW', '制定受限空间作业方案并经审核、批准'], ['ISTRAIN', '参加作业人员经受限空间作业安全相关培训合格'],
  ['ISEQUIPMENT', '安全防护设备、个体防护用品、作业设备和工具齐全有效、满足要求'], ['ISRESCUE', '应急救援装备满足要求'],
] as const
export const measureRows: Row[] = measures.map(([field, label]) => ({ label, field, input: 'tick' }))

const approverRow: Row = { label: '审批负责人', field: 'APPROVER', nameField: 'APPROVERNAME', input: 'choice', options: everybody }
/** What those read who decide. */
export const readersRows = [approverRow]

/** The gas is measured by the site supervisor or the guardian. */
export function inspectors({ SITESUPERVISOR, SITESUPERVISORNAME, GUARDIAN, GUARDIANNAME }: Fields): Option[] {
  const both = [[SITESUPERVISOR, SITESUPERVISORNAME], [GUARDIAN, GUARDIANNAME]].map(([id, name]) => ({ id: String(id ?? ''), name: String(name ?? '') }))
  // Drops a role nobody holds yet, and the second entry when one person holds both: supervisor u1
  // and guardian u1 give one option, no supervisor and guardian u2 give u2 alone.
  return both.filter(({ id }, place) => id && both.findIndex(other => other.id === id) === place)
}

/**
 * The inspectors are worked out from pd at the call, so a new supervisor or guardian shows among
 * them only in rows built afterwards.
 */
export const peopleRows = (pd: Fields): Row[] => [
  { label: '现场作业负责人', field: 'SITESUPERVISOR', nameField: 'SITESUPERVISORNAME', input: 'choice', options: everybody },
  approverRow,
  { label: '检测人员', field: 'INSPECTOR', nameField: 'INSPECTORNAME', input: 'choice', options: inspectors(pd) },
]

/** Written alike, times compare as texts. */
const toMinute = (time: unknown) => String(time).slice(0, 16)

/**
 * Ties the checks to the fields that travel: a name that isn't in applicationFields doesn't
 * compile.
 */
type Field = (typeof applicationFields)[number]
/**
 * ENDTIME stands twice, first for being filled in, then for its order. That comparison drops the
 * seconds, so a start at 08:00:30 and an end at 08:00 pass as equal, and equal times are allowed.
 */
export const applicationChecks: Check<Field>[] = [
  ['APPROVENUMBER', '请填申请审批编号'],
  ['LIMITSPACE_ID', '请选择受限空间'],
  ['UNIT', '请填作业单位'],
  ['CONTONT', '请填作业内容'],
  ['STARTTIME', '请选择作业起始时间'],
  ['ENDTIME', '请选择作业结束时间'],
  ['ENDTIME', '作业结束时间不能早于开始时间', undefined, (end, { STARTTIME }) => toMinute(STARTTIME) <= toMinute(end)],
  ['HARMFULFACTOR', '请输入可能存在风险及有害因素'],
  ['PRINCIPAL', '请选择作业负责人'],
  ['GUARDIAN', '请选择监护人员'],
  ['WORKER', '请填作业人员'],
  ['OTHERPERSON', '请填写其他人员'],
  ...measures.map(([field, label]): Check<Field> => [field, `请选择${label}`]),
  ['SITESUPERVISOR', '请选择现场作业负责人'],
  ['APPROVER', '请选择审批负责人'],
  ['INSPECTOR', '请选择检测人员'],
]
