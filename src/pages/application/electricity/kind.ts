// 临时用电作业: temporary electricity. The applicant says whether gas has to be analysed, and names only the work leader for
// certain; the work leader sees to it that nobody else is missing.
import type { TextFields } from '@/permits/record'
import { checklistDone, everyoneSigned, filled, gasAnalysed, signature, started, where } from '@/permits/gates'
import { acceptance, defineKind, fieldPeople, identification, relatedPermits } from '@/permits/kind'

const analysis = [
  { id: '1', name: '是', without: [] },
  { id: '0', name: '否', without: ['ANALYZE'] },
] as const
const isAnalysed = ({ ISANALYZE }: TextFields) => ISANALYZE === '1'

/** What the applicant may leave out, and only he can add: without it the work leader sends the permit back. */
const complete = filled([
  ['WORK_USER', '请输入作业人'],
  ['CARD_NO', '请输入电工证号'],
  ['RISK_IDENTIFICATION', '请输入风险辨识结果'],
  ['AUDIT_USER_ID', '请选择用电单位负责人'],
  ['APPROVE_USER_ID', '请选择配送电单位负责人'],
  ['ACCEPT_USER_ID', '请选择验收单位负责人'],
  ['GUARDIAN_USER_ID', '请选择监护人'],
  ['CONFESS_USER_ID', '请选择安全交底人'],
  ['ACCEPT_CONFESS_USER_ID', '请选择接受交底人'],
])

