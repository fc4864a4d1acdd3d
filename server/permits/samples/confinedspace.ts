/*
 * Fills the sample confined-space permits, with the gases to measure beside the works and the
 * checklist. The gas names and the gas row go only into permits that count as analysed. Names and
 * readings share slots: 1 and 3 are in use here, so `DATA1` and `DATA3` have values while 2 and 4
 * stay blank. Strings after a measure's text become its `QUESTION1`, `QUESTION2` and so on.
 */
import type { Sample } from '../sampling'

export default {
  number: 'SX',
  works: [
    { LIMITSPACE_ID: 'space-1', LIMITSPACE_NAME: 'R-102 反应釜', MEDIUM_NAME: '甲苯', WORK_CONTENT: '反应釜内壁清理、搅拌桨检查', WORK_USER: '陈大勇、马永刚' },
    { LIMITSPACE_ID: 'space-2', LIMITSPACE_NAME: '污水处理调节池', MEDIUM_NAME: '生产污水', WORK_CONTENT: '清淤并更换潜污泵', WORK_USER: '丁伟、陈大勇' },
    { LIMITSPACE_ID: 'space-3', LIMITSPACE_NAME: 'V-201 甲醇储罐', MEDIUM_NAME: '甲醇', WORK_CONTENT: '罐底测厚、浮盘密封检查', WORK_USER: '高磊、丁伟' },
  ],
  always: { RISK_IDENTIFICATION: '中毒和窒息,火灾' },
  gasNames: {
    GAS_NAME1: '硫化氢', GAS_STANDARD1: '≤10mg/m³', GAS_NAME2: '', GAS_STANDARD2: '', GAS_NAME3: '甲苯', GAS_STANDARD3: '≤0.2%', GAS_NAME4: '', GAS_STANDARD4: '',
  },
  gas: { ANALYZE_PLACE: '人孔下 1.5 米', DATA1: '0', DATA3: '0.02%', OXYGEN_CONTENT: '20.8%' },
  measures: [
    ['盛装过有毒、可燃物料的受限空间，所有与受限空间有联系的阀门、管线已加盲板隔离', '盲板数量（块）'],
    ['设备经过置换、吹扫、蒸煮'],
    ['设备打开通风孔进行自然通风，温度适宜人员作业；必要时采取强制通风', '通风方式'],
    ['转动设备已切断电源，电源开关处已加锁并悬挂“禁止合闸”标志牌'],
    ['受限空间内部已具备进入作业条件，易燃易爆物料容器内作业时，作业人员未采用非防爆工具'],
    ['受限空间进出口通道畅通，无阻碍人员进出的障碍物'],
    ['作业人员已佩戴防护用品和通信设备', '呼吸器（套）', '安全绳（根）', '对讲机（台）'],
  ],
} satisfies Sample
