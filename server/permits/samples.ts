// Sample permits: every kind has some at each of its statuses, so that each queue holds something for the main account.
import { newPermit } from '../../src/permits/application'
import { chain, isVoid, stepAt } from '../../src/permits/chain'
import type { Kind } from '../../src/permits/kind'
import { type Fields, gasIdField, idField, measureIdField, type Permit } from '../../src/permits/record'
import { fieldRoles, type FieldWord } from '../../src/permits/writes'
import { newId, timeText } from '../http/call'
import { people, type Person } from '../enterprise/people'
import { keepFile } from '../enterprise/files'

/**
 * The name must exist among the people. The `!` only quiets the type checker, and a misspelt name
 * would surface later as a read from undefined.
 */
const named = (name: string): Person => people.find(({ NAME }) => NAME === name)!
const main = named('周启明')

/**
 * Who holds each role when the main account does not, by the prefix of the role's fields. A role
 * absent here falls back to a fixed person in `permit`.
 */
const roleHolders: Record<string, string> = {
  ANALYZE: '郑晓雯', GUARDIAN: '何志远', CONFESS: '李国强', ACCEPT_CONFESS: '陈大勇', CONFIRM: '李国强', LEADER: '王建平', AUDIT: '赵静怡', APPROVE: '孙立诚',
  MONITOR: '李国强', ACCEPT: '吴海峰',
}

/**
 * What the samples of one kind are filled with. A measure is its text followed by its questions;
 * only the first four are used, as `measures` makes four places.
 */
interface Sample { number: string, works: Fields[], gas?: Fields, gasNames?: Fields, measures: [text: string, ...questions: string[]][] }

const samplesOf: Record<string, Sample> = {
  hotwork: {
    number: 'DH',
    works: [
      { WORK_CONTENT: 'R-102 反应釜夹套蒸汽管线更换阀门，法兰焊接', WORK_PLACE: '合成车间二层 R-102 东侧', WORK_FUNCTION: '电焊、角磨机打磨', WORK_USER: '高磊 焊工证 T320481199003' },
      { WORK_CONTENT: '甲醇罐区消防管线支架补焊', WORK_PLACE: '储运车间甲醇罐区防火堤外', WORK_FUNCTION: '电焊', WORK_USER: '丁伟 焊工证 T320481198711' },
      { WORK_CONTENT: '循环水泵房钢平台护栏修复', WORK_PLACE: '公用工程循环水泵房', WORK_FUNCTION: '气割、电焊', WORK_USER: '高磊 焊工证 T320481199003' },
    ],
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
  },
  confinedspace: {
    number: 'SX',
    works: [
      { LIMITSPACE_ID: 'space-1', LIMITSPACE_NAME: 'R-102 反应釜', MEDIUM_NAME: '甲苯', WORK_CONTENT: '反应釜内壁清理、搅拌桨检查', WORK_USER: '陈大勇、马永刚' },
      { LIMITSPACE_ID: 'space-2', LIMITSPACE_NAME: '污水处理调节池', MEDIUM_NAME: '生产污水', WORK_CONTENT: '清淤并更换潜污泵', WORK_USER: '丁伟、陈大勇' },
      { LIMITSPACE_ID: 'space-3', LIMITSPACE_NAME: 'V-201 甲醇储罐', MEDIUM_NAME: '甲醇', WORK_CONTENT: '罐底测厚、浮盘密封检查', WORK_USER: '高磊、丁伟' },
    ],
    gasNames: { GAS_NAME1: '硫化氢', GAS_STANDARD1: '≤10mg/m³', GAS_NAME2: '', GAS_STANDARD2: '', GAS_NAME3: '甲苯', GAS_STANDARD3: '≤0.2%', GAS_NAME4: '', GAS_STANDARD4: '' },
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
  },
}

/**
 * A kind without samples of its own still works: its number starts with the first two letters of
 * its server name, and the one empty work keeps the remainder in `permit` from dividing by zero.
 */
const sampleOf = (kind: Kind): Sample => samplesOf[kind.server] ?? { number: kind.server.slice(0, 2).toUpperCase(), works: [{}], measures: [['作业现场已设置警戒标志']] }

/**
 * Every call makes new rows with new ids, so permits never share a measure. A measure with two
 * questions fills QUESTION1 and QUESTION2 and leaves the other two empty, with four blank answers
 * beside them.
 */
