// The sample enterprise's checklists: what is checked, where, how often and by whom.
import { wordLists } from '../enterprise/dictionaries'
import { dictionaries } from '../../src/common/settings'
import { departments, people, type Person } from '../enterprise/people'

/** Risk grades: major, larger, general, low. */
export type Grade = 'A' | 'B' | 'C' | 'D'

/**
 * goCheck takes the grade out before it sends an item; it serves only for counting.
 */
export interface CheckItem { LISTCHECKITEM_ID: string, RISK_DESCR: string, CHECK_CONTENT: string, grade: Grade }

/** A part of a risk unit; its id stands in the QR code that hangs there. */
export interface Part {
  IDENTIFICATIONPARTS_ID: string
  DEPT_NAME: string
  RISKUNIT_ID: string
  RISKUNITNAME: string
  PARTSNAME: string
  items: CheckItem[]
}

export interface Checklist {
  /** Stands in the QR code that hangs at the place. */
  LISTMANAGER_ID: string
  NAME: string
  /**
   * The very object from people. Rights and open records are decided by comparing it with ===, so
   * a copy would not count as the owner.
   */
  owner: Person
  /** Codes of the word lists. */
  type: string
  /**
   * periodName turns this code into the name from which periodOf works out the first and last
   * second.
   */
  period: string
  isPackage: boolean
  parts: Part[]
  /** How many periods ago it was checked, and how many ago it was missed. */
  checked: number[]
  /**
   * A period should not stand in both lists, because checkrecord/list makes a row for each entry.
   * The entries of checked run from the latest back, which history.ts relies on.
   */
  missed: number[]
}

/**
 * Ids are built from the key and the place in the rows: the second row of "tank" becomes
 * item-tank-2. A row put in between shifts the ids after it, and hazards that name them would
 * point to other items. The department must exist, or loading fails here.
 */
function part(key: string, departmentId: string, RISKUNITNAME: string, PARTSNAME: string, rows: [Grade, risk: string, content: string][]): Part {
  return {
    IDENTIFICATIONPARTS_ID: `part-${key}`, DEPT_NAME: departments.find(({ id }) => id === departmentId)!.name,
    RISKUNIT_ID: `unit-${RISKUNITNAME}`, RISKUNITNAME, PARTSNAME,
    items: rows.map(([grade, RISK_DESCR, CHECK_CONTENT], index) => ({ LISTCHECKITEM_ID: `item-${key}-${index + 1}`, RISK_DESCR, CHECK_CONTENT, grade })),
  }
}

/**
 * This part and the next two name the same risk unit, so they get the same RISKUNIT_ID, which is
 * made from that name.
 */
const tank = part('tank', 'dept-tanks', '甲醇罐区', '储罐', [
  ['A', '液位超限溢罐，遇点火源火灾爆炸', '液位计指示清晰，高高液位联锁投用，当前液位在 15%～85% 之间'],
  ['A', '罐区泄漏未及时发现', '可燃气体报警器无遮挡，示值为 0；一级报警 ≤25% LEL，二级报警 ≤50% LEL'],
  ['B', '呼吸阀堵塞，储罐超压或抽瘪', '呼吸阀、阻火器无堵塞，氮封压力 0.3～0.5 kPa'],
  ['C', '防雷接地失效', '接地线连接牢固、无锈蚀，断接卡标识清楚'],
])
const loadingBay = part('loading-bay', 'dept-tanks', '甲醇罐区', '装卸台', [
  ['A', '静电积聚放电引燃甲醇蒸气', '静电接地报警仪正常，接地夹无锈蚀，与车体接触良好'],
  ['B', '万向节泄漏，人员中毒', '装卸臂、万向节无渗漏，拉断阀完好'],
  ['C', '车辆溜车拉断管线', '轮挡、警示牌齐全，装卸时钥匙由专人保管'],
])
/**
 * Used by two checklists, which share the one object and its item ids. A hazard still open at an
 * item therefore shows in both, whichever check found it.
 */
