/*
 * Fills the sample hoisting permits, numbered from DZ, by alternating two works. Both weights,
 * 126.5 and 104, lie above the 40t at which the second measure wants a lifting plan. The third and
 * fifth measures each ask one question, stored as `QUESTION1`.
 */
import type { Sample } from '../sampling'

export default {
  number: 'DZ',
  works: [
    { WORK_CONTENT: '加氢反应器 R-301 整体更换', WORK_PLACE: '加氢装置区 R-301', TOOL_NAME: '400t 履带吊、平衡梁', WORK_USER: '高磊', SISUO_USER: '丁伟', PROJECT_MANAGER: '李国强', PART_WEIGHT: '126.5' },
    { WORK_CONTENT: '精馏塔 T-402 上段拆除', WORK_PLACE: '精馏装置区 T-402', TOOL_NAME: '300t 汽车吊、吊装带', WORK_USER: '高磊', SISUO_USER: '陈大勇', PROJECT_MANAGER: '王建平', PART_WEIGHT: '104' },
  ],
  always: { HAZARD_IDENTIFICATION: '起重伤害,物体打击', SPECIAL_WORK: '' },
  measures: [
    ['作业前对作业人员进行安全教育'],
    ['吊装质量大于等于 40t 的重物和土建工程主体结构，编制吊装作业方案'],
    ['指派专人监护，并坚守岗位，非作业人员禁止入内', '监护人员（名）'],
    ['起吊物的质量经确认，在吊装机械的承重范围内'],
    ['作业现场围栏、警戒线、警告牌、夜间警示灯已按要求设置', '夜间警示灯（盏）'],
    ['爆炸危险场所内使用的机动车排气管已装阻火器'],
  ],
} satisfies Sample
