// 动火作业: hot work. Its level decides who must approve and how long the work may last; the shift leader checks the
// permit on the spot, right after a fresh gas analysis.
import { acceptance, defineKind, fieldPeople, identification, relatedPermits } from '@/permits/kind'
import { spanText } from '@/common/times'
import { checklistDone, everyoneSigned, gasAnalysed, gasFresh, signature, started } from '@/permits/gates'

const levels = [
  { id: '特级', name: '特级', without: [] },
  { id: '一级', name: '一级', without: ['APPROVE'] },
  { id: '二级', name: '二级', without: ['AUDIT', 'APPROVE'] },
] as const

export default defineKind({
  name: '动火作业',
  permit: '动火安全作业',
  server: 'hotwork',

  rows: [
    { label: '申请单位：', field: 'APPLY_DEPARTMENT_NAME', input: 'show' },
    { label: '申请人：', field: 'APPLY_USER_NAME', input: 'show' },
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    { label: '作业内容：', field: 'WORK_CONTENT', input: 'area', max: 255, placeholder: '请输入作业内容' },
    { label: '动火地点及动火部位：', field: 'WORK_PLACE', input: 'text' },
    { label: '动火作业级别：', field: 'WORK_LEVEL', input: 'choice', options: levels },
    { label: '动火方式：', field: 'WORK_FUNCTION', input: 'text' },
    { label: '作业开始时间', field: 'WORK_START_DATE', input: 'minute', formOnly: true },
    { label: '作业结束时间', field: 'WORK_END_DATE', input: 'minute', formOnly: true },
    { label: '动火作业实施时间：', show: pd => spanText(pd.WORK_START_DATE, pd.WORK_END_DATE) },
    {
      label: '动火人及证书编号：', field: 'WORK_USER', input: 'area', max: 255, placeholder: '请输入动火人及证书编号',
      picker: { load: () => import('./pieces/WorkerPicker.vue'), writes: 'WORK_USER_ID' },
    },
    relatedPermits,
    identification('RISK_IDENTIFICATION'),
  ],

  levels: { field: 'WORK_LEVEL', list: levels },
  spans: [
    { levels: ['特级', '一级'], hours: 8, inclusive: true, message: '动火级别为特级或一级时，动火作业开始时间与结束时间应不超过8小时，请重新选择' },
    { levels: ['二级'], hours: 72, inclusive: true, message: '动火级别为二级时，动火作业开始时间与结束时间应不超过72小时，请重新选择' },
  ],

  roles: {
    ANALYZE: { unit: '分析单位', person: '分析单位负责人' },
    CONFIRM: { unit: '作业负责人单位', person: '作业负责人' },
    LEADER: { unit: '所在单位', person: '所在单位负责人' },
    AUDIT: { unit: '安全管理部门', person: '安全管理部门负责人' },
    APPROVE: { unit: '动火审批单位', person: '动火审批负责人', signer: '动火审批人', first: '审批单位' },
    MONITOR: { unit: '动火前在岗部门', person: '动火前在岗班长' },
    ...fieldPeople,
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
  },

  checks: [
    ['WORK_CONTENT', '请输入作业内容'],
    ['WORK_PLACE', '请输入动火地点及动火部位'],
    ['WORK_LEVEL', '请选择动火级别'],
    ['WORK_FUNCTION', '请输入动火方式'],
    ['WORK_START_DATE', '请选择工作开始时间'],
    ['WORK_END_DATE', '请选择工作结束时间'],
    ['WORK_USER', '请输入动火人及证书编号'],
    ['RISK_IDENTIFICATION', '请输入风险辨识结果'],
    ['ANALYZE_USER_ID', '请选择分析人'],
    ['CONFIRM_USER_ID', '请选择作业负责人'],
    ['LEADER_USER_ID', '请选择动火点车间负责人'],
    ['MONITOR_USER_ID', '请选择验票班长'],
    ['ACCEPT_USER_ID', '请选择验收部门负责人'],
    ['GUARDIAN_USER_ID', '请选择监护人'],
    ['CONFESS_USER_ID', '请选择安全交底人'],
    ['ACCEPT_CONFESS_USER_ID', '请选择接受交底人'],
    ['AUDIT_USER_ID', '请选择安全管理部门负责人'],
    ['APPROVE_USER_ID', '请选择动火审批人'],
  ],

  statuses: [
    [0, '动火作业待提交', '待提交'],
    [1, '作业负责人待审核'],
    [2, '所在单位待审核', '所在单位待确认'],
    [4, '安全管理部门待审核'],
    [5, '动火审批人待审核', '待审批'],
    [6, '班长待验票'],
    [7, '待验收'],
    [8, '验收归档'],
    [-2, '作业负责人审核打回', '作业负责人确认打回'],
    [-4, '所在单位审核打回', '所在单位确认打回'],
    [-5, '安全管理部门审核打回', '安全管理部门打回'],
    [-6, '动火审批人审核打回', '审批打回'],
    [-7, '班长验票打回'],
    [-8, '验收打回'],
    [-98, '已作废(未进行气体检测)'],
    [-99, '已作废（班长未验票）', '已作废(班长未验票)'],
  ],
  flowTexts: { [-98]: '已作废（未进行气体检测）' },
  archived: 8,

  steps: [
    {
      queue: 1, word: 'confirm', role: 'CONFIRM', pass: 2, title: '作业负责人意见', slot: 0, resumes: true, hint: '请输入', marksChecklist: true,
      opens: [gasAnalysed], gates: [signature, everyoneSigned, checklistDone],
    },
    { queue: 2, word: 'leader', role: 'LEADER', pass: 4, title: '所在单位意见', slot: 2, gates: [signature] },
    { queue: 4, word: 'audit', role: 'AUDIT', pass: 5, optional: true, title: '安全管理部门意见', slot: 3, gates: [signature] },
    { queue: 5, word: 'approve', role: 'APPROVE', pass: 6, optional: true, title: '动火审批人意见', pageTitle: '审批部门意见', slot: 4, gates: [signature] },
    {
      queue: 6, word: 'monitor', role: 'MONITOR', pass: 7, title: '班长验票', opinion: '动火前在岗班长意见', states: ['待验票', '已验票'], slot: 5,
      opens: [gasFresh], gates: [signature, gasFresh],
    },
    acceptance({ queue: 7, pass: 8, gates: [signature, everyoneSigned, started] }),
  ],
  slots: [
    ['作业单位：', 'CONFIRM_USER_MEASURES'],
    ['动火点所在单位负责人：', 'GUARDIAN_USER_MEASURES'],
    ['车间：', 'LEADER_USER_MEASURES'],
    ['安全管理部门：', 'AUDIT_USER_MEASURES'],
    ['审批人：', 'APPROVE_USER_MEASURES'],
    ['班长：', 'MONITOR_USER_MEASURES'],
  ],
  checklist: { quantities: true },

  fieldSignatures: {
    guardian: { title: '监护人签字确认', send: '确 定', status: 'chosen', gates: [signature] },
    confess: { title: '安全交底人签字确认', send: '确 定', status: 'chosen', gates: [signature] },
    acceptconfess: { title: '接受交底人签字确认', send: '确 定', status: 'chosen', gates: [signature] },
  },

  gas: {
    tile: '气体分析',
    title: '气体分析',
    recordsTitle: '气体分析详情',
    texts: { 0: '待提交', [-2]: '作业负责人确认打回', [-4]: '车间负责人打回', [-5]: '安全管理部门打回', [-6]: '审批打回' },
    filter: { IS_GAS: '1' },
    analyst: { page: 'gas-list', query: { addFlag: '1' } },
    reader: { page: 'gas-list' },
    mayChange: ({ addFlag }) => Boolean(addFlag),
    rows: () => [
      { label: '分析时间', field: 'ANALYZE_TIME', input: 'minute' },
      { label: '代表性气体：', field: 'ANALYZE_PLACE', input: 'text', placeholder: '请输入代表性气体' },
      { label: '分析结果：', field: 'ANALYZE_RESULT', input: 'text' },
    ],
    checks: () => [
      ['ANALYZE_TIME', '请输入分析时间'],
      ['ANALYZE_PLACE', '请输入分析点'],
      ['ANALYZE_RESULT', '请输入分析结果'],
    ],
    lines: () => [
      ['分析时间:', 'ANALYZE_TIME'],
      ['代表性气体:', 'ANALYZE_PLACE'],
      ['分析数据：', 'ANALYZE_RESULT'],
    ],
  },

  card: [
    ['编号:', 'CHECK_NO'], ['作业级别:', 'WORK_LEVEL'],
    ['申请人:', 'APPLY_USER_NAME'], ['分析人:', 'ANALYZE_USER_NAME'],
    ['作业负责人：', 'CONFIRM_USER_NAME'], ['动火点所在单位负责人：', 'LEADER_USER_NAME'],
    ['安全管理部门负责人：', 'AUDIT_USER_NAME'], ['审批部门负责人：', 'APPROVE_USER_NAME'],
    ['监护人：', 'GUARDIAN_USER_NAME'], ['安全交底人：', 'CONFESS_USER_NAME'],
    ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'],
    ['动火前在岗班长：', 'MONITOR_USER_NAME'], ['验收部门负责人：', 'ACCEPT_USER_NAME'],
  ],
})
