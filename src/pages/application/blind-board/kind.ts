// 盲板抽堵作业: blind plates are put into a pipe or taken out. The permit lists every plate and shows where it sits.
import type { Check } from '@/components/forms/form'
import { checklistDone, everyoneSigned, filled, partsComplete, signature, startedAt } from '@/permits/gates'
import { acceptance, defineKind, fieldPeople, identification, type Parts, relatedPermits } from '@/permits/kind'

const plates: Parts = {
  list: 'boardList',
  columns: [['材质：', 'BOARD_MATERIAL'], ['规格：', 'BOARD_SPECIFICATION'], ['编号：', 'BOARD_NO']],
  message: '盲板抽堵信息未填写完全',
}

const checks = [
  ['NAME', '请输入设备管线名'],
  ['WORK_TYPE', '请选择作业类别'],
  ['WORK_USER', '请输入作业人'],
  ['MEDIUM', '请输入介质'],
  ['TEMPERATURE', '请输入温度'],
  ['PRESSURE', '请输入压力'],
  ['CONSTRUCTION_USER_ID', '请选择作业负责人'],
  ['LEADER_USER_ID', '请选择单位领导'],
  ['ACCEPT_USER_ID', '请选择验收部门负责人'],
  ['BOARD_INSTALL_TIME', '请选择实际作业开始时间'],
  ['BOARD_PATH', '请上传位置图'],
  ['BOARD_HARM', '请输入风险辨识结果'],
  ['GUARDIAN_USER_ID', '请选择监护人'],
  ['CONFESS_USER_ID', '请输入安全交底人'],
  ['ACCEPT_CONFESS_USER_ID', '请输入接受交底人'],
] as const satisfies readonly Check[]

const [first, ...others] = checks
/** Before anybody signs in the field, the whole form is tested once more. */
const complete = filled([first, ['CHECK_NO', '请输入编号'], ...others])

/** Left from a longer chain; only the server can still send a permit to these two. */
const older = {
  apart: 'skipping', measures: false, gates: [signature],
  texts: {
    1: '施工单位待审核', 2: '生产部门待审核', 3: '安全部门待审核', 4: '单位领导待审核',
    [-2]: '施工单位审核打回', [-3]: '生产部门审核打回', [-4]: '安全部门审核打回', [-5]: '单位领导审核打回',
  },
} as const
const olderCard = (production: string) => [
  ['设备管线名称:', 'NAME'], ['编号:', 'CHECK_NO'],
  ['申请人：', 'APPLY_USER_NAME'], ['申请部门：', 'APPLY_DEPARTMENT_NAME'],
  ['施工单位负责人：', 'CONSTRUCTION_USER_NAME'], [production, 'PRODUCTION_USER_NAME'],
  ['安全部门负责人：', 'SAFETY_USER_NAME'], ['单位领导：', 'LEADER_USER_NAME'],
  ['验收部门负责人：', 'ACCEPT_USER_NAME'],
] as const

