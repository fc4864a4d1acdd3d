// 设备检修: a machine is overhauled. Three people sign one after the other; nobody signs in the field, and nobody gives an opinion.
import { checklistDone, signature } from '@/permits/gates'
import { defineKind } from '@/permits/kind'

export default defineKind({
  name: '设备检修',
  permit: '设备检修',
  server: 'equipmentoverhaul',
  plain: true,
  untimed: true,
  tellsLostCounts: true,

  rows: [
    { label: '设备名称：', field: 'NAME', input: 'text', placeholder: '请输入设备名称' },
    { label: '所属单位：', field: 'EQUIPMENT_CORP', input: 'text', placeholder: '请输入所属单位' },
    { label: '检修地点：', field: 'WORK_PLACE', input: 'text', placeholder: '请输入检修地点' },
    { label: '检修人：', show: ({ OVERHAUL_USER_NAME = '' }) => OVERHAUL_USER_NAME },
    { label: '参与检修人：', field: 'OTHER_USERS', input: 'text', placeholder: '请输入参与检修人' },
    { label: '申请人：', field: 'APPLY_USER_NAME', input: 'show' },
    { label: '监护人：', field: 'CUSTODIAN_USER', input: 'text', placeholder: '请输入监护人' },
    { label: '作业开始时间：', field: 'WORK_START_DATE', input: 'minute' },
    { label: '作业结束时间：', field: 'WORK_END_DATE', input: 'minute' },
    { label: '作业内容：', field: 'WORK_CONTENT', input: 'text', placeholder: '请输入作业内容' },
    // There is no flow to look at: the permit itself says who is to sign.
    { label: '安全措施确认人：', show: ({ CONFIRM_USER_NAME = '' }) => CONFIRM_USER_NAME },
    { label: '动力部门审核部门：', show: ({ AUDIT_USER_NAME = '' }) => AUDIT_USER_NAME },
    { label: '生产部门审批人：', show: ({ APPROVE_USER_NAME = '' }) => APPROVE_USER_NAME },
  ],

  roles: {
    OVERHAUL: { unit: '检修单位：', person: '检修人：', first: '检修单位' },
    CONFIRM: { unit: '安全措施确认单位：', person: '安全措施确认人：', signer: '安全措施确认人', first: '安全措施确认单位' },
    AUDIT: { unit: '动力部门审批单位：', person: '动力部门审核部门：', signer: '动力部门审核部门', first: '动力部门审批单位' },
    APPROVE: { unit: '生产部门审批单位：', person: '生产部门审批人：', signer: '生产部门审批人', first: '生产部门审批单位' },
  },

  checks: [
    ['NAME', '请输入设备名称'],
    ['EQUIPMENT_CORP', '请输入所属单位'],
    ['WORK_PLACE', '请输入检修地点'],
    ['OVERHAUL_DEPARTMENT_ID', '请选择检修单位'],
    ['OVERHAUL_USER_ID', '请选择检修人'],
    ['OTHER_USERS', '请输入参与检修人'],
    ['APPLY_DEPARTMENT_ID', '请选择申请单位'],
    ['APPLY_USER_ID', '请选择申请人'],
    ['CUSTODIAN_USER', '请输入监护人'],
    ['WORK_START_DATE', '请选择作业开始时间'],
    ['WORK_END_DATE', '请选择作业结束时间'],
    ['WORK_CONTENT', '请选择作业内容'],
    ['CONFIRM_DEPARTMENT_ID', '请选择安全措施确认单位'],
    ['CONFIRM_USER_ID', '请选择安全措施确认人'],
    ['AUDIT_DEPARTMENT_ID', '请选择动力部门审批单位'],
    ['AUDIT_USER_ID', '请选择动力部门审批人'],
    ['APPROVE_DEPARTMENT_ID', '请选择生产部门审批单位'],
    ['APPROVE_USER_ID', '请选择生产部门审批人'],
  ],

  statuses: [
    [0, '待提交'],
    [1, '待确认'],
    [2, '待审核'],
    [3, '待审批'],
    [4, '验收归档'],
    [-2, '确认打回'],
    [-3, '审核打回'],
    [-4, '审批打回'],
  ],
  archived: 4,

  steps: [
    {
      queue: 1, word: 'confirm', role: 'CONFIRM', pass: 2, title: '监护人确定', tile: '监护人\n确定', pageTitle: '监护人确定详情', opinion: false,
      signs: '安全措施确认人签字', slot: 0, hint: '请输入其他防护措施', marksChecklist: true, gates: [signature, checklistDone],
    },
    {
      queue: 2, word: 'audit', role: 'AUDIT', pass: 3, title: '动力部门审核', tile: '动力部门\n审核', pageTitle: '动力部门审核详情', opinion: false,
      signs: '动力部门审核部门签字', slot: 1, gates: [signature],
    },
    {
      queue: 3, word: 'approve', role: 'APPROVE', pass: 4, title: '生产部门审核', tile: '生产部门\n审批', pageTitle: '生产部门审核详情', opinion: false,
      signs: '生产部门审批人签字', slot: 2, gates: [signature],
    },
  ],
  slots: [
    ['监护人：', 'CONFIRM_USER_MEASURES'],
    ['动力部门：', 'AUDIT_USER_MEASURES'],
    ['生产部门：', 'APPROVE_USER_MEASURES'],
  ],
  slotsLabel: '其他防护措施：',
  checklist: { heading: '防护措施', atOnce: true, onReturn: true },

  card: [
    ['设备名称:', 'NAME'],
    ['申请人：', 'APPLY_USER_NAME'], ['检修地点：', 'WORK_PLACE'],
    ['安全措施确认人：', 'CONFIRM_USER_NAME'], ['动力部门审批人：', 'AUDIT_USER_NAME'],
    ['生产部门审批人：', 'APPROVE_USER_NAME'],
    ['检修时间：', ({ WORK_START_DATE = '', WORK_END_DATE = '' }) => `${WORK_START_DATE}-${WORK_END_DATE}`],
  ],
})
