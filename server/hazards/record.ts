// The enterprise's hazards: what each one holds, at which step it stands, and who may take that step.
import { dictionaries } from '../../src/common/settings'
import { attachedTo, type Attachment } from '../enterprise/attachments'
import { newId, now, Refusal, timeText } from '../http/call'
import { checklists, type Grade } from '../checks/samples'
import { wordLists } from '../enterprise/dictionaries'
import { departments, departmentsWithin, people, type Person } from '../enterprise/people'

/** Registered during a check, to rectify, to review, to accept, accepted, overdue. */
export type State = '0' | '1' | '2' | '3' | '4' | '-1'
export type Source = '1' | '2' | '3'

/** What the reporter writes. */
const reportFields = [
  'HIDDENDESCR', 'HIDDENPART', 'HIDDENLEVEL', 'HIDDENTYPE', 'HIDDENTYPE_NAME', 'LEGALBASIS', 'AI_FLAG', 'LATITUDE', 'LONGITUDE',
  'RECTIFICATIONTYPE', 'RECTIFICATIONDEADLINE', 'RECTIFICATIONDEPT', 'RECTIFICATIONOR', 'RECTIFYDESCR',
] as const
/** Where in a check the hazard was found; sent once, and kept when a later save leaves it empty. */
const checkFields = ['LISTMANAGER_ID', 'RECORDITEM_ID', 'RISKITEM_ID', 'CHECK_CONTENT', 'HIDDEN_CATEGORY'] as const
export const schemeFields = [
  'SCREENINGDATE', 'LISTNAME', 'GOVERNSTANDARDS', 'GOVERNMETHOD', 'EXPENDITURE', 'PRINCIPAL', 'PROGRAMMING', 'TIMELIMITFOR', 'JOBREQUIREMENT', 'OTHERBUSINESS',
] as const

type Report = Record<(typeof reportFields)[number], string>
export type Scheme = Record<(typeof schemeFields)[number] | 'HIDDENSCHEME_ID' | 'FILEPATH', string>
export interface Acceptance { HIDDENCHECK_ID: string, CHECKDESCR: string, STATUS: '0' | '1', CHECK_TIME: string, by: Person }

export interface Hazard extends Report, Record<(typeof checkFields)[number], string> {
  HIDDEN_ID: string
  SOURCE: Source
  finder: Person
  CREATTIME: string
  state: Exclude<State, '-1'>
  /** The check with which it was found, once that is finished. */
  CHECKRECORD_ID?: string
  /** Whether the management has confirmed it, outside the app. */
  ISCONFIRM: '0' | '1'
  /** When it was reported in this run. */
  reported?: number
  RECTIFICATIONTIME?: string
  HAVESCHEME?: string
  HAVEPLAN?: string
  scheme?: Scheme
  /** Users who are to accept it. */
  acceptors: string[]
  CHECKDEPT?: string
  REVIEWTIME?: string
  REJECTREASON?: string
  acceptances: Acceptance[]
  /** Someone has acted on the report: its reporter can no longer change it. */
  taken?: boolean
}

export const kinds = { photo: 3, rectified: 4, accepted: 5, scheme: 8, plan: 22 } as const

/** In this enterprise rectifications are reviewed outside the app: they go on to acceptance by themselves. */
const REVIEWED_OUTSIDE = true
const SAFETY = 'dept-safety'
/** The management takes a minute to confirm a major hazard that someone reports. */
const CONFIRMING = 60_000

/** Newest first. */
export const hazards: Hazard[] = []

export const isMajor = ({ HIDDENLEVEL }: Report) => HIDDENLEVEL === 'hiddenLevel0002'

const isConfirmed = ({ ISCONFIRM, reported = Infinity }: Hazard) => ISCONFIRM === '1' || Date.now() - reported > CONFIRMING

function stateOf({ state, RECTIFICATIONDEADLINE: deadline }: Hazard): State {
  return state === '1' && deadline && deadline < now().slice(0, 10) ? '-1' : state
}

const toRectify = (hazard: Hazard, user: Person) => hazard.state === '1' && hazard.RECTIFICATIONOR === user.USER_ID
const toReview = (hazard: Hazard, user: Person) => hazard.state === '2' && hazard.finder.DEPARTMENT_ID === user.DEPARTMENT_ID
const accepts = ({ acceptors, CHECKDEPT, finder }: Hazard, user: Person) =>
  acceptors.includes(user.USER_ID) || CHECKDEPT === user.DEPARTMENT_ID || (!acceptors.length && !CHECKDEPT && finder === user)
const toAccept = (hazard: Hazard, user: Person) => hazard.state === '3' && accepts(hazard, user)
const concerns = (hazard: Hazard, user: Person) => hazard.finder === user || hazard.RECTIFICATIONOR === user.USER_ID || accepts(hazard, user)