export default defineKind({
  name: '盲板抽堵作业',
  permit: '盲板抽堵作业',
  server: 'blindboard',
  applicant: { signs: { label: '申请单位负责人签字', message: '请签字' } },

  rows: [
    { label: '编号：', field: 'CHECK_NO', input: 'show', when: ({ CHECK_NO }) => Boolean(CHECK_NO) },
    { label: '申请单位：', field: 'APPLY_DEPARTMENT_NAME', input: 'show' },
    { label: '申请人：', field: 'APPLY_USER_NAME', input: 'show' },
    {
      label: '作业类别：', field: 'WORK_TYPE', nameField: 'WORK_TYPE_NAME', input: 'choice',
      options: [{ id: '1', name: '堵盲板' }, { id: '2', name: '抽盲板' }],
    },
    { label: '设备管道名称：', field: 'NAME', input: 'text', placeholder: '请输入设备管道名称' },
    { label: '实际作业开始时间', field: 'BOARD_INSTALL_TIME', input: 'minute' },
    { label: '作业人：', field: 'WORK_USER', input: 'text', placeholder: '请输入作业人' },
    { section: '管道参数' },
    { label: '介质：', field: 'MEDIUM', input: 'text', placeholder: '请输入介质' },
    { label: '温度：', field: 'TEMPERATURE', input: 'text', placeholder: '请输入温度' },
    { label: '压力：', field: 'PRESSURE', input: 'text', placeholder: '请输入压力' },
    { section: '盲板抽堵参数', parts: true },
    { section: '盲板抽堵位置及安全措施' },
    { label: '盲板抽堵位置图', field: 'BOARD_PATH', input: 'picture', late: true },
    relatedPermits,
    identification('BOARD_HARM'),
    // The single plate of older permits.
    ...([
      ['材质：', 'BOARD_MATERIAL'], ['规格：', 'BOARD_SPECIFICATION'], ['盲板编号：', 'BOARD_NO'], ['拆除时间：', 'BOARD_DISASSEMBLE_TIME'],
      ['安装负责人：', 'BOARD_INSTALL_USER'], ['拆除负责人：', 'BOARD_DISASSEMBLE_USER'], ['安全措施：', 'BOARD_MEASURES'],
    ] as const).map(([label, field]) => ({ label, field, input: 'show', when: (pd: Record<string, unknown>) => Boolean(pd[field]) } as const)),
  ],
  parts: plates,
  start: { HAZARD_IDENTIFICATION: '' },
  keepsMeasures: true,

  roles: {
    CONSTRUCTION: { unit: '作业负责人单位', person: '作业负责人' },
    ...fieldPeople,
    LEADER: { unit: '所在单位', person: '所在单位负责人' },
    ACCEPT: { unit: '验收部门', person: '验收部门负责人' },
    PRODUCTION: { unit: '生产部门', person: '生产单位负责人', apart: true },
    SAFETY: { unit: '安全部门', person: '安全部门负责人', apart: true },
  },

  checks,

  statuses: [
    [0, '盲板抽堵作业待提交', '待提交'],
    [1, '作业负责人待审核'],
    [4, '所在单位待审核', '所在单位负责人待审核'],
    [5, '待验收'],
    [6, '验收归档'],
    [-2, '作业负责人审核打回'],
    [-5, '所在单位审核打回'],
    [-6, '验收打回'],
  ],
  archived: 6,

  steps: [
    {
      queue: 1, word: 'construction', role: 'CONSTRUCTION', pass: 4, reject: -2, title: '作业负责人意见', signs: '作业负责人签字',
      slot: 1, hint: '请输入其他安全措施', marksChecklist: true,
      gates: [signature, partsComplete(plates), checklistDone, everyoneSigned],
    },
    {
      queue: 2, word: 'production', role: 'PRODUCTION', pass: 3, title: '生产部门意见', opinion: '生产单位负责人意见', signs: '生产单位负责人签字',
      card: olderCard('生产部门审批人：'), ...older,
    },
    {
      queue: 3, word: 'safety', role: 'SAFETY', pass: 4, title: '安全部门意见', opinion: '安全部门负责人意见', signs: '安全部门负责人签字',
      card: olderCard('生产部门审批部门：'), ...older,
    },
    {
      queue: 4, word: 'leader', role: 'LEADER', pass: 5, title: '所在单位意见', signs: '所在单位负责人签字', slot: 2, hint: '请输入其他安全措施',
      gates: [signature],
    },
    acceptance({ queue: 5, pass: 6, gates: [signature, startedAt('BOARD_INSTALL_TIME')] }),
  ],
  slots: [
    ['申请人：', 'APPLY_USER_MEASURES'],
    ['作业负责人：', 'CONSTRUCTION_USER_MEASURES'],
    ['所在单位负责人：', 'LEADER_USER_MEASURES'],
  ],
  checklist: { template: 'anonymous' },

  fieldSignatures: {
    onceSubmitted: true,
    guardian: { title: '监护人签字确认', send: '确 定', gates: [complete, signature, partsComplete(plates)] },
    confess: { title: '安全交底人签字确认', send: '通 过', gates: [complete, signature] },
    acceptconfess: { title: '盲板抽堵作业接受交底人确认', send: '通 过', gates: [complete, signature] },
  },

  card: [
    ['设备管线名称:', 'NAME'], ['编号:', 'CHECK_NO'],
    ['申请人：', 'APPLY_USER_NAME'], ['申请部门：', 'APPLY_DEPARTMENT_NAME'],
    ['作业负责人：', 'CONSTRUCTION_USER_NAME'], ['所在单位负责人：', 'LEADER_USER_NAME'],
    ['监护人：', 'GUARDIAN_USER_NAME'], ['安全交底人：', 'CONFESS_USER_NAME'],
    ['接受交底人：', 'ACCEPT_CONFESS_USER_NAME'], ['验收部门负责人：', 'ACCEPT_USER_NAME'],
  ],
})
