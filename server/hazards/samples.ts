// Sample hazards in every state, with their photos, so that each list has something to show.
import { attach, type Attachment } from '../enterprise/attachments'
import { newId } from '../http/call'
import { checklists } from '../checks/samples'
import { typePath } from '../enterprise/dictionaries'
import { people, type Person } from '../enterprise/people'
import { film, photo, plan, type Scene } from '../enterprise/sampleFiles'
import { daysAgo, type Hazard, hazards, kinds, type Scheme } from './record'

/**
 * The `!` only quiets the type check: a name that is not among the people still gives undefined,
 * which sampleHazard relies on for a missing acceptor.
 */
const personCalled = (name: string): Person => people.find(({ NAME }) => NAME === name)!

/**
 * A short form that sampleHazard turns into a full hazard. People are given by name and must match
 * the people list exactly; a sample in state '4' also needs an acceptor, who signs its acceptance.
 */
interface Sample {
  /**
   * Overdue cannot be set here. It follows from the dates: reported 9 days ago with 6 days to go
   * puts the deadline 3 days back, and stateOf then gives '-1'.
   */
  state: Hazard['state']
  /** Part, and what is wrong there. */
  at: string
  wrong: string
  /**
   * Names from the top of the type tree downwards, without the province, which sampleHazard puts
   * in front.
   */
  type: string[]
  /**
   * Chooses the photos before and after the repair; 'flange' also brings a film.
   */
  scene: Scene
  finder: string
  rectifier: string
  /** Days since the report, and days from then to the deadline; none when it was rectified at once. */
  ago: number
  /**
   * Leaving it out makes the rectification type '1' with an empty deadline. Zero would do the
   * same, as the value is tested for truth.
   */
  days?: number
  /**
   * What was done. Its presence also adds a rectification time and a photo of the mended place.
   */
  done?: string
  acceptor?: string
  /**
   * Spread last over the finished record, so it wins over each default, such as SOURCE or
   * ISCONFIRM.
   */
  more?: Partial<Hazard>
}

/**
 * Samples with this alone stay unconfirmed for good: they have no `reported` time, so the minute
 * that isConfirmed waits for never passes, and rectifying them is refused.
 */
const major = { HIDDENLEVEL: 'hiddenLevel0002' }
/**
 * Has to stand above `samples`, because fromItem reads it while that array is being built.
 */
const tanks = checklists.find(({ LISTMANAGER_ID }) => LISTMANAGER_ID === 'checklist-tanks')!
/** Found with the tank farm's checklist, at one of its items. */
function fromItem(partIndex: number, itemIndex: number): Partial<Hazard> {
  // Both indexes count from 0: fromItem(1, 0) is the first item of the second part. An index that
  // does not exist throws while the module loads.
  const { LISTCHECKITEM_ID, CHECK_CONTENT } = tanks.parts[partIndex]!.items[itemIndex]!
  // checkContext later finds the list, part and item again by these two ids, so they must come
  // from the checklist itself.
  return { SOURCE: '2', LISTMANAGER_ID: tanks.LISTMANAGER_ID, RISKITEM_ID: LISTCHECKITEM_ID, CHECK_CONTENT, HIDDEN_CATEGORY: 'word-hiddenCategory0002' }
}

/**
 * Needs the finished hazard for its time and id. The plan file is attached with kind 0, which is
 * not in `kinds`, so it is reached through FILEPATH and not through the picture lists.
 */
const scheme = (hazard: Hazard): Scheme => ({
  HIDDENSCHEME_ID: newId(), SCREENINGDATE: hazard.CREATTIME, LISTNAME: tanks.NAME,
  GOVERNSTANDARDS: '满足 GB 50160 对防火间距和消防设施的要求，整改后由第三方检测', GOVERNMETHOD: '停用该储罐，倒空、置换后更换法兰垫片和螺栓',
  EXPENDITURE: '费用 4.6 万元已批准，金属缠绕垫片 12 片已到库', PRINCIPAL: '林秀兰、丁伟', PROGRAMMING: '每日 08:00 至 17:00，夜间不施工',
  TIMELIMITFOR: '7 日内完成', JOBREQUIREMENT: '办理动火、受限空间作业票，全程监护', OTHERBUSINESS: '整改期间由备用储罐供料',
  FILEPATH: attach(hazard.HIDDEN_ID, 0, plan).FILEPATH,
})

