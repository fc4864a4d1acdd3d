/*
 * Fills the sample hot-work permits from three works, a shared risk list, one gas reading for the
 * analysed ones and the checklist. The last measure asks four questions, which is the limit: marks
 * are kept for `ANSWER1` to `ANSWER4` only, so the answer to a fifth would be lost.
 */
import type { Sample } from '../sampling'

export default {
  number: 'DH',
  works: [
    { WORK_CONTENT: 'R-102 反应釜夹套蒸汽管线更换阀门，法兰焊接', WORK_PLACE: '合成车间二层 R-102 东侧', WORK_FUNCTION: '电焊、角磨机打磨', WORK_USER: '高磊 焊工证 T320481199003' },
    { WORK_CONTENT: '甲醇罐区消防管线支架补焊', WORK_PLACE: '储运车间甲醇罐区防火堤外', WORK_FUNCTION: '电焊', WORK_USER: '丁伟 焊工证 T320481198711' },
    { WORK_CONTENT: '循环水泵房钢平台护栏修复', WORK_PLACE: '公用工程循环水泵房', WORK_FUNCTION: '气割、电焊', WORK_USER: '高磊 焊工证 T320481199003' },
  ],
  always: { RISK_IDENTIFICATION: '火灾,灼烫,其他爆炸' },
  gas: { ANALYZE_PLACE: '可燃气体（LEL）', ANALYZE_RESULT: '0.05%' },
  measures: [
    ['动火设备内部构件清理干净，蒸汽吹扫或水洗合格，达到用火条件'],
    ['断开与动火设备相连接的所有管线，加盲板', '盲板数量（块）'],
    ['动火点周围的下水井、地漏、地沟、电缆沟等已清除易燃物，并已采取覆盖、铺沙、水封等手段进行隔离'],
    ['罐区内动火点同一围堰内和防火间距内的储罐不同时进行脱水作业'],
    ['高处作业已采取防火花飞溅措施'],
    ['乙炔气瓶（直立放置）、氧气瓶与火源间的距离大于10m', '乙炔气瓶（个）', '氧气瓶（个）'],
    ['现场配备消防水带、灭火器、铁锹、石棉布', '消防水带（根）', '灭火器（台）', '铁锹（把）', '石棉布（块）'],
  ],
} satisfies Sample