export const measures = (kind: Kind): Fields[] => sampleOf(kind).measures.map(([PROTECTIVE_MEASURES, ...questions]) => ({
  [measureIdField(kind)]: newId(), PROTECTIVE_MEASURES, STATUS: '',
  ...Object.fromEntries([1, 2, 3, 4].flatMap(place => [[`QUESTION${place}`, questions[place - 1] ?? ''], [`ANSWER${place}`, '']])),
}))

const numbers = new Map<Kind, number>()
/**
 * Each kind counts for itself from 1, so the first `hotwork` permit ends in `-0001` after `DH` and
 * the year. The samples draw from the same counter, and permits added later continue after them.
 */
export function nextNumber(kind: Kind): string {
  const next = (numbers.get(kind) ?? 0) + 1
  numbers.set(kind, next)
  return `${sampleOf(kind).number}-${new Date().getFullYear()}-${String(next).padStart(4, '0')}`
}

/**
 * A negative number lies ahead: -240 is four hours from now. The cut to 16 characters shortens
 * what `timeText` returns.
 */
const minutesAgo = (minutes: number) => timeText(new Date(Date.now() - minutes * 60_000)).slice(0, 16)

/**
 * One file for each name, however many permits that person has signed.
 */
const signatures = new Map<string, string>()
function signatureOf(name: string): string {
  const drawn = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 900 435"><rect width="900" height="435" fill="#fff"/><text x="450" y="280" font-size="190"`
    + ` font-family="KaiTi, STKaiti, Kaiti SC, serif" font-style="italic" text-anchor="middle" transform="rotate(-4 450 218)">${name}</text></svg>`
  const path = signatures.get(name) ?? keepFile({ name: 'signature.svg', type: 'image/svg+xml', content: new TextEncoder().encode(drawn) })
  signatures.set(name, path)
  return path
}

const roleFields = (prefix: string, { DEPARTMENT_ID, DEPARTMENT_NAME, USER_ID, NAME }: Person): Fields => ({
  [`${prefix}_DEPARTMENT_ID`]: DEPARTMENT_ID, [`${prefix}_DEPARTMENT_NAME`]: DEPARTMENT_NAME, [`${prefix}_USER_ID`]: USER_ID, [`${prefix}_USER_NAME`]: NAME,
})

/**
 * Reads the name from `pd`, so the fields of the role must have been filled in first; otherwise an
 * empty signature is drawn.
 */
function signed(pd: Fields, prefix: string, ago: number): Fields {
  return { [`${prefix}_USER_SIGNER_PATH`]: signatureOf(pd[`${prefix}_USER_NAME`] ?? ''), [`${prefix}_USER_SIGNER_TIME`]: minutesAgo(ago) }
}

/**
 * Describes one sample permit: how far it has come, and what the main account has to do with it.
 */
interface Wish {
  status: number
  /** Roles of the main account. */
  mine: readonly string[]
  /** Those who have signed in the field. */
  signedBy: readonly string[]
  analysed: boolean
}

