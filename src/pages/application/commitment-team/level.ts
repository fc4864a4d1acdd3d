// A team's judgement of its risks, and its safety commitment.
import { activities, hazardSources, highRisk, measures, promise, units, warehouse } from '@/components/commitments/judgement'
import type { Level } from '@/components/commitments/level'

export const team: Level = {
  server: 'commitment/team',
  folder: 'commitment-team',
  id: 'COMMITMENTTEAM_ID',
  title: '班组风险研判及安全承诺',
  searchHint: '请输入承诺人姓名',
  row: ['风险研判报告及安全承诺公告-', 'DEPARTMENTNAME'],
  heading: ({ DEPARTMENTNAME = '', POSTNAME = '' }) => `【${DEPARTMENTNAME}】车间 【${POSTNAME}】岗位`,
  halves: ['班组状态', '班组承诺'],
  groups: [
    {
      title: highRisk,
      questions: [
        ['INPUT1', '检维修作业：', { reads: '检修作业' }],
        ['INPUT2', '特殊作业：'],
        ['INPUT3', '动火作业：'],
        ['INPUT4', '其中特级：', { missing: '请输入特级动火作业数' }],
        ['INPUT5', '一级：', { missing: '请输入一级动火作业数' }],
        ['INPUT6', '二级：', { missing: '请输入二级动火作业数' }],
        ['INPUT7', '高处作业：'],
        ['INPUT8', '受限空间作业：'],
        ['INPUT9', '吊装作业：'],
        ['INPUT10', '临时用电作业：'],
        ['INPUT11', '盲板抽堵作业：', { placeholder: '请输入' }],
        ['INPUT12', '动土作业：'],
        ['INPUT13', '断路作业：'],
        measures,
        ...activities,
      ],
    },
    {
      title: '班组安全状态',
      questions: [
        ['INPUT15', '岗位主要设备（装置）名称、数量', { text: true, placeholder: '', missing: '岗位主要设备（装置）名称、数量' }],
        ['INPUT16', '其中运行：', { missing: '请输入班组安全状态运行数' }],
        ['INPUT17', '停产：', { missing: '请输入班组安全状态停产数' }],
        ['INPUT18', '检修：', { missing: '请输入班组安全状态检修数' }],
      ],
    },
    units,
    {
      ...hazardSources,
      colon: ':',
      questions: [
        ['RADIO12', '储罐、管道、机泵、阀门及仪表系统完好无泄漏'],
        ['RADIO13', '储罐的液位、温度、压力无超限运行'],
        ['RADIO14', '气柜钟罩超高、低运行'],
        ['RADIO15', '手动放脱水、装卸车时确保人员在岗'],
        ['RADIO16', '可燃及有毒气体报警和联锁处于可靠运行状态'],
        warehouse,
      ],
    },
  ],
  promise,
}
