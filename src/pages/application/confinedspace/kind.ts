// 受限空间作业: work in a confined space. Nobody signs before the gases have been named and measured, and the guardian
// signs last, right after a fresh analysis.
import { acceptance, defineKind, fieldPeople, identification, relatedPermits } from '@/permits/kind'
import { analystNamed, checklistDone, gasAnalysed, gasFresh, gasRecorded, signature, signedInTheField, started } from '@/permits/gates'
import { readingChecks, readingLines, readingRows } from './pieces/gases'

/** The analyst and those who sign in the field read the shorter texts of the status filter. */
const shortTexts = { 0: '待提交', 4: '待审批', [-4]: '审核打回', [-5]: '审批打回' }

export default defineKind({
  name: '受限空间作业',
  permit: '受限空间安全作业',
  server: 'confinedspace',

  rows: [
    { label: '申请单位：', field: 'APPLY_DEPARTMENT_NAME', input: 'show' },
    { label: '申请人：', field: 'APPLY_USER_NAME', input: 'show' },
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    {
      label: '受限空间名称', field: 'LIMITSPACE_ID', nameField: 'LIMITSPACE_NAME', input: 'choice',
      options: () => import('@/components/selectors/enterprise').then(({ spaces }) => spaces()),
    },
    { label: '受限空间内原有介质名称：', field: 'MEDIUM_NAME', input: 'text' },
    { label: '作业内容：', field: 'WORK_CONTENT', input: 'area', max: 255, placeholder: '请输入作业内容' },
    { label: '作业开始时间', field: 'WORK_START_DATE', input: 'minute' },
    { label: '作业结束时间', field: 'WORK_END_DATE', input: 'minute' },
    { label: '作业人：', field: 'WORK_USER', input: 'text', placeholder: '请输入作业人' },
    relatedPermits,
    identification('RISK_IDENTIFICATION'),
  ],

  spans: [
    { hours: 24, inclusive: false, message: '受限作业空间作业开始时间与结束时间应不超过24小时，请重新选择' },
  ],

  roles: {
    ANALYZE: { unit: '分析单位', person: '分析单位负责人' },
    CONFIRM: { unit: '作业负责人单位', person: '作业负责人' },
    ...fieldPeople,
    APPROVE: { unit: '所在单位', person: '所在单位负责人' },
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
    AUDIT: { unit: '审核部门', person: '审核单位负责人', apart: true },
  },

  checks: [
    ['ANALYZE_USER_ID', '请选择分析人'],
    ['LIMITSPACE_ID', '请选择受限空间名称'],
    ['WORK_CONTENT', '请输入作业内容'],
    ['WORK_START_DATE', '请选择工作开始时间'],
    ['WORK_END_DATE', '请选择工作结束时间'],
    ['MEDIUM_NAME', '请输入受限空间内原有介质名称'],
    ['WORK_USER', '请输入作业人'],
    ['CONFESS_USER_ID', '请输入安全交底人'],
    ['ACCEPT_CONFESS_USER_ID', '请输入接受交底人'],
    ['RISK_IDENTIFICATION', '请输入风险辨识结果'],
    ['CONFIRM_USER_ID', '请选择作业负责人'],
    ['GUARDIAN_USER_ID', '请选择监护人'],
    ['APPROVE_USER_ID', '请选择审批人'],
    ['ACCEPT_USER_ID', '请选择验收部门负责人'],
  ],

  statuses: [
    [0, '受限空间作业待提交', '待提交'],
    [1, '作业负责人待审核'],
    [4, '所在单位待审核', '待审批'],
    [5, '待验收'],
    [6, '验收归档'],
    [-4, '作业负责人审核打回', '审核打回'],
    [-5, '所在单位审核打回', '审批打回'],
    [-6, '验收打回'],
    [-98, '已作废(未进行气体检测)', '已作废（未进行气体检测）'],
    [-99, '已作废(监护人未签字)', '已作废（监护人未签字）'],
  ],
  flowTexts: { [-98]: '已作废（未进行气体检测）', [-99]: '已作废（监护人未签字）' },
  archived: 6,

  steps: [
    {
      queue: 1, word: 'confirm', role: 'CONFIRM', pass: 4, title: '作业负责人意见', slot: 0, resumes: true, hint: '请输入', marksChecklist: true,
      opens: [gasAnalysed],
      gates: [
        analystNamed, signature, signedInTheField(['CONFESS', 'ACCEPT_CONFESS'], '没有进行安全交底人或接受交底人签字,不能进行审批!'), checklistDone,
      ],
    },
    {
      // Left from a longer chain; only the server can still send a permit here.
      queue: 3, word: 'audit', role: 'AUDIT', pass: 4, title: '受限空间作业审核', opinion: '审核单位负责人', apart: true, gates: [signature],
      texts: { ...shortTexts, 2: '监护人待确认', 3: '待审核', [-2]: '确认打回', [-3]: '确认打回' },
      card: [
        ['编号:', 'CHECK_NO'],
        ['申请人:', 'APPLY_USER_NAME'], ['分析人:', 'ANALYZE_USER_NAME'],
        ['作业负责人：', 'CONFIRM_USER_NAME'], ['监护人：', 'GUARDIAN_USER_NAME'],
        ['审核部门负责人：', 'AUDIT_USER_NAME'], ['审批部门负责人：', 'APPROVE_USER_NAME'],
      ],
    },
    { queue: 4, word: 'approve', role: 'APPROVE', pass: 5, title: '所在单位意见', slot: 1, opens: [gasAnalysed], gates: [signature] },
    acceptance({
      queue: 5, pass: 6,
      gates: [signature, gasRecorded, signedInTheField(['GUARDIAN'], '没有进行监护人签字,不能进行验收!'), started],
    }),
  ],
  slots: [
    ['作业负责人：', 'CONFIRM_USER_MEASURES'],
    ['所在单位负责人：', 'APPROVE_USER_MEASURES'],
  ],

  fieldSignatures: {
    guardian: {
      title: '受限空间作业监护人确认', send: '确 定', status: 5, texts: shortTexts, opens: [gasAnalysed, gasFresh], gates: [signature, gasFresh],
    },
    confess: { title: '受限空间作业安全交底人确认', send: '通 过', texts: shortTexts, gates: [signature] },
    acceptconfess: { title: '受限空间作业接受交底人确认', send: '通 过', texts: shortTexts, gates: [signature] },
  },

  gas: {
    tile: '气体检测',
    title: '受限空间作业',
    recordsTitle: '受限空间作业气体检测',
    texts: shortTexts,
    filter: { IS_GAS: '1' },
    analyst: { page: 'gas-name' },
    reader: { page: 'gas-name', query: { isShow: 'true' } },
    mayChange: ({ isShow }) => isShow !== 'true',
    rows: query => [
      ...readingRows(query),
      { label: '取样分析时间', field: 'ANALYZE_TIME', input: 'minute' },
      { label: '分析部位：', field: 'ANALYZE_PLACE', input: 'text', placeholder: '请输入分析部位' },
      { label: '氧气含量：', field: 'OXYGEN_CONTENT', input: 'text', placeholder: '请输入氧气含量' },
    ],
    checks: query => [
      ...readingChecks(query),
      ['ANALYZE_TIME', '请输入取样分析时间'],
      ['ANALYZE_PLACE', '请输入分析部位'],
      ['OXYGEN_CONTENT', '请输入氧气含量'],
    ],
    lines: query => [
      ['分析时间:', 'ANALYZE_TIME'],
      ['分析地点:', 'ANALYZE_PLACE'],
      ...readingLines(query),
      ['含氧量：', 'OXYGEN_CONTENT'],
    ],
  },
  pages: { 'confinedspace-gas/gas-name': () => import('./pieces/GasNames.vue') },

  card: [
    ['编号:', 'CHECK_NO'],
    ['申请人:', 'APPLY_USER_NAME'], ['分析人:', 'ANALYZE_USER_NAME'],
    ['作业负责人：', 'CONFIRM_USER_NAME'], ['所在单位负责人：', 'APPROVE_USER_NAME'],
    ['监护人：', 'GUARDIAN_USER_NAME'], ['安全交底人：', 'CONFESS_USER_NAME'],
    ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'], ['验收部门负责人：', 'ACCEPT_USER_NAME'],
  ],
  elsewhere: {
    heading: '受限空间作业台账',
    tiles: [{ text: '受限空间作业台账管理', route: '/pages/application/limit-space/limit-space-list' }],
  },
})
