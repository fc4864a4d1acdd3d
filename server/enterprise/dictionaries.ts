// The enterprise's fixed word lists: hazard levels, categories and types, checklist types, types and grades of confined spaces, accident types.
import { dictionaries } from '../../src/common/settings'

interface Word { DICTIONARIES_ID: string, BIANMA: string, NAME: string }
interface TypeNode { id: string, name: string, nodes?: TypeNode[] }

const words = (code: string, names: string[]): Word[] =>
  names.map((NAME, index) => {
    const BIANMA = `${code}${String(index + 1).padStart(4, '0')}`
    return { DICTIONARIES_ID: `word-${BIANMA}`, BIANMA, NAME }
  })

/** Word lists by their parent. */
export const wordLists: Record<string, Word[]> = {
  // The app's forms rely on this order: general first, then major.
  [dictionaries.hazardLevel]: words('hiddenLevel', ['一般隐患', '重大隐患']),
  [dictionaries.hazardCategory]: words('hiddenCategory', ['人的不安全行为', '物的不安全状态', '环境不良', '管理缺陷']),
  // One branch for each province; a user sees the one of his own.
  [dictionaries.hazardType]: ['江苏', '山东'].map(province => (
    { DICTIONARIES_ID: `types-${province}`, BIANMA: `hiddenType-${province}`, NAME: `${province}省隐患类型` })),
  [dictionaries.checklistType]: words('listType', ['日常排查', '专业性排查', '季节性排查', '节假日排查', '综合性排查', '临时']),
  [dictionaries.checkPeriod]: words('period', ['每班', '每日', '每周', '每月', '每季度', '每年']),
  [dictionaries.confinedSpaceType]: words('spaceType', ['密闭设备', '地下受限空间', '地上受限空间']),
  [dictionaries.riskGrade]: words('riskGrade', ['重大风险', '较大风险', '一般风险', '低风险']),
}

type Branch = { [name: string]: Branch | string[] }
const hazardTypes: Branch = {
  设备设施: {
    特种设备: ['压力容器', '压力管道', '起重机械'],
    电气仪表: ['配电箱柜', '防爆电气', '可燃气体报警器'],
    消防设施: ['灭火器材', '消防通道', '消防水系统'],
  },
  作业行为: {
    特殊作业: ['动火作业', '受限空间作业', '高处作业', '吊装作业'],
    个体防护: ['安全帽', '呼吸防护', '安全带'],
  },
  基础管理: {
    应急管理: ['应急预案', '应急物资'],
    教育培训: ['三级教育', '持证上岗'],
  },
}

const typeNodes = (branch: Branch | string[], id: string): TypeNode[] =>
  Array.isArray(branch)
    ? branch.map((name, index) => ({ id: `${id}-${index + 1}`, name }))
    : Object.entries(branch).map(([name, below], index) => ({ id: `${id}-${index + 1}`, name, nodes: typeNodes(below, `${id}-${index + 1}`) }))

/** The tree below a word; the hazard types are the only list that has one. */
export const wordTree = (parent: string): TypeNode[] => (parent.startsWith('types-') ? typeNodes(hazardTypes, parent) : [])

/** The hazard types named by a path of up to three levels, top first. */
export function typePath(province: string, ...names: string[]): TypeNode[] {
  let level = wordTree(`types-${province}`)
  return names.map(name => {
    const node = level.find(entry => entry.name === name)
    if (!node) throw new Error(`Unknown hazard type ${names.join('/')}`)
    level = node.nodes ?? []
    return node
  })
}

/** Lists that the app asks for by name. */
export const namedLists: Record<string, string[]> = {
  accidentType: [
    '物体打击', '车辆伤害', '机械伤害', '起重伤害', '触电', '淹溺', '灼烫', '火灾', '高处坠落', '坍塌', '容器爆炸', '其他爆炸', '中毒和窒息', '其他伤害',
  ],
}

interface Advice { unit: string, part: string, basis: string, advice: string, type: string[] }
const advice: Advice[] = [
  { unit: '加氢反应单元', part: '反应釜', basis: '反应釜安全阀铅封缺失，校验标签已过期', advice: '立即更换已校验的安全阀，恢复铅封并登记台账', type: ['设备设施', '特种设备', '压力容器'] },
  { unit: '加氢反应单元', part: '反应釜', basis: '反应釜搅拌电机接线盒防爆密封圈脱落', advice: '停电后更换密封圈，检查同类防爆接线盒', type: ['设备设施', '电气仪表', '防爆电气'] },
  { unit: '甲醇罐区', part: '储罐', basis: '罐区可燃气体报警器被防尘罩遮挡', advice: '拆除遮挡物并做一次标准气体测试', type: ['设备设施', '电气仪表', '可燃气体报警器'] },
  { unit: '甲醇罐区', part: '装卸台', basis: '装卸台静电接地夹锈蚀，接触不良', advice: '更换接地夹，测量接地电阻不大于 10Ω', type: ['设备设施'] },
  { unit: '公用工程', part: '消防泵房', basis: '消防通道堆放物料，遮挡室内消火栓', advice: '清空通道，划线并设置禁止堆放标识，纳入每日巡查', type: ['设备设施', '消防设施', '消防通道'] },
  { unit: '公用工程', part: '配电室', basis: '配电柜前堆放杂物，占用操作通道', advice: '清理杂物，划出禁止堆放区域', type: ['设备设施', '电气仪表', '配电箱柜'] },
]

/** What people type names a part more closely than the library does, or not as closely. */
const alike = (a: string, b: string) => a.includes(b) || b.includes(a)

/** Entries of the hazard library for a risk unit and a part; an empty text stands for all. */
export const libraryEntries = (unit = '', part = '') =>
  advice.filter(entry => alike(entry.unit, unit) && alike(entry.part, part)).map(entry => {
    const [one, two, three] = typePath('江苏', ...entry.type)
    return {
      HIDDEN_LIBRARY_ID: `library-${advice.indexOf(entry) + 1}`, HIDDEN_PART: entry.part, INSPECTION_BASIS: entry.basis, RECTIFYDESCR: entry.advice,
      HIDDEN_TYPE_ONE: one?.id ?? '', HIDDEN_TYPE_TWO: two?.id ?? '', HIDDEN_TYPE_THREE: three?.id ?? '',
      HIDDEN_TYPE_ONE_NAME: one?.name ?? '', HIDDEN_TYPE_TWO_NAME: two?.name ?? '', HIDDEN_TYPE_THREE_NAME: three?.name ?? '',
    }
  })
