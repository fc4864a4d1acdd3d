// Sample permits: every kind has some at each of its statuses, so that each queue holds something for the main account.
import { newPermit, withoutDroppedRoles } from '../../src/permits/application'
import { chain, isVoid, stepAt } from '../../src/permits/chain'
import type { Kind } from '../../src/permits/kind'
import { type TextFields, gasIdField, idField, measureIdField, type Permit, withMeasureText } from '../../src/permits/record'
import { fieldSigners } from '../../src/permits/signatures'
import { newId, timeText } from '../http/call'
import { people, type Person } from '../enterprise/people'
import { signatureOf } from '../enterprise/signatures'

const named = (name: string): Person => people.find(({ NAME }) => NAME === name)!
const main = named('周启明')

const roleHolders: Record<string, string> = {
  ANALYZE: '郑晓雯', GUARDIAN: '何志远', CONFESS: '李国强', CONSTRUCTION: '李国强', PRODUCTION: '王建平', SAFETY: '赵静怡', OVERHAUL: '高磊', ACCEPT_CONFESS: '陈大勇', CONFIRM: '李国强', LEADER: '王建平', AUDIT: '赵静怡', APPROVE: '孙立诚',
  MONITOR: '李国强', ACCEPT: '吴海峰',
}

/** A safety measure: its text and questions, or its own fields where it has more. */
type Measure = readonly [text: string, ...questions: string[]] | TextFields

/** What the sample permits of a kind tell. Each kind's stands in a file of its folder's name under `samples`. */
export interface Sample {
  /** Begins the permit numbers, where the kind has any. */
  number?: string
  works: readonly TextFields[]
  /** What all of them hold. */
  always?: TextFields
  gas?: TextFields
  gasNames?: TextFields
  parts?: readonly TextFields[]
  measures: readonly Measure[]
}

const samplesOf = import.meta.glob<Sample>('./samples/*.ts', { eager: true, import: 'default' })
const sampleOf = (kind: Kind): Sample => samplesOf[`./samples/${kind.folder}.ts`] ?? { number: kind.server.slice(0, 2).toUpperCase(), works: [{}], measures: [['作业现场已设置警戒标志']] }

const templates = new Map<string, TextFields[]>()
/** The blank rows of a kind's checklist. */
export function blankMeasures(kind: Kind): TextFields[] {
  const rows = templates.get(kind.server) ?? sampleOf(kind).measures.map((measure): TextFields => {
    const blank = { [measureIdField(kind)]: newId(), STATUS: '' }
    if (!Array.isArray(measure)) return { ...blank, ...measure as TextFields }
    const [PROTECTIVE_MEASURES, ...questions] = measure as string[]
    return { ...blank, PROTECTIVE_MEASURES: PROTECTIVE_MEASURES!, ...Object.fromEntries(questions.map((question, place) => [`QUESTION${place + 1}`, question])) }
  })
  templates.set(kind.server, rows)
  return rows.map(row => ({ ...row }))
}

/** The checklist of a permit on which nobody has decided: where a step begins with blank rows of its own, there is none yet. */
export const openMeasures = (kind: Kind): TextFields[] => (kind.checklist?.template && !kind.applicant?.sendsChecklist ? [] : blankMeasures(kind))

const numbers = new Map<Kind, number>()
/** What a new permit is numbered with. */
export function nextNumber(kind: Kind): TextFields {
  const { number } = sampleOf(kind)
  if (!number) return {}
  const next = (numbers.get(kind) ?? 0) + 1
  numbers.set(kind, next)
  return { CHECK_NO: `${number}-${new Date().getFullYear()}-${String(next).padStart(4, '0')}` }
}

const minutesAgo = (minutes: number) => timeText(new Date(Date.now() - minutes * 60_000)).slice(0, 16)

const roleFields = (prefix: string, { DEPARTMENT_ID, DEPARTMENT_NAME, USER_ID, NAME }: Person): TextFields => ({
  [`${prefix}_DEPARTMENT_ID`]: DEPARTMENT_ID, [`${prefix}_DEPARTMENT_NAME`]: DEPARTMENT_NAME, [`${prefix}_USER_ID`]: USER_ID, [`${prefix}_USER_NAME`]: NAME,
})

function signed(pd: TextFields, prefix: string, ago: number): TextFields {
  return { [`${prefix}_USER_SIGNER_PATH`]: signatureOf(pd[`${prefix}_USER_NAME`] ?? ''), [`${prefix}_USER_SIGNER_TIME`]: minutesAgo(ago) }
}

/** The first entry of each list that the form offers; of the levels the one that leaves nobody out, so that every queue holds something. */
const firstChoices = (kind: Kind): TextFields => Object.fromEntries(kind.rows.flatMap(row => {
  if (!('input' in row) || row.input !== 'choice' || typeof row.options === 'function') return []
  const full = row.field === kind.levels?.field && kind.levels.list.find(level => !level.without.length)
  const first = row.options.find(({ id }) => full && id === full.id) ?? row.options[0]
  return [[row.field, first!.id], ...(row.nameField ? [[row.nameField, first!.name]] : [])]
}))