/**
 * The order here does not matter, as the list is sorted by report time afterwards. The accepted
 * ones at the end are spread by their index: `10 + index * 6` gives 10 days for the first and 76
 * for the twelfth, and the fifth and tenth get the other acceptor.
 */
const samples: Sample[] = [
  { state: '1', at: '甲醇罐区装卸台 2 号鹤位', wrong: '静电接地夹锈蚀，与槽车接触不良', type: ['设备设施', '特种设备', '压力管道'], scene: 'flange', finder: '丁伟', rectifier: '周启明', ago: 0.1, days: 5, more: fromItem(1, 0) },
  { state: '1', at: '消防泵房东侧通道', wrong: '消防通道堆放物料，遮挡室内消火栓', type: ['设备设施', '消防设施', '消防通道'], scene: 'passage', finder: '陈大勇', rectifier: '周启明', ago: 0.4, days: 3 },
  { state: '1', at: '甲醇罐区 T-102 储罐', wrong: '罐根阀法兰渗漏，地面有积液', type: ['设备设施', '特种设备', '压力容器'], scene: 'flange', finder: '林秀兰', rectifier: '周启明', ago: 1, days: 9, more: { ...major, ISCONFIRM: '1' } },
  { state: '1', at: '加氢反应单元 R-201 反应釜', wrong: '安全阀前切断阀关闭，铅封缺失', type: ['设备设施', '特种设备', '压力容器'], scene: 'railing', finder: '李国强', rectifier: '周启明', ago: 1.2, days: 4, more: major },
  { state: '1', at: '合成车间二层操作平台', wrong: '临边护栏缺失一段，有坠落风险', type: ['作业行为', '特殊作业', '高处作业'], scene: 'railing', finder: '周启明', rectifier: '王建平', ago: 1.5, days: 6, more: { SOURCE: '3', LISTMANAGER_ID: 'checklist-hydrogen' } },
  { state: '1', at: '公用工程配电室', wrong: '2 号配电柜门未关，柜前堆放杂物', type: ['设备设施', '电气仪表', '配电箱柜'], scene: 'cabinet', finder: '高磊', rectifier: '高磊', ago: 2, days: 7 },
  { state: '1', at: '甲醇罐区 T-101 储罐', wrong: '可燃气体报警器被防尘罩遮挡', type: ['设备设施', '电气仪表', '可燃气体报警器'], scene: 'detector', finder: '赵静怡', rectifier: '周启明', ago: 9, days: 6, more: fromItem(0, 1) },
  { state: '1', at: '分析室气瓶间', wrong: '氢气瓶未固定，与氧气瓶混放', type: ['基础管理'], scene: 'cabinet', finder: '周启明', rectifier: '郑晓雯', ago: 12, days: 5 },
  { state: '1', at: '液氨管廊 3 号支架', wrong: '管托脱落，管道下沉约 40 mm', type: ['设备设施', '特种设备', '压力管道'], scene: 'flange', finder: '周启明', rectifier: '吴海峰', ago: 14, days: 7, more: major },
  { state: '2', at: '合成车间配电间', wrong: '电缆穿墙孔洞未封堵', type: ['设备设施', '电气仪表', '配电箱柜'], scene: 'cabinet', finder: '赵静怡', rectifier: '高磊', ago: 3, days: 5, done: '用防火泥封堵孔洞，并加装挡鼠板' },
  { state: '2', at: '甲醇罐区 T-103 储罐', wrong: '罐顶呼吸阀法兰泄漏', type: ['设备设施', '特种设备', '压力容器'], scene: 'flange', finder: '周启明', rectifier: '林秀兰', ago: 4, days: 9, done: '更换法兰垫片，氮气试压 30 分钟无泄漏', more: { ...major, ISCONFIRM: '1', HAVESCHEME: '1', HAVEPLAN: '1' } },
  { state: '3', at: '储运车间叉车通道', wrong: '通道内堆放空桶，叉车无法会车', type: ['设备设施', '消防设施', '消防通道'], scene: 'passage', finder: '丁伟', rectifier: '林秀兰', ago: 2.5, days: 3, done: '空桶已移至堆场，通道重新划线', acceptor: '周启明' },
  { state: '3', at: '甲醇罐区 T-104 储罐', wrong: '储罐进料管法兰泄漏，围堰内有甲醇积液', type: ['设备设施', '特种设备', '压力容器'], scene: 'flange', finder: '赵静怡', rectifier: '丁伟', ago: 5, days: 8, done: '倒空储罐后更换法兰垫片和全部螺栓，检测合格', acceptor: '周启明', more: { ...major, ...fromItem(0, 0), ISCONFIRM: '1', HAVESCHEME: '1', HAVEPLAN: '1' } },
  { state: '3', at: '合成车间外操巡检路线', wrong: '楼梯踏步锈穿', type: ['作业行为', '特殊作业', '高处作业'], scene: 'railing', finder: '陈大勇', rectifier: '陈大勇', ago: 1.8, done: '更换锈穿踏步并刷防腐漆', acceptor: '周启明' },
  { state: '3', at: '公用工程空压站', wrong: '储气罐压力表超过检定期', type: ['设备设施', '特种设备', '压力容器'], scene: 'detector', finder: '高磊', rectifier: '吴海峰', ago: 6, days: 6, done: '更换已检定的压力表', acceptor: '王建平' },
  ...([
    ['消防水泵接合器', '接合器被车辆遮挡', '消防设施', 'passage', '陈大勇', '林秀兰', '车辆已移走，设置禁停标线'],
    ['合成甲班控制室', '应急照明不亮', '电气仪表', 'cabinet', '李国强', '高磊', '更换蓄电池，断电试验 90 分钟正常'],
    ['甲醇罐区防火堤', '管道穿堤处封堵脱落', '消防设施', 'flange', '丁伟', '林秀兰', '重新用不燃材料封堵'],
    ['原料仓库', '灭火器压力不足 2 具', '消防设施', 'passage', '赵静怡', '何志远', '更换灭火器并登记'],
    ['R-202 反应釜平台', '护栏螺栓松动', '特种设备', 'railing', '陈大勇', '李国强', '紧固全部螺栓，加装防松垫片'],
    ['循环水泵房', '联轴器无防护罩', '特种设备', 'flange', '周启明', '吴海峰', '加装固定式防护罩'],
    ['分析室', '可燃气体报警器探头失效', '电气仪表', 'detector', '郑晓雯', '高磊', '更换探头，标准气体测试合格'],
    ['装卸台洗眼器', '洗眼器水压不足', '消防设施', 'passage', '丁伟', '林秀兰', '清洗过滤网，水压恢复'],
    ['危废暂存间', '防渗地面开裂', '特种设备', 'passage', '赵静怡', '王建平', '环氧重新修补，做闭水试验'],
    ['合成乙班更衣室', '配电箱无标识', '电气仪表', 'cabinet', '马永刚', '高磊', '补齐回路标识和系统图'],
    ['加氢单元氢气管道', '法兰跨接线断开', '特种设备', 'flange', '周启明', '李国强', '恢复跨接，电阻 0.02Ω'],
    ['厂区主干道', '限速标志被树枝遮挡', '消防设施', 'passage', '何志远', '王建平', '修剪树枝'],
  ] as const).map(([at, wrong, type, scene, finder, rectifier, done], index): Sample => (
    { state: '4', at, wrong, type: ['设备设施', type], scene, finder, rectifier, ago: 10 + index * 6, days: 7, done, acceptor: index % 5 === 4 ? '王建平' : '周启明' })),
]

