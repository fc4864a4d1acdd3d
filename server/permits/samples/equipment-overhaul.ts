/*
 * Fills the sample overhaul permits from two works and a checklist whose rows are all objects,
 * because each names its danger beside the measure. With no `number` here, `nextNumber` returns
 * nothing and these permits carry no `CHECK_NO`.
 */
import type { Sample } from '../sampling'

export default {
  works: [
    { NAME: 'P-101B 循环水泵', EQUIPMENT_CORP: '设备动力部', WORK_PLACE: '循环水泵房', OTHER_USERS: '丁伟', CUSTODIAN_USER: '何志远', WORK_CONTENT: '更换机封和轴承' },
    { NAME: 'C-201 空气压缩机', EQUIPMENT_CORP: '设备动力部', WORK_PLACE: '空压站', OTHER_USERS: '高磊、丁伟', CUSTODIAN_USER: '李国强', WORK_CONTENT: '一级缸大修' },
  ],
  measures: [
    { RISK_IDENTIFICATION: '触电', PROTECTIVE_MEASURES: '断开电源，电源开关处加锁并悬挂“禁止合闸”标志牌' },
    { RISK_IDENTIFICATION: '机械伤害', PROTECTIVE_MEASURES: '转动部件停稳后作业，拆下的防护罩复位后方可试车' },
    // One measure may stand against several dangers.
    { RISK_IDENTIFICATION: '物体打击', PROTECTIVE_MEASURES: '转动部件停稳后作业，拆下的防护罩复位后方可试车' },
    { RISK_IDENTIFICATION: '灼烫', PROTECTIVE_MEASURES: '系统泄压、降温、排空，进出口阀门关闭并挂牌' },
  ],
} satisfies Sample
