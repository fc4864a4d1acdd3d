// 吊装作业: hoisting. The work commander is the first to decide; he counts what the checklist asks for.
import { checklistAnswered, checklistMarked, everyoneSigned, filled, signature, started } from '@/permits/gates'
import { acceptance, defineKind, fieldPeople, identification, relatedPermits } from '@/permits/kind'

const levels = [
  { id: '1', name: '一级作业级别', without: [] },
  { id: '2', name: '二级作业级别', without: ['APPROVE'] },
  { id: '3', name: '三级作业级别', without: ['APPROVE'] },
] as const

const checklistDone = checklistAnswered(() => '未填写数量')

/** What is tested once more before anybody signs in the field. */
const complete = filled([
  ['CHECK_NO', '请输入编号'],
  ['WORK_PLACE', '请输入吊装地点'],
  ['TOOL_NAME', '请输入吊装工具名称'],
  ['WORK_USER', '请输入吊装人员'],
  ['PROJECT_MANAGER', '请输入吊装指挥'],
  ['WORK_CONTENT', '请输入作业内容'],
  ['WORK_START_DATE', '请选择作业开始时间'],
  ['WORK_END_DATE', '请选择作业结束时间'],
])

export default defineKind({
  name: '吊装作业',
  permit: '吊装作业',
  server: 'hoisting',
  applicant: { nameField: 'APPLY_USER' },

  rows: [
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    { label: '吊装地点：', field: 'WORK_PLACE', input: 'text', placeholder: '请输入吊装地点' },
    { label: '吊具名称：', field: 'TOOL_NAME', input: 'text', placeholder: '请输入吊具名称' },
    { label: '吊装作业人：', field: 'WORK_USER', input: 'text', placeholder: '请输入吊装作业人' },
    { label: '司索人：', field: 'SISUO_USER', input: 'text', placeholder: '请输入司索人' },
    { label: '指挥人员：', field: 'PROJECT_MANAGER', input: 'text', placeholder: '请输入指挥人员' },
    { label: '吊物质量(吨)：', field: 'PART_WEIGHT', input: 'text', keys: 'decimal', placeholder: '请输入吊物质量(吨)' },
    { label: '作业级别：', field: 'WORK_LEVEL', nameField: 'WORK_LEVEL_NAME', input: 'choice', options: levels },
    { label: '作业开始时间', field: 'WORK_START_DATE', input: 'minute' },
    { label: '作业结束时间', field: 'WORK_END_DATE', input: 'minute' },
    { label: '吊物内容：', field: 'WORK_CONTENT', input: 'area', max: 255, placeholder: '请输入吊物内容' },
    relatedPermits,
    identification('HAZARD_IDENTIFICATION'),
  ],

  levels: { field: 'WORK_LEVEL', list: levels },
  spans: [],

  roles: {
    LEADER: { unit: '作业指挥单位', person: '作业指挥负责人' },
    CONSTRUCTION: { unit: '所在单位', person: '所在单位负责人' },
    AUDIT: { unit: '审核部门', person: '审核部门负责人' },
    APPROVE: { unit: '审批部门', person: '审批部门负责人' },
    ...fieldPeople,
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
  },

  checks: [
    ['WORK_PLACE', '请输入吊装地点'],
    ['TOOL_NAME', '请输入吊具名称'],
    ['WORK_USER', '请输入吊装作业人'],
    ['SISUO_USER', '请输入司索人'],
    ['GUARDIAN_USER_ID', '请选择监护人'],
    ['CONFESS_USER_ID', '请选择安全交底人'],
    ['ACCEPT_CONFESS_USER_ID', '请选择接受交底人'],
    ['PROJECT_MANAGER', '请输入指挥人员'],
    ['PART_WEIGHT', '请输入吊物质量(吨)'],
    ['WORK_LEVEL', '请选择作业级别'],
    ['WORK_CONTENT', '请输入吊物内容'],
    ['HAZARD_IDENTIFICATION', '请输入风险辨识结果'],
    ['WORK_START_DATE', '请选择作业开始时间'],
    ['WORK_END_DATE', '请选择作业结束时间'],
    ['LEADER_USER_ID', '请选择作业指挥负责人'],
    ['ACCEPT_USER_ID', '请选择完工验收部门负责人'],
  ],

  statuses: [
    [0, '吊装作业待提交'],
    [1, '作业指挥待审核'],
    [2, '所在单位待审核'],
    [3, '审核部门待审核'],
    [4, '审批部门待审核'],
    [5, '待验收'],
    [6, '验收归档'],
    [-2, '作业指挥审核打回'],
    [-3, '所在单位审核打回'],
    [-4, '审核部门审核打回'],
    [-5, '审批部门审核打回'],
    [-6, '归档打回'],
  ],
  archived: 6,

  steps: [
    {
      queue: 1, word: 'leader', role: 'LEADER', pass: 2, title: '作业指挥意见', signs: '作业指挥负责人签字', slot: 0, resumes: true, hint: '请输入其他防护措施', marksChecklist: true,
      gates: [signature, checklistDone, everyoneSigned],
    },
    {
      queue: 2, word: 'confirm', role: 'CONSTRUCTION', pass: 3, optional: true, title: '所在单位意见', signs: '所在单位负责人签字', slot: 1, sendsChecklist: true,
      gates: [signature, checklistMarked],
    },
    {
      queue: 3, word: 'audit', role: 'AUDIT', pass: 4, optional: true, title: '审核部门意见', signs: '审核部门负责人签字', slot: 2, sendsChecklist: true,
      gates: [signature],
    },
    {
      queue: 4, word: 'approve', role: 'APPROVE', pass: 5, optional: true, title: '审批部门意见', signs: '审批部门负责人签字', slot: 3, sendsChecklist: true,
      gates: [signature],
    },
    acceptance({ queue: 5, pass: 6, sendsChecklist: true, gates: [signature, started] }),
  ],
  slots: [
    ['作业指挥：', 'LEADER_USER_MEASURES'],
    ['所在单位：', 'CONFIRM_USER_MEASURES'],
    ['审核部门：', 'AUDIT_USER_MEASURES'],
    ['审批部门：', 'APPROVE_USER_MEASURES'],
  ],

  fieldSignatures: {
    onceSubmitted: true,
    sendChecklist: true,
    guardian: { title: '监护人签字确认', send: '确 定', gates: [complete, signature] },
    confess: { title: '安全交底人签字确认', send: '确 定', gates: [complete, signature] },
    acceptconfess: { title: '接受交底人签字确认', send: '确 定', gates: [complete, signature] },
  },

  card: [
    ['编号:', 'CHECK_NO'], ['施工单位:', 'CONSTRUCTION_DEPARTMENT_NAME'],
    ['作业指挥负责人:', 'LEADER_USER_NAME'], ['所在单位负责人：', 'CONSTRUCTION_USER_NAME'],
    ['审核部门负责人：', 'AUDIT_USER_NAME'], ['审批部门负责人：', 'APPROVE_USER_NAME'],
    ['监护人：', 'GUARDIAN_USER_NAME'], ['安全交底人：', 'CONFESS_USER_NAME'],
    ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'], ['验收部门负责人：', 'ACCEPT_USER_NAME'],
    ['作业时间：', ({ WORK_START_DATE = '', WORK_END_DATE = '' }) => `${WORK_START_DATE}-${WORK_END_DATE}`],
  ],
})