/**
 * Builds the record first and the files after it, because each file is attached under an id that
 * has to exist by then.
 */
function sampleHazard({ state, at, wrong, type, scene, finder, rectifier, ago, days, done, acceptor, more }: Sample): Hazard {
  // The three names are looked up in this order; `accepts` is undefined when the sample names no
  // acceptor.
  const [found, by, accepts] = [finder, rectifier, acceptor ?? ''].map(personCalled)
  const path = typePath('江苏', ...type)
  // Times count back from now, so the samples never age. With `ago` 0.1 and `days` 5 the deadline
  // is daysAgo(-4.9), almost five days ahead. `taken` keeps the finder from editing a sample.
  const hazard: Hazard = {
    HIDDEN_ID: newId(), SOURCE: '1', state, finder: found!, CREATTIME: daysAgo(ago), HIDDENPART: at, HIDDENDESCR: wrong, HIDDENLEVEL: 'hiddenLevel0001',
    HIDDENTYPE: path.map(({ id }) => id).join(','), HIDDENTYPE_NAME: path.map(({ name }) => name).join('/'), LEGALBASIS: '', AI_FLAG: '0',
    LONGITUDE: '118.7923', LATITUDE: '32.0671', RECTIFICATIONTYPE: days ? '2' : '1', RECTIFICATIONDEADLINE: days ? daysAgo(ago - days).slice(0, 10) : '',
    RECTIFICATIONDEPT: by!.DEPARTMENT_ID, RECTIFICATIONOR: by!.USER_ID, RECTIFYDESCR: done ?? '',
    ...done && { RECTIFICATIONTIME: daysAgo(ago * 0.6).slice(0, 10), HAVESCHEME: '0', HAVEPLAN: '0' },
    LISTMANAGER_ID: '', RECORDITEM_ID: '', RISKITEM_ID: '', CHECK_CONTENT: '', HIDDEN_CATEGORY: '',
    ISCONFIRM: '0', acceptors: accepts ? [accepts.USER_ID] : [], acceptances: [], taken: true, ...more,
  }
  // The owner is the hazard unless another id is given, as for the scheme and the acceptance.
  const attached = (kind: keyof typeof kinds, isMended: boolean, owner = hazard.HIDDEN_ID): Attachment => attach(owner, kinds[kind], photo(scene, isMended))
  attached('photo', false)
  // The film has the same kind as the photo, so both appear together in hImgs.
  if (scene === 'flange') attach(hazard.HIDDEN_ID, kinds.photo, film)
  if (done) attached('rectified', true)
  // Read from the hazard and not from the sample, because '1' gets there only through `more`.
  if (hazard.HAVEPLAN === '1') attached('plan', true)
  if (hazard.HAVESCHEME === '1') {
    // Set before the next line, which attaches the photo under the new scheme's id.
    hazard.scheme = scheme(hazard)
    attached('scheme', true, hazard.scheme.HIDDENSCHEME_ID)
  }
  if (state === '4') {
    // Rectified at 0.6 and accepted at 0.4 of `ago` keeps the steps in order: a report from 10
    // days ago is rectified 6 and accepted 4 days ago. `as const` keeps STATUS the literal '1'
    // that Acceptance asks for.
    const acceptance = { HIDDENCHECK_ID: newId(), CHECKDESCR: '现场核对，整改到位', STATUS: '1', CHECK_TIME: daysAgo(ago * 0.4).slice(0, 10), by: accepts! } as const
    hazard.acceptances.push(acceptance)
    // Attached under the acceptance's id, where shownAcceptance looks for it.
    attached('accepted', true, acceptance.HIDDENCHECK_ID)
  }
  return hazard
}

// In place of what is there: while developing, this module may run anew beside a list that stays.
hazards.splice(0, hazards.length, ...samples.map(sampleHazard).sort((a, b) => b.CREATTIME.localeCompare(a.CREATTIME)))
