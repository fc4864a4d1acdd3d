// A workshop's judgement of its risks, and its safety commitment.
import { activities, hazardSources, highRisk, measures, promise, units, warehouse } from '@/components/commitments/judgement'
import type { Level } from '@/components/commitments/level'

export const workshop: Level = {
  server: 'commitmentworkshop',
  folder: 'commitment-workshop',
  id: 'COMMITMENTWORKSHOP_ID',
  title: '风险研判报告及安全承诺公告',
  row: ['风险研判报告及安全承诺公告-', 'DEPARTMENT_NAME'],
  heading: ({ DEPARTMENT_NAME = '' }) => `【${DEPARTMENT_NAME}】车间`,
  halves: ['企业状态', '企业承诺'],
  groups: [
    {
      title: highRisk,
      questions: [
        ['INPUT1', '特殊作业：'],
        measures,
        ['INPUT2', '动火作业：'],
        ['INPUT3', '其中特级：', { missing: '请输入特级动火作业数' }],
        ['INPUT4', '一级：', { missing: '请输入一级动火作业数' }],
        ['INPUT5', '二级：', { missing: '请输入二级动火作业数' }],
        ['INPUT6', '高处作业：'],
        ['INPUT7', '受限空间作业：'],
        ['INPUT8', '吊装作业：'],
        ['INPUT9', '临时用电作业：'],
        ['INPUT10', '盲板抽堵作业：'],
        ['INPUT11', '动土作业：'],
        ['INPUT12', '断路作业：'],
        ['INPUT13', '检维修作业：', { reads: '检修作业' }],
        ...activities,
      ],
    },
    {
      title: '车间安全状态',
      reads: '车间安全状态：',
      questions: [
        ['INPUT15', '车间岗位：'],
        ['INPUT16', '其中运行：', { missing: '请输入车间岗位运行数' }],
        ['INPUT17', '停产：', { missing: '请输入车间岗位停产数' }],
        ['INPUT18', '检修：', { missing: '请输入车间岗位检修数' }],
      ],
    },
    units,
    {
      ...hazardSources,
      questions: [
        ['RADIO12', '储罐、管道、机泵、阀门及仪表系统完好无泄漏'],
        ['RADIO13', '储罐的液位、温度、压力、气柜钟罩无超限运行'],
        ['RADIO14', '手动放脱水、装卸车时确保人员在岗'],
        ['RADIO15', '可燃及有毒气体报警和联锁处于可靠运行状态'],
        warehouse,
      ],
    },
  ],
  promise,
}