/** Whose hazards a list shows, by its selector. */
const selections: Record<string, (hazard: Hazard, user: Person) => boolean> = {
  1: toReview,
  2: toRectify,
  3: toAccept,
  4: (hazard, user) => hazard.state === '4' && concerns(hazard, user),
  5: (hazard, user) => stateOf(hazard) === '-1' && concerns(hazard, user),
  [-1]: hazard => hazard.state !== '0',
}
export const selected = (selector: string, user: Person) =>
  hazards.filter(hazard => hazard.finder.CORPINFO_ID === user.CORPINFO_ID && selections[selector]?.(hazard, user))

/** To rectify, overdue, to accept, accepted. */
export const hazardCounters = (user: Person) =>
  ({ dzg: selected('2', user).length, ycq: selected('5', user).length, dys: selected('3', user).length, yys: selected('4', user).length })

/** How many hazards these people have found, and how many of them are accepted. */
export function hazardsFound(by: (person: Person) => boolean) {
  const found = hazards.filter(({ finder }) => by(finder))
  return { hidden_count: found.length, rectify_count: found.filter(({ state }) => state === '4').length }
}

export function foundHazard(id = '', user: Person): Hazard {
  const hazard = hazards.find(({ HIDDEN_ID, finder }) => HIDDEN_ID === id && finder.CORPINFO_ID === user.CORPINFO_ID)
  if (!hazard) throw new Refusal('隐患不存在或已删除')
  return hazard
}

/** The hazard, if it waits for this step and for this user. */
export function waitingFor(step: 'rectify' | 'review' | 'accept', id: string | undefined, user: Person): Hazard {
  const hazard = foundHazard(id, user)
  if (!{ rectify: toRectify, review: toReview, accept: toAccept }[step](hazard, user)) throw new Refusal('该隐患已处理，或不由您处理')
  if (step === 'rectify' && isMajor(hazard) && !isConfirmed(hazard)) throw new Refusal('管理人员未确认该隐患')
  return hazard
}

/** Moves a rectified hazard on. */
export function passOnRectified(hazard: Hazard) {
  hazard.state = REVIEWED_OUTSIDE ? '3' : '2'
  if (REVIEWED_OUTSIDE && !hazard.acceptors.length) hazard.CHECKDEPT = SAFETY
}

/** Brings a report on its way: to whoever rectifies it, or on to acceptance when that has been done at once. */
export function passOnReported(hazard: Hazard) {
  hazard.state = '1'
  if (hazard.RECTIFICATIONTYPE !== '1') return
  Object.assign(hazard, { RECTIFICATIONOR: hazard.finder.USER_ID, RECTIFICATIONDEPT: hazard.finder.DEPARTMENT_ID, RECTIFICATIONTIME: hazard.CREATTIME })
  passOnRectified(hazard)
}

const pick = <F extends string>(fields: Record<string, string>, names: readonly F[]) =>
  Object.fromEntries(names.map(name => [name, fields[name] ?? ''])) as Record<F, string>

function checkReport(report: Report) {
  const { HIDDENDESCR, HIDDENPART, HIDDENLEVEL, HIDDENTYPE, RECTIFICATIONTYPE, RECTIFYDESCR, RECTIFICATIONOR, RECTIFICATIONDEADLINE } = report
  const rectification = RECTIFICATIONTYPE === '1' ? RECTIFYDESCR : RECTIFICATIONOR && RECTIFICATIONDEADLINE
  if (!HIDDENDESCR || !HIDDENPART || !HIDDENLEVEL || !HIDDENTYPE || !rectification) throw new Refusal('隐患信息不完整')
  if (RECTIFICATIONTYPE === '1' && isMajor(report)) throw new Refusal('重大隐患不能立即整改')
}

/** Writes a report: a new one, or another save of one that its reporter already has. */
export function saveReport(fields: Record<string, string>, SOURCE: Source, user: Person): Hazard {
  const report = pick(fields, reportFields)
  checkReport(report)
  // One check item has one hazard, however often its first save is repeated on a bad line.
  const known = fields.HIDDEN_ID ? foundHazard(fields.HIDDEN_ID, user)
    : fields.RECORDITEM_ID ? hazards.find(hazard => hazard.RECORDITEM_ID === fields.RECORDITEM_ID && hazard.finder === user) : undefined
  if (known && (known.taken || known.finder !== user)) throw new Refusal('该隐患已在处理中，不能再修改')

  const found = pick(fields, checkFields)
  const hazard: Hazard = known ?? {
    ...report, ...found, HIDDEN_ID: newId(), SOURCE, finder: user, CREATTIME: now(), state: '0', ISCONFIRM: '0', reported: Date.now(), acceptors: [], acceptances: [],
  }
  for (const name of checkFields) hazard[name] = found[name] || hazard[name]
  Object.assign(hazard, report)
  if (!known) hazards.unshift(hazard)
  if (SOURCE === '1') passOnReported(hazard)
  return hazard
}