/** The work has begun and goes on for a while. */
const times = (kind: Kind): TextFields =>
  Object.fromEntries(kind.rows.flatMap(row => ('input' in row && row.input === 'minute' ? [row.field] : [])).map((field, place) => [field, minutesAgo(place ? -240 : 30)]))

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
  const reached = status > 0 ? status : 0
  const pd: TextFields = {
    ...newPermit(kind, applicant), CREATOR: applicant.USER_ID,
    [idField(kind)]: newId(), ...nextNumber(kind), APPLY_STATUS: String(status),
    ...(!kind.untimed && { CREATTIME: minutesAgo(180 + place) }), OPERATTIME: minutesAgo(status < 0 ? 35 : 90),
    ...firstChoices(kind), ...times(kind), OTHER_PROTECTIVE_MEASURES: '',
    ...sample.always, ...sample.works[place % sample.works.length],
  }
  for (const [prefix, role] of Object.entries(kind.roles)) {
    if (!role.apart || mine.includes(prefix)) Object.assign(pd, roleFields(prefix, mine.includes(prefix) ? main : named(roleHolders[prefix] ?? '赵静怡')))
  }

  Object.assign(pd, withoutDroppedRoles(kind, pd))

  const passed = chain(kind).filter(({ queue }) => queue < reached)
  for (const step of passed) Object.assign(pd, signed(pd, step.role, 60 - step.queue), step.opinion !== false && { [`${step.role}_CONTENT`]: '同意，按措施落实到位后作业' })
  for (const role of signedBy) Object.assign(pd, signed(pd, role, 70))
  if (kind.applicant?.signs && status !== 0) Object.assign(pd, signed({ ...pd, APPLY_USER_NAME: applicant.NAME }, 'APPLY', 175))
  if (passed.length) pd.OTHER_PROTECTIVE_MEASURES = withMeasureText(pd, passed[0]!.slot ?? 0, '作业点上风向设专人看护，作业结束后留守 30 分钟')

  const built: Permit & { gasNames: TextFields } = {
    pd,
    measuresList: passed.length
      ? blankMeasures(kind).map(row => ({ ...row, STATUS: '1', ANSWER: 'A', ANSWER1: '2', ANSWER2: '2', ANSWER3: '1', ANSWER4: '1' }))
      : openMeasures(kind),
    parts: sample.parts?.map(part => ({ ...part })) ?? [],
    imgList: signedBy.includes('ACCEPT_CONFESS')
      ? ['陈大勇', '丁伟'].map(name => ({ ACCEPT_CONFESS_USER_SIGNER_PATH: signatureOf(name), ACCEPT_CONFESS_USER_SIGNER_TIME: minutesAgo(70) }))
      : [],
    imgList1: status === kind.archived
      ? [{ ACCEPT_USER_SIGNER_PATH: pd.ACCEPT_USER_SIGNER_PATH ?? '', ACCEPT_USER_SIGNER_TIME: pd.ACCEPT_USER_SIGNER_TIME ?? '' }]
      : [],
    gasList: [], gasNames: analysed ? { ...sample.gasNames } : {},
  }
  if (analysed && kind.gas && (kind.gas.when?.(pd) ?? true)) {
    pd.ANALYZE_TIME = minutesAgo(5)
    built.gasList.push({ ...sample.gas, [gasIdField(kind)]: newId(), [idField(kind)]: pd[idField(kind)]!, ANALYZE_TIME: pd.ANALYZE_TIME, ANALYZE_USER: pd.ANALYZE_USER_NAME ?? '' })
  }
  return built
}

export function samples(kind: Kind) {
  const everyone = fieldSigners(kind).map(({ role }) => role)
  const wishes: Wish[] = kind.statuses.map(([status]) => {
    const step = stepAt(kind, status)
    // Who decides may need a fresh analysis first, so the main account is the analyst too.
    return { status, mine: step ? [step.role, 'ANALYZE'] : ['APPLY'], signedBy: status === 0 || isVoid(status) ? [] : everyone, analysed: status !== 0 && !isVoid(status) }
  })
  const apart: Wish[] = kind.steps.filter(step => step.apart).map(({ queue, role }) => ({ status: queue, mine: [role], signedBy: everyone, analysed: true }))
  const unsigned: Wish = { status: 1, mine: ['ANALYZE', ...everyone], signedBy: [], analysed: false }
  const late = fieldSigners(kind).flatMap(({ word, role }): Wish[] => {
    const { status } = kind.fieldSignatures![word]
    return typeof status === 'number' ? [{ status, mine: [role, 'ANALYZE'], signedBy: everyone.filter(other => other !== role), analysed: true }] : []
  })
  return [unsigned, ...late, ...wishes, ...apart].map((wish, place) => permit(kind, place, wish))
}
