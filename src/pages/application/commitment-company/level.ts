// The company's safety commitment.
import type { Level } from '@/components/commitments/level'

export const company: Level = {
  server: 'commitmentcompany',
  folder: 'commitment-company',
  id: 'COMMITMENTCOMPANY_ID',
  title: '公司安全承诺',
  row: ['公开安全承诺报告-', 'CORP_NAME'],
  heading: ({ CORP_NAME = '' }) => `${CORP_NAME}`,
  halves: ['企业状态', '企业承诺'],
  groups: [
    {
      unit: '套',
      questions: [
        ['INPUT1', '生产装置：'],
        ['INPUT2', '运行：', { missing: '请输入生产装置运行数', reads: '其中运行' }],
        ['INPUT3', '停产：', { missing: '请输入生产装置停产数' }],
        ['INPUT4', '检修：', { missing: '请输入生产装置检修数' }],
      ],
    },
    {
      reads: '特殊作业：',
      questions: [
        ['INPUT5', '特级动火作业：'],
        ['INPUT6', '一级动火作业：'],
        ['INPUT7', '二级动火作业：'],
        ['INPUT8', '受限空间作业：'],
        ['INPUT9', '登高作业：'],
        ['INPUT10', '其他特殊作业：'],
      ],
    },
    {
      questions: [
        ['RADIO1', '是否处于生产'],
        ['RADIO2', '是否处于开停车状态'],
        ['RADIO3', '罐区、库房等危险源是否处于安全状态'],
      ],
    },
  ],
  promise: '本公司已完成安全风险研判，各项风险管控措施均已落实，并承诺所有生产装置安全运行，罐区、库房等危险源的风险得到有效控制。',
}