const dike = part('dike', 'dept-tanks', '甲醇罐区', '防火堤', [
  ['B', '泄漏物料外流', '防火堤无裂缝和孔洞，管道穿堤处封堵严密'],
  ['C', '雨水阀常开，物料进入雨水系统', '雨水切断阀关闭并上锁，堤内无积水、无杂物'],
])
const reactor = part('reactor', 'dept-synthesis-a', '加氢反应单元', '反应釜', [
  ['A', '超温超压引发反应失控', '釜温、釜压在工艺卡片范围内，无超限报警'],
  ['A', '安全阀失效，釜体超压爆炸', '安全阀铅封完好、在校验期内，前后切断阀全开并铅封'],
  ['A', '联锁被旁路，紧急情况下不动作', '联锁旁路台账与现场一致，无未经批准的旁路'],
  ['B', '搅拌故障，局部过热', '搅拌电流平稳，减速机油位在 1/2～2/3，无异响'],
  ['B', '机械密封泄漏，氢气着火', '机封液位、压力正常，法兰及密封点无泄漏'],
  ['B', '爆破片误动作或失效', '爆破片在有效期内，泄放管通畅'],
  ['B', '冷却水中断', '循环水压力不低于 0.35 MPa，备用泵处于自动状态'],
  ['C', '防爆电气失爆', '接线盒、格兰头密封完好，螺栓齐全'],
  ['C', '压力表失准', '压力表在检定期内，最高工作压力红线清楚'],
  ['C', '保温破损，人员烫伤', '保温完整，高温部位有防烫标识'],
  ['D', '操作平台湿滑跌落', '平台、护栏、踢脚板完好，无油污和杂物'],
  ['D', '应急处置不及时', '洗眼器、喷淋出水正常，30 米内可到达'],
])
const hydrogen = part('hydrogen', 'dept-synthesis-a', '加氢反应单元', '氢气管道', [
  ['A', '氢气泄漏爆炸', '法兰跨接完好，用肥皂水抽查 5 处密封点无气泡'],
  ['B', '氮气置换不彻底', '氮气压力不低于 0.4 MPa，单向阀完好，氧含量低于 0.5%'],
  ['C', '误操作阀门', '阀门编号、介质流向标识清楚，盲板挂牌'],
])
/**
 * Same risk unit as the reactor but another department: DEPT_NAME belongs to the part, not to the
 * unit.
 */
const controlRoom = part('control-room', 'dept-synthesis', '加氢反应单元', '控制室', [
  ['B', '报警未处置', '当班报警全部确认，长期报警有分析和措施'],
  ['C', '交接不清', '交接班记录完整，异常情况已交代并签字'],
  ['D', '应急物资缺失', '空气呼吸器 2 套，气瓶压力不低于 24 MPa'],
])
const pumpHouse = part('pump-house', 'dept-fire', '公用工程', '消防泵房', [
  ['A', '火灾时消防水不足', '消防水池液位不低于 90%，稳压系统压力正常'],
  ['B', '消防泵不能启动', '电动泵、柴油泵处于自动位置，柴油机油箱油量不低于 3/4'],
  ['C', '阀门误关', '消防管网阀门常开并挂牌，泵房无杂物'],
])
const switchRoom = part('switch-room', 'dept-electric', '公用工程', '配电室', [
  ['B', '触电、电弧灼伤', '柜门关闭上锁，绝缘垫完好，绝缘工具在试验期内'],
  ['C', '小动物进入造成短路', '挡鼠板、防护网完好，电缆孔洞封堵'],
  ['C', '过负荷发热', '母线、触头测温不超过 70 ℃，无异味'],
])

/**
 * From name to code, for writing the samples below. A name that the word list lacks stops the
 * server on loading instead of leaving a checklist without a code.
 */
const codeOf = (list: string, name: string) => wordLists[list]!.find(({ NAME }) => NAME === name)!.BIANMA
/**
 * The way back, from code to name. An unknown code gives an empty name, but an unknown list still
 * throws.
 */
export const nameOf = (list: string, code: string) => wordLists[list]!.find(({ BIANMA }) => BIANMA === code)?.NAME ?? ''

type History = Partial<Pick<Checklist, 'checked' | 'missed' | 'isPackage'>>

/**
 * Samples name owner, type and period in words, and these are looked up here. The defaults stand
 * before the history, so a sample writes down only what differs, such as a missed period.
 */
function checklist(key: string, NAME: string, owner: string, type: string, period: string, parts: Part[], history: History = {}): Checklist {
  return {
    LISTMANAGER_ID: `checklist-${key}`, NAME, owner: people.find(person => person.NAME === owner)!,
    type: codeOf(dictionaries.checklistType, type), period: codeOf(dictionaries.checkPeriod, period), parts, isPackage: false, checked: [], missed: [], ...history,
  }
}

/**
 * checklistsOf keeps this order within a user's own lists and within those of others. With 0 in
 * checked, a list counts as checked in the current period.
 */
export const checklists: Checklist[] = [
  checklist('tanks', '甲醇罐区重大危险源包保排查', '周启明', '专业性排查', '每周', [tank, loadingBay, dike], { isPackage: true, checked: [1, 2, 4], missed: [3] }),
  checklist('hydrogen', '加氢反应单元综合排查', '周启明', '综合性排查', '每月', [reactor, hydrogen, controlRoom], { checked: [1, 2] }),
  checklist('fire', '消防设施排查', '周启明', '专业性排查', '每月', [pumpHouse], { checked: [0, 1, 2], missed: [3, 4] }),
  checklist('holiday', '节前安全 & 应急准备抽查', '赵静怡', '临时', '每年', [pumpHouse, switchRoom], { checked: [0] }),
  checklist('shift', '合成甲班交接班排查', '陈大勇', '日常排查', '每日', [hydrogen, controlRoom], { checked: [1, 2, 3], missed: [4] }),
  checklist('foreman', '反应釜班组长排查', '李国强', '日常排查', '每日', [reactor], { checked: [1] }),
  checklist('electric', '配电室 & 电气设备专业排查', '高磊', '专业性排查', '每周', [switchRoom], { missed: [1] }),
  checklist('loading', '装卸台日常排查', '丁伟', '日常排查', '每日', [loadingBay, dike], { checked: [0, 1], missed: [2] }),
]
