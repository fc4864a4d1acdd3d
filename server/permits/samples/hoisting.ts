import type { Sample } from '../sampling'

export default {
  number: 'DZ',
  works: [
    { WORK_CONTENT: '换热器 E-205 管束抽出', WORK_PLACE: '精馏装置区 E-205', TOOL_NAME: '25t 汽车吊、尼龙吊带', WORK_USER: '高磊', SISUO_USER: '丁伟', PROJECT_MANAGER: '李国强', PART_WEIGHT: '3.2' },
    { WORK_CONTENT: '循环水泵 P-101B 电机更换', WORK_PLACE: '循环水泵房', TOOL_NAME: '5t 手拉葫芦', WORK_USER: '高磊', SISUO_USER: '陈大勇', PROJECT_MANAGER: '王建平', PART_WEIGHT: '1.1' },
  ],
  always: { HAZARD_IDENTIFICATION: '起重伤害,物体打击', SPECIAL_WORK: '' },
  measures: [
    ['作业前对作业人员进行安全教育'],
    ['吊装质量大于等于 40t 的重物和土建工程主体结构，编制吊装作业方案', '吊装物数量（件）'],
    ['指派专人监护，并坚守岗位，非作业人员禁止入内'],
    ['起吊物的质量（t）经确认，在吊装机械的承重范围内'],
    ['作业现场围栏、警戒线、警告牌、夜间警示灯已按要求设置', '警戒线（米）'],
    ['爆炸危险场所内使用的机动车排气管已装阻火器'],
  ],
} satisfies Sample