const grades: Record<Grade, string> = { A: '重大风险', B: '较大风险', C: '一般风险', D: '低风险' }

function checkContext({ LISTMANAGER_ID, RISKITEM_ID }: Hazard) {
  const list = checklists.find(entry => entry.LISTMANAGER_ID === LISTMANAGER_ID)
  const part = list?.parts.find(({ items }) => items.some(item => item.LISTCHECKITEM_ID === RISKITEM_ID))
  const item = part?.items.find(({ LISTCHECKITEM_ID }) => LISTCHECKITEM_ID === RISKITEM_ID)
  return {
    LIST_NAME: list?.NAME ?? '', RISK_UNIT: part?.RISKUNITNAME ?? '', IDENTIFICATION: part?.PARTSNAME ?? '',
    RISK_DESCR: item?.RISK_DESCR ?? '', LEVEL: item ? grades[item.grade] : '',
  }
}

const wordName = (list: string, matches: (word: { BIANMA: string, DICTIONARIES_ID: string }) => boolean) => wordLists[list]?.find(matches)?.NAME ?? ''
const departmentName = (id?: string) => departments.find(department => department.id === id)?.name ?? ''
const personName = (id?: string) => people.find(({ USER_ID }) => USER_ID === id)?.NAME ?? ''

export const shownAcceptance = ({ by, ...acceptance }: Acceptance): Omit<Acceptance, 'by'> & { CHECKDEPTNAME: string, CHECKORNAME: string, cImgs: Attachment[] } =>
  ({ ...acceptance, CHECKDEPTNAME: by.DEPARTMENT_NAME, CHECKORNAME: by.NAME, cImgs: attachedTo(acceptance.HIDDENCHECK_ID, kinds.accepted) })

/** The hazard record as it travels, with the names that belong to its ids. */
export function shownHazard(hazard: Hazard) {
  const { finder, state: _, scheme: _scheme, acceptors: _acceptors, acceptances, taken: _taken, reported: _reported, ...record } = hazard
  const last = acceptances.at(-1)
  return {
    ...record, ...checkContext(hazard), STATE: stateOf(hazard), ISCONFIRM: isMajor(hazard) && isConfirmed(hazard) ? '1' : '0',
    HIDDENLEVELNAME: wordName(dictionaries.hazardLevel, ({ BIANMA }) => BIANMA === hazard.HIDDENLEVEL),
    HIDDEN_CATEGORY_NAME: wordName(dictionaries.hazardCategory, ({ DICTIONARIES_ID }) => DICTIONARIES_ID === hazard.HIDDEN_CATEGORY),
    CREATOR: finder.USER_ID, CREATORNAME: finder.NAME, HIDDENFINDDEPT: finder.DEPARTMENT_ID, HIDDENFINDDEPTNAME: finder.DEPARTMENT_NAME,
    RECTIFICATIONDEPTNAME: departmentName(hazard.RECTIFICATIONDEPT), RECTIFICATIONORNAME: personName(hazard.RECTIFICATIONOR),
    CHECKDEPTNAME: last?.by.DEPARTMENT_NAME ?? departmentName(hazard.CHECKDEPT),
    ...last && { CHECKDESCR: last.CHECKDESCR, CHECKTIME: last.CHECK_TIME, ISQUALIFIED: last.STATUS, CHECKOR: last.by.USER_ID, CHECKORNAME: last.by.NAME },
  }
}

/** Whether a list's search text and filters let a hazard through. */
export function passesFilters(hazard: Hazard, fields: Record<string, string>): boolean {
  const within = (department = '', chosen = '') => !chosen || departmentsWithin(chosen).includes(department)
  const day = hazard.CREATTIME.slice(0, 10)
  return hazard.HIDDENDESCR.includes((fields.HIDDENDESCR ?? '').trim())
    && (!fields.STATE || stateOf(hazard) === fields.STATE)
    && (!fields.HIDDENLEVEL || hazard.HIDDENLEVEL === fields.HIDDENLEVEL)
    && (!fields.STARTTIME || day >= fields.STARTTIME) && (!fields.ENDTIME || day <= fields.ENDTIME)
    && within(hazard.finder.DEPARTMENT_ID, fields.DEPARTMENT_ID) && within(hazard.RECTIFICATIONDEPT, fields.RECTIFICATIONDEPT)
}

export const daysAgo = (days: number) => timeText(new Date(Date.now() - days * 86_400_000))
