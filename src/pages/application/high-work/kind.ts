// 高处作业: work at height. The higher the work, the more departments may have to agree.
import type { Check } from '@/components/forms/form'
import { checklistDone, checklistMarked, everyoneSigned, filled, signature, started } from '@/permits/gates'
import { acceptance, defineKind, fieldPeople, identification, relatedPermits } from '@/permits/kind'

const levels = [
  { id: '1', name: 'I级高处作业', without: ['AUDIT', 'APPROVE'] },
  { id: '2', name: 'II级高处作业', without: ['APPROVE'] },
  { id: '3', name: 'III级高处作业', without: ['APPROVE'] },
  { id: '4', name: 'IV级高处作业', without: [] },
] as const

const checks = [
  ['APPLY_DEPARTMENT_NAME', '请输入作业申请单位'],
  ['WORK_PLACE', '请输入作业地点'],
  ['PROJECT_MANAGER', '请输入作业人'],
  ['WORK_HIGH', '请输入作业高度'],
  ['WORK_LEVEL', '请输入高处作业级别'],
  ['GUARDIAN_USER_ID', '请选择监护人'],
  ['CONFESS_USER_ID', '请输入安全交底人'],
  ['ACCEPT_CONFESS_USER_ID', '请输入接受交底人'],
  ['WORK_CONTENT', '请输入作业内容'],
  ['HAZARD_IDENTIFICATION', '请输入风险辨识结果'],
  ['WORK_START_DATE', '请选择作业实施开始时间'],
  ['WORK_END_DATE', '请选择作业实施结束时间'],
  ['CONSTRUCTION_USER_ID', '请选择作业负责人'],
  ['ACCEPT_USER_ID', '请选择验收部门负责人'],
] as const satisfies readonly Check[]

/** Before anybody signs in the field, the whole form is tested once more. */
const complete = filled([['CHECK_NO', '请输入编号'], ...checks])

const hint = '请输入其他安全措施...'

export default defineKind({
  name: '高处作业',
  permit: '高处作业',
  server: 'highwork',
  tellsLostCounts: true,
  applicant: { nameField: 'APPLY_USER' },

  rows: [
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    { label: '作业地点：', field: 'WORK_PLACE', input: 'text', placeholder: '请输入作业地点' },
    { label: '作业人：', field: 'PROJECT_MANAGER', input: 'text', placeholder: '请输入作业人' },
    { label: '作业高度（米）：', field: 'WORK_HIGH', input: 'text', keys: 'decimal', placeholder: '请输入作业高度' },
    { label: '高处作业级别：', field: 'WORK_LEVEL', nameField: 'WORK_LEVEL_NAME', input: 'choice', options: levels },
    { label: '作业内容：', field: 'WORK_CONTENT', input: 'area', max: 255, placeholder: '请输入作业内容' },
    relatedPermits,
    identification('HAZARD_IDENTIFICATION'),
    { label: '作业实施开始时间', field: 'WORK_START_DATE', input: 'minute' },
    { label: '作业实施结束时间', field: 'WORK_END_DATE', input: 'minute' },
  ],
  start: { HAZARD_IDENTIFICATION: '' },

  levels: { field: 'WORK_LEVEL', list: levels },
  spans: [],

  roles: {
    CONSTRUCTION: { unit: '作业负责人单位', person: '作业负责人' },
    LEADER: { unit: '所在单位', person: '所在单位负责人' },
    AUDIT: { unit: '审核部门', person: '审核部门负责人', signer: '审核部门', first: '审核单位' },
    APPROVE: { unit: '审批部门', person: '审批部门负责人', signer: '审批部门', first: '审批单位' },
    ...fieldPeople,
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
  },

  checks,

  statuses: [
    [0, '高处作业待提交', '待提交'],
    [1, '作业负责人待审核', '待确认'],
    [2, '所在单位待审核', '待确认'],
    [3, '审核部门待审核', '待审核'],
    [4, '审批部门待审核', '待审批'],
    [5, '待验收'],
    [6, '验收归档'],
    [-2, '作业负责人审核打回', '确认打回'],
    [-3, '所在单位审核打回', '确认打回'],
    [-4, '审核部门审核打回', '审核打回'],
    [-5, '审批部门审核打回', '审批打回'],
    [-6, '验收打回'],
  ],
  archived: 6,

  steps: [
    {
      queue: 1, word: 'confirm', role: 'CONSTRUCTION', pass: 2, title: '作业负责人意见', signs: '作业负责人签字', slot: 0, hint, marksChecklist: true,
      gates: [signature, checklistDone, everyoneSigned],
    },
    {
      queue: 2, word: 'leader', role: 'LEADER', pass: 3, optional: true, title: '所在单位意见', signs: '单位负责人签字', slot: 1, hint, sendsChecklist: true,
      gates: [signature, checklistMarked],
    },
    {
      queue: 3, word: 'audit', role: 'AUDIT', pass: 4, optional: true, title: '审核部门意见', signs: '审核负责人签字', slot: 2, hint, sendsChecklist: true,
      gates: [signature, checklistMarked],
    },
    {
      queue: 4, word: 'approve', role: 'APPROVE', pass: 5, optional: true, title: '审批部门意见', signs: '审批负责人签字', slot: 3, hint, sendsChecklist: true,
      gates: [signature],
    },
    acceptance({ queue: 5, pass: 6, pageTitle: '验收归档', gates: [signature, started] }),
  ],
  slots: [
    ['作业负责人：', 'CONFIRM_USER_MEASURES'],
    ['所在单位负责人：', 'LEADER_USER_MEASURES'],
    ['审核部门负责人：', 'AUDIT_USER_MEASURES'],
    ['审批部门负责人：', 'APPROVE_USER_MEASURES'],
  ],

  fieldSignatures: {
    onceSubmitted: true,
    guardian: { title: '监护人签字确认', send: '确 定', status: 'chosen', gates: [complete, signature] },
    confess: { title: '安全交底人签字确认', send: '确 定', status: 'chosen', gates: [complete, signature] },
    acceptconfess: { title: '接受交底人签字确认', send: '确 定', status: 'chosen', gates: [complete, signature] },
  },

  card: [
    ['编号:', 'CHECK_NO'], ['施工单位:', 'CONSTRUCTION_DEPARTMENT_NAME'],
    ['填写人:', 'APPLY_USER'], ['作业负责人：', 'CONSTRUCTION_USER_NAME'],
    ['所在单位负责人：', 'LEADER_USER_NAME'], ['审核负责人：', 'AUDIT_USER_NAME'],
    ['审批负责人：', 'APPROVE_USER_NAME'], ['监护人：', 'GUARDIAN_USER_NAME'],
    ['安全交底人：', 'CONFESS_USER_NAME'], ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'],
    ['验收部门负责人：', 'ACCEPT_USER_NAME'], ['开工时间：', 'WORK_START_DATE'],
  ],
})
