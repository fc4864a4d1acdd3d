// 动土作业: excavation. The applicant signs what he submits and may add a sketch; the work leader marks a fresh checklist.
import { checklistDone, everyoneSigned, filled, signature, started } from '@/permits/gates'
import { acceptance, defineKind, fieldPeople, identification, relatedPermits } from '@/permits/kind'

/** What is tested once more before anybody signs in the field. */
const complete = filled([
  ['CHECK_NO', '请输入编号'],
  ['WORK_START_DATE', '请输入作业开始时间'],
  ['WORK_END_DATE', '请输入作业结束时间'],
  ['WORK_CONTENT', '请输入动土内容、范围、方式'],
  ['CONSTRUCTION_USER_ID', '请选择施工单位负责人'],
  ['ACCEPT_USER_ID', '请选择验收部门负责人'],
])

export default defineKind({
  name: '动土作业',
  permit: '动土作业',
  server: 'breakground',
  applicant: { signs: { label: '申请人签字：', message: '请签字' } },

  rows: [
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    { label: '申请部门：', field: 'APPLY_DEPARTMENT_NAME', input: 'show' },
    { label: '作业开始时间', field: 'WORK_START_DATE', input: 'minute' },
    { label: '作业结束时间', field: 'WORK_END_DATE', input: 'minute' },
    { label: '作业地点：', field: 'WORK_PLACE', input: 'text', placeholder: '请输入作业地点' },
    { label: '作业内容：', field: 'JOB_CONTENT', input: 'text', placeholder: '请输入作业内容' },
    { label: '作业内容、范围、方式：', field: 'WORK_CONTENT', input: 'area', max: 255, placeholder: '请输入动土内容、范围、方式' },
    { label: '作业内容、范围、方式简图：', field: 'CONTENT_IMG_PATH', input: 'picture' },
    relatedPermits,
    identification('HAZARD_IDENTIFICATION'),
  ],
  start: { HAZARD_IDENTIFICATION: '' },
  cut: ['HAZARD_IDENTIFICATION'],
  spans: [],

  roles: {
    CONSTRUCTION: { unit: '作业负责人单位', person: '作业负责人' },
    PRODUCTION: { unit: '所在单位', person: '所在单位负责人' },
    SAFETY: { unit: '有关部门', person: '有关部门负责人' },
    LEADER: { unit: '审批部门', person: '审批部门负责人' },
    ...fieldPeople,
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
  },

  checks: [
    ['WORK_START_DATE', '请输入作业开始时间'],
    ['WORK_END_DATE', '请输入作业结束时间'],
    ['WORK_PLACE', '请输入作业地点'],
    ['WORK_CONTENT', '请输入作业内容、范围、方式'],
    ['JOB_CONTENT', '请输入作业内容'],
    ['GUARDIAN_USER_ID', '请选择监护人'],
    ['CONFESS_USER_ID', '请输入安全交底人'],
    ['ACCEPT_CONFESS_USER_ID', '请输入接受交底人'],
    ['HAZARD_IDENTIFICATION', '请输入风险辨识结果'],
    ['CONSTRUCTION_USER_ID', '请选择作业负责人'],
    ['ACCEPT_USER_ID', '请选择验收部门负责人'],
  ],

  statuses: [
    [0, '动土作业待提交', '待提交'],
    [1, '作业负责人待审核'],
    [2, '所在单位待审核'],
    [3, '有关部门待审核'],
    [4, '审批部门待审核'],
    [5, '待验收'],
    [6, '验收归档'],
    [-2, '作业负责人审核打回'],
    [-3, '所在单位审核打回'],
    [-4, '有关部门审核打回'],
    [-5, '审批部门审核打回'],
    [-6, '验收打回'],
  ],
  archived: 6,

  steps: [
    {
      queue: 1, word: 'construction', role: 'CONSTRUCTION', pass: 2, title: '作业负责人意见', signs: '作业负责人签字', slot: 1, marksChecklist: true,
      gates: [signature, checklistDone, everyoneSigned],
    },
    { queue: 2, word: 'production', role: 'PRODUCTION', pass: 3, optional: true, title: '所在单位意见', signs: '所在单位负责人签字', slot: 2, gates: [signature] },
    { queue: 3, word: 'safety', role: 'SAFETY', pass: 4, optional: true, title: '有关部门意见', signs: '有关部门负责人签字', slot: 3, gates: [signature] },
    { queue: 4, word: 'leader', role: 'LEADER', pass: 5, optional: true, title: '审批部门意见', signs: '审批部门负责人签字', slot: 4, gates: [signature] },
    acceptance({ queue: 5, pass: 6, gates: [signature, started] }),
  ],
  slots: [
    ['申请人：', 'APPLY_USER_MEASURES'],
    ['作业单位：', 'CONSTRUCTION_USER_MEASURES'],
    ['所在单位：', 'PRODUCTION_USER_MEASURES'],
    ['有关部门：', 'SAFETY_USER_MEASURES'],
    ['审批部门：', 'LEADER_USER_MEASURES'],
  ],
  checklist: { heading: '主要防护措施', template: true },

  fieldSignatures: {
    guardian: { list: '动土作业申请', title: '监护人签字确认', send: '确 定', gates: [complete, signature] },
    confess: { title: '安全交底人签字确认', send: '确 定', gates: [complete, signature] },
    acceptconfess: { title: '接受交底人签字确认', send: '确 定', gates: [complete, signature] },
  },

  card: [
    ['编号:', 'CHECK_NO'], ['施工单位:', 'CONSTRUCTION_DEPARTMENT_NAME'],
    ['申请人：', 'APPLY_USER_NAME'], ['申请部门：', 'APPLY_DEPARTMENT_NAME'],
    ['作业负责人：', 'CONSTRUCTION_USER_NAME'], ['所在单位负责人：', 'PRODUCTION_USER_NAME'],
    ['有关部门负责人：', 'SAFETY_USER_NAME'], ['审批部门负责人：', 'LEADER_USER_NAME'],
    ['监护人：', 'GUARDIAN_USER_NAME'], ['安全交底人：', 'CONFESS_USER_NAME'],
    ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'], ['验收部门负责人：', 'ACCEPT_USER_NAME'],
  ],
})
