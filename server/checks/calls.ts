// The calls around a check: what is to be checked, saving results, finishing, and the check records.
import { attachedTo } from '../enterprise/attachments'
import { type Calls, Refusal } from '../http/call'
import './history'
import {
  checklistsOf, enterprisePosition, finishedRecords, foundRecord, functions, hazardOf, isCheckedNow, isDone, isOf, ITEM_PHOTO, itemsOf, known, newRecord,
  openHazards, openRecord, periodName, periodOf, resultOf, SIGNATURE, typeName,
} from './record'
import { type Checklist, checklists, type Grade } from './samples'
import { people } from '../enterprise/people'
import { hazards, passOnReported } from '../hazards/record'

const countGrade = (list: Checklist, grade: Grade) => itemsOf(list).filter(item => item.grade === grade).length

/**
 * The fields that checkList and recordList have in common. Both spread this first and then add
 * their own dates and counts.
 */
const listed = (list: Checklist) => ({
  LISTMANAGER_ID: list.LISTMANAGER_ID, NAME: list.NAME, USER_ID: list.owner.USER_ID, USER_NAME: list.owner.NAME,
  TYPENAME: typeName(list), PERIODNAME: periodName(list), BAO_BAO_TYPE: list.isPackage ? '1' : '0',
})

/**
 * Takes the words first and the text after, so one search can be tried on several texts. Only the
 * words are trimmed. Missing or blank words match every text, so an unused search field filters
 * nothing out.
 */
const hasWords = (words = '') => (text: string) => text.includes(words.trim())