export default defineKind({
  name: '临时用电作业',
  permit: '临时用电作业',
  server: 'electricity',
  applicant: { tile: '临时用电\n作业申请' },

  rows: [
    { label: '申请单位：', field: 'APPLY_DEPARTMENT_NAME', input: 'show' },
    { label: '申请人：', field: 'APPLY_USER_NAME', input: 'show' },
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    { label: '作业实施开始时间', field: 'WORK_START_DATE', input: 'minute' },
    { label: '作业实施结束时间', field: 'WORK_END_DATE', input: 'minute' },
    { label: '作业地点：', field: 'WORK_PLACE', input: 'text', placeholder: '请输入作业地点' },
    { label: '作业内容：', field: 'WORK_CONTENT', input: 'area', max: 255, placeholder: '请输入作业内容' },
    relatedPermits,
    { label: '作业人：', field: 'WORK_USER', input: 'text', placeholder: '请输入作业人' },
    { label: '电工证号：', field: 'CARD_NO', input: 'text', placeholder: '请输入电工证号' },
    identification('RISK_IDENTIFICATION'),
    { label: '电源接入点及许可用电功率：', field: 'ALLOW_POWER', input: 'text', placeholder: '请输入电源接入点及许可用电功率' },
    { label: '用电设备名称及额定功率：', field: 'RATED_POWER', input: 'text', placeholder: '请输入用电设备名称及额定功率' },
    { label: '工作电压：', field: 'WORK_VOLTAGE', input: 'text', placeholder: '请输入工作电压' },
    { label: '用电人：', field: 'ELECTRICITY_USER', input: 'text', placeholder: '请输入用电人' },
    { label: '是否进行气体分析', field: 'ISANALYZE', input: 'switch', options: analysis },
    { label: '负责人电工号', field: 'LEADER_CARD_NO', input: 'text', placeholder: '请输入负责人电工号' },
  ],
  start: { ISANALYZE: '0' },

  levels: { field: 'ISANALYZE', list: analysis },
  spans: [
    { hours: 30 * 24, inclusive: false, message: '临时用电作业开始时间与结束时间应不超过30天，请重新选择' },
  ],

  roles: {
    ANALYZE: { unit: '分析单位', person: '分析单位负责人' },
    CONFIRM: { unit: '作业负责人单位', person: '作业负责人' },
    AUDIT: { unit: '用电单位', person: '用电单位负责人' },
    APPROVE: { unit: '配送电单位', person: '配送电单位负责人' },
    ...fieldPeople,
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
  },

  checks: [
    ['ANALYZE_USER_ID', '请选择分析人'],
    ['WORK_PLACE', '请输入作业地点'],
    ['WORK_CONTENT', '请输入作业内容'],
    ['WORK_START_DATE', '请选择工作实施开始时间'],
    ['WORK_END_DATE', '请选择工作实施结束时间'],
    ['ALLOW_POWER', '请输入电源接入点及许可用电功率'],
    ['RATED_POWER', '请输入用电设备名称及额定功率'],
    ['WORK_VOLTAGE', '请输入工作电压'],
    ['CONFIRM_USER_ID', '请选择作业负责人'],
    ['LEADER_CARD_NO', '请输入负责人电工号'],
    ['ELECTRICITY_USER', '请输入用电人'],
  ],

  statuses: [
    [0, '临时用电作业待提交', '待提交'],
    [1, '作业负责人待审核', '待确认'],
    [2, '用电单位待审核', '待审核'],
    [3, '配送电单位待审核', '待审批'],
    [4, '待验收'],
    [5, '验收归档'],
    [-2, '作业负责人审核打回', '确认打回'],
    [-3, '用电单位审核打回', '审核打回'],
    [-4, '配送电单位审核打回', '审批打回'],
    [-5, '验收打回'],
    [-99, '已作废(未进行气体检测分析)'],
  ],
  archived: 5,

  steps: [
    {
      queue: 1, word: 'confirm', role: 'CONFIRM', pass: 2, title: '作业负责人意见', slot: 0, resumes: true, hint: '请输入其他防护措施', marksChecklist: true,
      names: ['AUDIT', 'APPROVE', 'ACCEPT', 'GUARDIAN', 'CONFESS', 'ACCEPT_CONFESS'],
      opens: [where(isAnalysed, gasAnalysed)], gates: [complete, signature, everyoneSigned, checklistDone],
    },
    { queue: 2, word: 'audit', role: 'AUDIT', pass: 3, title: '用电单位意见', slot: 1, gates: [signature] },
    { queue: 3, word: 'approve', role: 'APPROVE', pass: 4, title: '配送电单位意见', slot: 2, gates: [signature] },
    acceptance({ queue: 4, pass: 5, gates: [signature, started] }),
  ],
  slots: [
    ['作业负责人：', 'CONFIRM_USER_MEASURES'],
    ['用电单位：', 'AUDIT_USER_MEASURES'],
    ['配送电单位：', 'APPROVE_USER_MEASURES'],
  ],
  checklist: { onReturn: true },

  fieldSignatures: {
    guardian: { list: '监护人签字确认', title: '监护人签字确认', send: '确 定', gates: [signature] },
    confess: { list: '安全交底人签字确认', title: '安全交底人签字确认', send: '确 定', gates: [signature] },
    acceptconfess: { list: '接受交底人签字确认', title: '接受交底人签字确认', send: '确 定', gates: [signature] },
  },

  gas: {
    tile: '气体检测',
    title: '临时用电作业',
    recordsTitle: '临时用电作业气体检测',
    deletes: '确定要删除这条申请？',
    when: isAnalysed,
    filter: { APPLY_STATUS: '1' },
    analyst: { page: 'gas-list', query: { addFlag: '1' } },
    reader: { page: 'gas-list' },
    mayChange: ({ addFlag }) => Boolean(addFlag),
    rows: () => [
      { label: '分析时间', field: 'ANALYZE_TIME', input: 'minute' },
      { label: '分析点：', field: 'ANALYZE_PLACE', input: 'text', placeholder: '请输入分析点' },
      { label: '可燃气体检测结果：', field: 'ANALYZE_RESULT', input: 'text', placeholder: '请输入可燃气体检测结果' },
    ],
    checks: () => [
      ['ANALYZE_TIME', '请输入分析时间'],
      ['ANALYZE_PLACE', '请输入分析点'],
      ['ANALYZE_RESULT', '请输入分析结果'],
    ],
    lines: () => [
      ['分析时间:', 'ANALYZE_TIME'],
      ['分析地点:', 'ANALYZE_PLACE'],
      ['可燃气体检测结果：', 'ANALYZE_RESULT'],
    ],
  },

  card: [
    ['编号:', 'CHECK_NO'],
    ['申请人:', 'APPLY_USER_NAME'], ['分析人:', 'ANALYZE_USER_NAME'],
    ['作业负责人：', 'CONFIRM_USER_NAME'], ['用电单位负责人：', 'AUDIT_USER_NAME'],
    ['配送电单位负责人：', 'APPROVE_USER_NAME'], ['监护人：', 'GUARDIAN_USER_NAME'],
    ['安全交底人：', 'CONFESS_USER_NAME'], ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'],
    ['验收部门负责人：', 'ACCEPT_USER_NAME'],
  ],
})
