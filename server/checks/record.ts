// The enterprise's checks: the one that a user has open, the finished ones, and what counts as done.
import { dictionaries } from '../../src/common/settings'
import { newId, Refusal } from '../http/call'
import { type Checklist, checklists, nameOf } from './samples'
import { departmentsWithin, type Person } from '../enterprise/people'
import { periodAgo } from '../enterprise/periods'
import { hazards } from '../hazards/record'

/** In BD-09 degrees, as everything on the server. */
interface Position { LONGITUDE: string, LATITUDE: string }

/** A check item within one check; photos and hazards hang on its id, also before its result is saved. */
interface RecordItem { RECORDITEM_ID: string, LISTCHECKITEM_ID: string, saved: boolean, ISNORMAL?: string }

interface CheckRecord {
  CHECKRECORD_ID: string
  list: Checklist
  user: Person
  items: RecordItem[]
  /** Where results were saved; none before the first time. */
  positions: Position[]
  finished?: { CHECK_TIME: string, DESCR: string, USERS: string }
}

export const ITEM_PHOTO = 14
export const SIGNATURE = 13
/** Functions that the enterprise has switched on; "examine" lets people check their own checklists only. */
export const functions = ['examine']
export const enterprisePosition: Position = { LONGITUDE: '118.7917', LATITUDE: '32.0668' }

export const records: CheckRecord[] = []

export const typeName = (list: Checklist) => nameOf(dictionaries.checklistType, list.type)
export const periodName = (list: Checklist) => nameOf(dictionaries.checkPeriod, list.period)
/** First and last second of the period that lies so many periods back. */
export const periodOf = (list: Checklist, ago = 0) => periodAgo(periodName(list), ago)

export const itemsOf = (list: Checklist) => list.parts.flatMap(part => part.items.map(item => ({ ...item, part })))

export function newRecord(list: Checklist, user: Person): CheckRecord {
  const items = itemsOf(list).map(({ LISTCHECKITEM_ID }) => ({ RECORDITEM_ID: newId(), LISTCHECKITEM_ID, saved: false }))
  const record = { CHECKRECORD_ID: newId(), list, user, items, positions: [] }
  records.push(record)
  return record
}

/** Hazards found at this item in earlier checks and not yet dealt with: until then there is nothing to judge. */
export const openHazards = (LISTCHECKITEM_ID: string) =>
  hazards.filter(({ RISKITEM_ID, state }) => RISKITEM_ID === LISTCHECKITEM_ID && ['1', '2', '3'].includes(state)).length
export const hazardOf = ({ RECORDITEM_ID }: RecordItem) => hazards.find(hazard => hazard.RECORDITEM_ID === RECORDITEM_ID)
/** Whoever has reported a hazard at an item has failed it, whatever he had saved before. */
export const resultOf = (item: RecordItem) => (hazardOf(item) ? '1' : item.ISNORMAL)
/** A result whose hazard has been deleted is none. */
export const isDone = (item: RecordItem) => item.saved && (item.ISNORMAL !== undefined || openHazards(item.LISTCHECKITEM_ID) > 0)

export const openRecord = (list: Checklist, user: Person) => records.find(record => record.list === list && record.user === user && !record.finished)
export const finishedRecords = (list: Checklist) => records.filter(record => record.list === list && record.finished)

export function isCheckedNow(list: Checklist) {
  const [start, end] = periodOf(list)
  return finishedRecords(list).some(({ finished }) => finished!.CHECK_TIME >= start && finished!.CHECK_TIME <= end)
}

/** The checklists that a user sees: his own first, then those of his department and the ones below it. */
export function checklistsOf(user: Person): Checklist[] {
  const own = checklists.filter(({ owner }) => owner === user)
  const around = departmentsWithin(user.DEPARTMENT_ID)
  const others = checklists.filter(({ owner }) => owner !== user && (user.ISMAIN === '1' || around.includes(owner.DEPARTMENT_ID)))
  return [...own, ...others]
}

export const isOf = (departmentId = '') => ({ owner }: Checklist) => !departmentId || departmentsWithin(departmentId).includes(owner.DEPARTMENT_ID)

/** How many of the user's own checklists are still to be checked. */
export const checksToDo = (user: Person) => checklists.filter(list => list.owner === user && !isCheckedNow(list)).length
/** How many checks someone of these people has made. */
export const checksMade = (by: (person: Person) => boolean) => records.filter(({ user, finished }) => finished && by(user)).length

export function known(id = '', user?: Person): Checklist {
  const list = checklists.find(({ LISTMANAGER_ID }) => LISTMANAGER_ID === id)
  if (!list) throw new Refusal('清单不存在或已停用')
  if (user && functions.includes('examine') && list.owner !== user) throw new Refusal('仅允许检查本人清单')
  return list
}

export function foundRecord(id = ''): CheckRecord {
  const record = records.find(({ CHECKRECORD_ID }) => CHECKRECORD_ID === id)
  if (!record) throw new Refusal('检查记录不存在')
  return record
}
