// What workshops and teams are both asked when they judge their risks.
import type { Group, Question } from './level'

export const highRisk = '高危生产活动及作业的安全风险可控状态'

export const measures: Question = ['RADIO1', '风险辨识、作业许可及管控措施的落实情况', { reads: '风险辨识、作业许可及管控措施的落实情况:' }]

/**
 * RADIO4 has to stay behind another question: joins makes linesOf add it to the line before, here
 * that of INPUT14. For RADIO5 a 1 shows as 有 in the form but as 是 in the announcement.
 */
export const activities: readonly Question[] = [
  ['RADIO2', '处于试生产情况'],
  ['RADIO3', '处于开停车情况', { answers: ['停', '开'] }],
  ['INPUT14', '承包商作业：'],
  ['RADIO4', '管控情况', { answers: ['非受控', '受控'], joins: true }],
  ['RADIO5', '变更情况', { answers: ['没有', '有'], readAnswers: ['否', '是'] }],
  ['RADIO6', '落实审批程序情况'],
  ['RADIO7', '罐区、仓库等危险源是否处于安全状态'],
]

export const units: Group = {
  title: '生产装置的安全运行状态',
  questions: [
    ['RADIO8', '生产装置的温度、压力、组分液位、流量等主要工艺参数是否处于指标范围'],
    ['RADIO9', '压力容器、压力管道等特种设备处于安全运行状态'],
    ['RADIO10', '设备设施的静动密封完好无泄漏'],
    ['RADIO11', '超限报警、紧急切断、联锁等各类安全设施配备完好投用，并可靠运行'],
  ],
}

export const hazardSources = {
  title: '危险化学品罐区、仓库等重大危险源安全运行状态',
  reads: '危险化学品罐区、仓库等重大危险源的安全运行状态',
}

const storage = '仓库是否按照国家标准分区分类储存危险化学品，是否超量、超品种储存，相互禁配物质是否混放混存'
/**
 * Brings its own message because checkOf would otherwise put 数 behind the label, as if a number
 * were asked for.
 */
export const warehouse: Question = ['INPUT19', `${storage}。`, { text: true, missing: `请输入${storage}` }]

export const promise = '已完成安全风险研判，各项风险管控措施均已落实，并承诺生产装置和各项经营活动处于安全状态，罐区、仓库等危险源的风险得到有效控制。'