function permit(kind: Kind, place: number, { status, mine, signedBy, analysed }: Wish) {
  const sample = sampleOf(kind)
  const applicant = mine.includes('APPLY') ? main : named('陈大勇')
  // Negative statuses count as 0, so a permit that was sent back or voided shows no approvals.
  const reached = status > 0 ? status : 0
  // The fields of the work come last and may replace any of the defaults above them. Works are
  // handed out in turn: with three of them, place 4 gets the second (4 % 3 = 1).
  const pd: Fields = {
    ...newPermit(kind, applicant), CREATOR: applicant.USER_ID,
    [idField(kind)]: newId(), CHECK_NO: nextNumber(kind), APPLY_STATUS: String(status),
    CREATTIME: minutesAgo(180 + place), OPERATTIME: minutesAgo(status < 0 ? 35 : 90),
    ...(kind.levels && { [kind.levels.field]: kind.levels.list[0]!.id }),
    WORK_START_DATE: minutesAgo(30), WORK_END_DATE: minutesAgo(-240),
    RISK_IDENTIFICATION: '火灾,中毒和窒息,灼烫', SPECIAL_WORK: '', OTHER_PROTECTIVE_MEASURES: '',
    ...sample.works[place % sample.works.length],
  }
  // Roles set apart stay empty unless the main account holds them. The loop has to run before the
  // signatures below, which take their names from these fields.
  for (const [prefix, role] of Object.entries(kind.roles)) {
    if (!role.apart || mine.includes(prefix)) Object.assign(pd, roleFields(prefix, mine.includes(prefix) ? main : named(roleHolders[prefix] ?? '赵静怡')))
  }

  // The steps before the current one are done. At status 3 those with queue 1 and 2 are signed, 59
  // and 58 minutes ago, which keeps the approvals in order and after the field signatures of 70
  // minutes ago.
  const passed = chain(kind).filter(({ queue }) => queue < reached)
  for (const step of passed) Object.assign(pd, signed(pd, step.role, 60 - step.queue), { [`${step.role}_CONTENT`]: '同意，按措施落实到位后作业' })
  for (const role of signedBy) Object.assign(pd, signed(pd, role, 70))
  if (passed.length) pd.OTHER_PROTECTIVE_MEASURES = '作业点上风向设专人看护，作业结束后留守 30 分钟'

  const built: Permit & { gasNames: Fields } = {
    pd,
    measuresList: measures(kind).map(row => (passed.length ? { ...row, STATUS: '1', ANSWER1: '2', ANSWER2: '2', ANSWER3: '1', ANSWER4: '1' } : row)),
    imgList: signedBy.includes('ACCEPT_CONFESS')
      ? ['陈大勇', '丁伟'].map(name => ({ ACCEPT_CONFESS_USER_SIGNER_PATH: signatureOf(name), ACCEPT_CONFESS_USER_SIGNER_TIME: minutesAgo(70) }))
      : [],
    imgList1: status === kind.archived
      ? [{ ACCEPT_USER_SIGNER_PATH: pd.ACCEPT_USER_SIGNER_PATH ?? '', ACCEPT_USER_SIGNER_TIME: pd.ACCEPT_USER_SIGNER_TIME ?? '' }]
      : [],
    gasList: [], gasNames: analysed ? { ...sample.gasNames } : {},
  }
  // The permit and its analysis get the same time, just as saving one through the calls would
  // leave them. `built.pd` is the same object as `pd`, so setting it here still reaches the
  // result.
  if (analysed && kind.gas) {
    pd.ANALYZE_TIME = minutesAgo(5)
    built.gasList.push({ ...sample.gas, [gasIdField(kind)]: newId(), [idField(kind)]: pd[idField(kind)]!, ANALYZE_TIME: pd.ANALYZE_TIME, ANALYZE_USER: pd.ANALYZE_USER_NAME ?? '' })
  }
  return built
}

export function samples(kind: Kind) {
  const everyone = Object.values(fieldRoles).map(({ role }) => role)
  // One permit for each status of the kind. Where a step decides, the main account holds its role;
  // at the other statuses it is the applicant. Drafts and void permits have neither signatures nor
  // an analysis.
  const wishes: Wish[] = kind.statuses.map(([status]) => {
    const step = stepAt(kind, status)
    // Who decides may need a fresh analysis first, so the main account is the analyst too.
    return { status, mine: step ? [step.role, 'ANALYZE'] : ['APPLY'], signedBy: status === 0 || isVoid(status) ? [] : everyone, analysed: status !== 0 && !isVoid(status) }
  })
  // Steps set apart get a permit of their own in which the main account holds just that role.
  const apart: Wish[] = kind.steps.filter(step => step.apart).map(({ queue, role }) => ({ status: queue, mine: [role], signedBy: everyone, analysed: true }))
  // Submitted, but nobody has signed or measured yet, so every field signature and the analysis
  // wait for the main account.
  const unsigned: Wish = { status: 1, mine: ['ANALYZE', ...everyone], signedBy: [], analysed: false }
  // A signature tied to a fixed status needs a permit at that status on which everyone else has
  // signed already. Those without a fixed status are covered by `unsigned`.
  const late = Object.entries(kind.signOffs).flatMap(([word, { status }]): Wish[] => {
    const { role } = fieldRoles[word as FieldWord]
    return typeof status === 'number' ? [{ status, mine: [role, 'ANALYZE'], signedBy: everyone.filter(other => other !== role), analysed: true }] : []
  })
  // The order matters: the place decides which work a permit shows, and numbers are given out in
  // this sequence.
  return [unsigned, ...late, ...wishes, ...apart].map((wish, place) => permit(kind, place, wish))
}
