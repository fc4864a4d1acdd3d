/*
 * Fills the sample permits for temporary power, taken in turn from three works. A work is spread
 * over `always`, so its own fields win: the second sets `ISANALYZE` to 0 where the others keep the
 * shared 1. The gas row is added only to an analysed permit, and only if the kind's own condition,
 * where it has one, accepts the finished fields.
 */
import type { Sample } from '../sampling'

export default {
  number: 'YD',
  works: [
    { WORK_CONTENT: '罐区检修照明与通风机临时供电', WORK_PLACE: '储运车间甲醇罐区外', ALLOW_POWER: '3# 配电箱，10kW', RATED_POWER: '防爆轴流风机 2.2kW × 2', WORK_VOLTAGE: '380V', ELECTRICITY_USER: '丁伟' },
    { WORK_CONTENT: '合成车间地坪修补设备供电', WORK_PLACE: '合成车间一层', ALLOW_POWER: '1# 检修箱，5kW', RATED_POWER: '打磨机 1.5kW', WORK_VOLTAGE: '220V', ELECTRICITY_USER: '陈大勇', ISANALYZE: '0' },
    { WORK_CONTENT: '污水池清淤潜水泵供电', WORK_PLACE: '污水处理调节池旁', ALLOW_POWER: '5# 检修箱，15kW', RATED_POWER: '潜水泵 7.5kW', WORK_VOLTAGE: '380V', ELECTRICITY_USER: '马永刚' },
  ],
  always: {
    ISANALYZE: '1', WORK_USER: '高磊', CARD_NO: 'T320481199003', LEADER_CARD_NO: 'T320481198505', RISK_IDENTIFICATION: '触电,火灾', SPECIAL_WORK: '',
  },
  gas: { ANALYZE_PLACE: '配电箱旁', ANALYZE_RESULT: '0%' },
  measures: [
    ['作业人员持有电工作业操作证'],
    ['在防爆场所使用的临时电源、元器件和线路达到相应的防爆等级要求'],
    ['上级开关已断电、加锁，并挂安全警示标牌'],
    ['临时用电的单相和混用线路要求按照 TN-S 三相五线制方式接线'],
    ['临时用电线路如架高敷设，在作业现场敷设高度不低于 2.5m，跨越道路高度不低于 5m'],
    ['临时用电设施安装有漏电保护器，移动工具、手持工具应一机一闸一保护'],
  ],
} satisfies Sample