export const calls: Calls = {
  'app/corpfunc/findByKey': ({ fields }) => ({ pd: functions.includes(fields.FKEY ?? '') ? { CORPFUNC_ID: `function-${fields.FKEY}` } : null }),

  'app/listmanager/checkList': ({ fields, user }) => ({
    varList: checklistsOf(user).filter(isOf(fields.SUB_DEPARTMENT_IDS)).map(list => {
      const [START_DATE, END_DATE] = periodOf(list).map(time => time.slice(0, 10))
      return {
        ...listed(list), START_DATE, END_DATE, count: itemsOf(list).length, checkCount: Number(isCheckedNow(list)),
        ACOUNT: countGrade(list, 'A'), BCOUNT: countGrade(list, 'B'), CCOUNT: countGrade(list, 'C'), DCOUNT: countGrade(list, 'D'),
      }
    }),
  }),

  'app/listmanager/checkListIndex'({ user }) {
    // Both numbers come from checklistsOf, so they add up to the number of rows that checkList
    // gives when no department is chosen.
    const done = checklistsOf(user).filter(isCheckedNow).length
    return { yjcNum: done, wjcNum: checklistsOf(user).length - done }
  },

  'app/listmanager/getRisk'({ fields, user }) {
    const list = known(fields.LISTMANAGER_ID, user)
    // Looks only and creates nothing. Before the first goCheck there is no record, and the set
    // below is then empty, so each part counts 0 items done.
    const record = openRecord(list, user)
    const done = new Set(record?.items.filter(isDone).map(({ LISTCHECKITEM_ID }) => LISTCHECKITEM_ID))
    return {
      varList: list.parts.map(({ items, ...part }) => ({ ...part, RISK_COUNT: items.length })),
      CHECKRECORD_ID: record?.positions.length ? record.CHECKRECORD_ID : '',
      checkmap: Object.fromEntries(list.parts.map(part => [part.IDENTIFICATIONPARTS_ID, part.items.filter(item => done.has(item.LISTCHECKITEM_ID)).length])),
    }
  },

  'app/listmanager/goCheck'({ fields, user }) {
    const list = known(fields.LISTMANAGER_ID, user)
    const part = list.parts.find(({ IDENTIFICATIONPARTS_ID }) => IDENTIFICATIONPARTS_ID === fields.IDENTIFICATIONPARTS_ID)
    if (!part) throw new Refusal('该清单中不含此部位')
    // The first goCheck makes a record for the whole checklist, not just for this part. Later
    // calls, for this or another part, find the same record, so the ids on which photos and
    // hazards hang stay the same.
    const { items } = openRecord(list, user) ?? newRecord(list, user)
    // The record's items were made by itemsOf, part by part in the order of the list. Filtering
    // keeps that order, so found[index] below belongs to part.items[index]. Sorting either side
    // would put a RECORDITEM_ID on the wrong item.
    const found = items.filter(item => part.items.some(({ LISTCHECKITEM_ID }) => LISTCHECKITEM_ID === item.LISTCHECKITEM_ID))
    return {
      varList: part.items.map(({ grade: _, ...item }, index) => {
        const { RECORDITEM_ID } = found[index]!
        // A hazard that was saved before its item is not lost with the page.
        const hazard = hazardOf(found[index]!)
        // Without a hazard the last spread adds nothing. With one, the item comes back as failed
        // even if no result has been saved for it.
        return {
          ...item, RECORDITEM_ID, LISTMANAGER_ID: list.LISTMANAGER_ID, RISKUNIT_ID: part.RISKUNIT_ID, RISKUNITNAME: part.RISKUNITNAME,
          HASHIDDEN: openHazards(item.LISTCHECKITEM_ID), ...hazard && { ISNORMAL: 1, HIDDEN_ID: hazard.HIDDEN_ID },
        }
      }),
      records: found.filter(isDone).map(item => (
        { LISTCHECKITEM_ID: item.LISTCHECKITEM_ID, RECORDITEM_ID: item.RECORDITEM_ID, ISNORMAL: resultOf(item), HIDDEN_ID: hazardOf(item)?.HIDDEN_ID })),
    }
  },

  'app/checkrecord/add'({ fields, user }) {
    // A page may still hold the id of a check that has since been finished. Then there is either
    // no open record or a newer one with another id, and both are refused, so old results don't
    // land in a new check.
    const record = openRecord(known(fields.LISTMANAGER_ID, user), user)
    if (!record || (fields.CHECKRECORD_ID && fields.CHECKRECORD_ID !== record.CHECKRECORD_ID)) throw new Refusal('该检查已完成')
    const sent = JSON.parse(fields.ITEMS || '[]') as { RECORDITEM_ID: string, ISNORMAL?: number | string }[]
    // Looks at all results before the loop below writes any of them. A refusal at the third item
    // therefore leaves the first two unchanged too.
    const results = sent.map(({ RECORDITEM_ID, ISNORMAL }) => {
      const item = record.items.find(entry => entry.RECORDITEM_ID === RECORDITEM_ID)
      if (!item) throw new Refusal('检查项不属于该清单')
      if (String(ISNORMAL) === '1' && !hazardOf(item)) throw new Refusal('不合格项没有登记隐患')
      // The app may send the number 0 or the text "0"; both are kept as text. A missing result
      // must stay undefined, because String would turn it into the word "undefined", which isDone
      // would take for a result.
      return { item, ISNORMAL: ISNORMAL === undefined ? undefined : String(ISNORMAL) }
    })
    // An item saved without a result counts as done only while an earlier hazard is still open
    // there; see isDone.
    for (const { item, ISNORMAL } of results) Object.assign(item, { saved: true, ISNORMAL })
    // Each save adds one position, also when no items were sent. From the first one on, getRisk
    // gives out the CHECKRECORD_ID.
    record.positions.push({ LONGITUDE: fields.LONGITUDE ?? '', LATITUDE: fields.LATITUDE ?? '' })
  },

  'app/checkrecord/finish'({ fields, user }) {
    const record = foundRecord(fields.CHECKRECORD_ID)
    if (record.user !== user) throw new Refusal('该检查由他人进行')
    if (record.finished) throw new Refusal('该检查已完成')
    // isDone is asked again here rather than remembered, since a hazard that was dealt with in the
    // meantime can make an item without a result undone.
    if (!record.items.every(isDone)) throw new Refusal('清单未全部检查,无法提交')
    // Ids that belong to nobody are dropped, so a list of unknown ids is refused just like an
    // empty one.
    const checkers = (JSON.parse(fields.OTHER || '[]') as { USER_ID: string }[]).map(({ USER_ID }) => people.find(person => person.USER_ID === USER_ID)?.NAME).filter(Boolean)
    if (!checkers.length) throw new Refusal('缺少检查人')
    // This closes the check: openRecord no longer finds it, and the next goCheck on the list
    // starts a new record.
    record.finished = { CHECK_TIME: fields.CHECK_TIME ?? '', DESCR: fields.DESCR ?? '', USERS: checkers.join(',') }
    for (const hazard of hazards) {
      // A hazard need not hang on an item. One with SOURCE 3 belongs to this check if the same
      // user found it with the same checklist.
      const isOther = hazard.SOURCE === '3' && hazard.LISTMANAGER_ID === record.list.LISTMANAGER_ID && hazard.finder === user
      if (hazard.state !== '0' || !(isOther || record.items.some(({ RECORDITEM_ID }) => RECORDITEM_ID === hazard.RECORDITEM_ID))) continue
      // Set before the hazard is passed on, so that it already carries its check by then.
      hazard.CHECKRECORD_ID = record.CHECKRECORD_ID
      passOnReported(hazard)
    }
  },

  'app/listmanager/recordList': ({ fields }) => ({
    page: { totalPage: 1 },
    varList: checklists.filter(isOf(fields.DEPARTMENT_ID)).filter(({ NAME, owner, type, period }) =>
      hasWords(fields.KEYWORDS)(NAME)
      && (!fields.CHECK_USER_ID || owner.USER_ID === fields.CHECK_USER_ID)
      && (!fields.TYPE || type === fields.TYPE) && (!fields.PERIOD || period === fields.PERIOD),
    ).map(list => {
      // STARTTIME is compared with the whole time, ENDTIME with the date alone. Otherwise a check
      // at 18:00 on the last day would sort after the bare date and be left out.
      const within = (time: string) => (!fields.STARTTIME || time >= fields.STARTTIME) && (!fields.ENDTIME || time.slice(0, 10) <= fields.ENDTIME)
      return {
        ...listed(list), DEPARTMENT_NAME: list.owner.DEPARTMENT_NAME, POST_NAME: list.owner.POST_NAME,
        count: finishedRecords(list).filter(({ finished }) => within(finished!.CHECK_TIME)).length,
        overTimeCount: list.missed.filter(ago => within(periodOf(list, ago)[0])).length,
      }
    }),
  }),

  'app/checkrecord/list'({ fields }) {
    // Asked without a user, so the records of other people's checklists can be opened too.
    const list = known(fields.LISTMANAGER_ID)
    const common = { LIST_NAME: list.NAME, PRINCIPALNAME: list.owner.NAME }
    const periods = (period: [string, string]) => ({ DATESTART: period[0], DATEEND: period[1] })
    const checked = finishedRecords(list).map(({ CHECKRECORD_ID, finished }) => {
      // Goes back period by period and takes the first that began no later than the check. For a
      // check made last week on a weekly list, step 0 starts too late and step 1 fits, so ago is
      // 1.
      const ago = [...Array(60).keys()].find(back => periodOf(list, back)[0] <= finished!.CHECK_TIME) ?? 0
      return { ...common, ...periods(periodOf(list, ago)), CHECKRECORD_ID, TYPE: 1, CHECK_USERS: finished!.USERS, CHECK_TIME: finished!.CHECK_TIME }
    })
    const missed = list.missed.map(ago => ({ ...common, ...periods(periodOf(list, ago)), TYPE: 0 }))
    // Latest period first. The sort is stable, so within one period the checks made stand before a
    // missed one.
    const rows = [...checked, ...missed].sort((a, b) => b.DATESTART.localeCompare(a.DATESTART))
    return {
      varList: rows.filter(row => hasWords(fields.KEYWORDS)(`${row.LIST_NAME} ${row.PRINCIPALNAME}`)),
      ls: { NAME: list.NAME, USER_NAME: list.owner.NAME, TYPENAME: typeName(list), PERIODNAME: periodName(list) },
    }
  },

  'app/checkrecord/goEdit'({ fields }) {
    const { CHECKRECORD_ID, list, items, finished } = foundRecord(fields.CHECKRECORD_ID)
    const [START_DATE, END_DATE] = periodOf(list).map(time => time.slice(0, 10))
    // A record's items hold only ids, so the wording is looked up in the checklist.
    const contents = new Map(itemsOf(list).map(({ LISTCHECKITEM_ID, CHECK_CONTENT }) => [LISTCHECKITEM_ID, CHECK_CONTENT]))
    return {
      varList: items.map(item => ({
        CHECK_CONTENT: contents.get(item.LISTCHECKITEM_ID), ISNORMAL: resultOf(item), RECORDITEM_ID: item.RECORDITEM_ID,
        IMGCOUNT: attachedTo(item.RECORDITEM_ID, ITEM_PHOTO).length, HIDDEN_ID: hazardOf(item)?.HIDDEN_ID ?? '',
      })),
      pd: {
        LIST_NAME: list.NAME, SCREENTYPENAME: list.isPackage ? '包保责任清单' : '隐患排查清单', ...finished, TYPENAME: typeName(list), PERIODNAME: periodName(list),
        DEPARTMENT_NAME: list.owner.DEPARTMENT_NAME, POST_NAME: list.owner.POST_NAME, START_DATE, END_DATE,
      },
      qianming: attachedTo(CHECKRECORD_ID, SIGNATURE),
    }
  },

  'app/checkrecord/goMap'({ fields }) {
    // The place of the first save goes out apart from the later ones. A check without any saves
    // gives an empty object and an empty list.
    const [first = {}, ...later] = foundRecord(fields.CHECKRECORD_ID).positions
    return { cinfo: enterprisePosition, checkrecord: first, varList: later }
  },
}
