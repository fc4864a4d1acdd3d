// 断路作业: a road of the plant is closed or broken up. A sketch shows where, and the applicant signs what he submits.
import { checklistDone, everyoneSigned, signature, started } from '@/permits/gates'
import { acceptance, defineKind, fieldPeople, identification, relatedPermits } from '@/permits/kind'

export default defineKind({
  name: '断路安全作业',
  permit: '断路安全作业',
  server: 'cutroad',
  applicant: {
    tile: '断路安全\n作业申请',
    signs: { label: '申请人签字：', message: '请申请人签字', after: [['CONTENT_IMG_PATH', '请上传断路地段示意图']] },
    sendsChecklist: true,
  },

  rows: [
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    { label: '申请部门：', field: 'APPLY_DEPARTMENT_NAME', input: 'show' },
    { label: '作业开始时间', field: 'WORK_START_DATE', input: 'minute' },
    { label: '作业结束时间', field: 'WORK_END_DATE', input: 'minute' },
    { label: '涉及相关单位（部门）：', field: 'OTHER_DEPT', input: 'text', placeholder: '请输入涉及相关单位（部门）' },
    { label: '断路原因：', field: 'WORK_REASON', input: 'area', max: 255, placeholder: '请输入断路原因' },
    { label: '断路地段示意图相关说明：', field: 'WORK_CONTENT', input: 'area', max: 255, placeholder: '请输入断路地段示意图相关说明' },
    { label: '断路地段示意图：', field: 'CONTENT_IMG_PATH', input: 'picture' },
    relatedPermits,
    identification('HAZARD_IDENTIFICATION'),
  ],
  start: { HAZARD_IDENTIFICATION: '' },
  cut: ['HAZARD_IDENTIFICATION'],
  spans: [],

  roles: {
    CONSTRUCTION: { unit: '作业负责人单位', person: '作业负责人' },
    PRODUCTION: { unit: '所在单位', person: '所在单位负责人' },
    SAFETY: { unit: '消防、安全管理部门', person: '消防、安全管理部门负责人' },
    LEADER: { unit: '审批部门', person: '审批部门负责人' },
    ...fieldPeople,
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
  },

  checks: [
    ['WORK_START_DATE', '请输入作业开始时间'],
    ['WORK_END_DATE', '请输入作业结束时间'],
    ['OTHER_DEPT', '请输入涉及相关单位（部门）'],
    ['WORK_CONTENT', '请输入断路地段示意图相关说明'],
    ['WORK_REASON', '请输入断路原因'],
    ['HAZARD_IDENTIFICATION', '请输入风险辨识结果'],
    ['GUARDIAN_USER_ID', '请选择监护人'],
    ['CONFESS_USER_ID', '请选择安全交底人'],
    ['ACCEPT_CONFESS_USER_ID', '请选择接受交底人'],
    ['CONSTRUCTION_USER_ID', '请选择作业负责人'],
    ['ACCEPT_USER_ID', '请选择验收部门负责人'],
  ],

  statuses: [
    [0, '断路安全作业待提交', '待提交'],
    [1, '作业负责人待审核'],
    [2, '所在单位待审核'],
    [3, '消防、安全管理部门待审核', '消防、安全管理待审核'],
    [4, '审批部门待审核'],
    [5, '待验收'],
    [6, '验收归档'],
    [-2, '作业负责人审核打回'],
    [-3, '所在单位审核打回'],
    [-4, '消防、安全管理部门审核打回', '消防、安全管理审核打回'],
    [-5, '审批部门审核打回'],
    [-6, '验收打回'],
  ],
  archived: 6,

  steps: [
    {
      queue: 1, word: 'construction', role: 'CONSTRUCTION', pass: 2, title: '作业负责人意见', signs: '作业负责人签字', slot: 1, hint: '请输入其他防护措施', marksChecklist: true,
      gates: [signature, checklistDone, everyoneSigned],
    },
    { queue: 2, word: 'production', role: 'PRODUCTION', pass: 3, optional: true, title: '所在单位意见', signs: '所在单位负责人签字', slot: 2, gates: [signature] },
    {
      queue: 3, word: 'safety', role: 'SAFETY', pass: 4, optional: true, title: '消防、安全管理部门意见', node: '消防、安全管理意见', tile: '消防、安全\n管理部门意见',
      signs: '消防、安全管理部门负责人签字', slot: 3, gates: [signature],
    },
    { queue: 4, word: 'leader', role: 'LEADER', pass: 5, optional: true, title: '审批部门意见', signs: '审批部门负责人签字', slot: 4, gates: [signature] },
    acceptance({ queue: 5, pass: 6, gates: [signature, started] }),
  ],
  slots: [
    ['申请人：', 'APPLY_USER_MEASURES'],
    ['作业单位：', 'CONSTRUCTION_USER_MEASURES'],
    ['所在单位：', 'PRODUCTION_USER_MEASURES'],
    ['消防、安全管理部门：', 'SAFETY_USER_MEASURES'],
    ['审批部门：', 'LEADER_USER_MEASURES'],
  ],
  slotsLabel: '其他防护措施：',
  checklist: { heading: '主要防护措施', template: true },

  fieldSignatures: {
    guardian: { title: '监护人确认签字', send: '确 定', gates: [signature] },
    confess: { title: '安全交底人确认签字', send: '确 定', gates: [signature] },
    acceptconfess: { title: '接受交底人确认签字', send: '确 定', gates: [signature] },
  },

  card: [
    ['编号:', 'CHECK_NO'],
    ['申请人：', 'APPLY_USER_NAME'], ['申请部门：', 'APPLY_DEPARTMENT_NAME'],
    ['作业负责人：', 'CONSTRUCTION_USER_NAME'], ['所在单位负责人：', 'PRODUCTION_USER_NAME'],
    ['消防、安全管理负责人：', 'SAFETY_USER_NAME'], ['审批部门负责人：', 'LEADER_USER_NAME'],
    ['监护人：', 'GUARDIAN_USER_NAME'], ['安全交底人：', 'CONFESS_USER_NAME'],
    ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'], ['验收部门负责人：', 'ACCEPT_USER_NAME'],
  ],
})
