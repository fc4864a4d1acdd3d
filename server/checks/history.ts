// Sample checks of earlier periods, so that the check records have something to show.
import { attach } from '../enterprise/attachments'
import { drawing } from '../enterprise/sampleFiles'
import { signature } from '../enterprise/signatures'
import { timeOf } from '../../src/common/times'
import { timeText } from '../http/call'
import { enterprisePosition, ITEM_PHOTO, newRecord, periodOf, records, SIGNATURE } from './record'
import { type Checklist, checklists } from './samples'
import { hazards } from '../hazards/record'
import '../hazards/samples'
import gauge from '../samples/gauge.svg?raw'

function finishedRecord(list: Checklist, ago: number) {
  const record = newRecord(list, list.owner)
  const start = timeOf(periodOf(list, ago)[0])
  // 9.4 hours after the start of the period is 9 hours 24 minutes. If the current period is
  // younger than that, the present moment is taken, so no check lies in the future.
  const time = new Date(Math.min(start + 9.4 * 3_600_000, Date.now()))
  for (const [index, item] of record.items.entries()) Object.assign(item, { saved: true, ISNORMAL: index === record.items.length - 1 ? '2' : '0' })
  record.positions = [enterprisePosition, { LONGITUDE: '118.7994', LATITUDE: '32.0701' }]
  record.finished = { CHECK_TIME: timeText(time), DESCR: '', USERS: `${list.owner.NAME},赵静怡` }
  // The second last item gets the photo, so each checklist with a history needs at least two
  // items.
  attach(record.items.at(-2)!.RECORDITEM_ID, ITEM_PHOTO, drawing('gauge', gauge))
  attach(record.CHECKRECORD_ID, SIGNATURE, signature(list.owner.NAME))
}

// Must run before the loop below, which looks for these records. The samples name their periods
// from the latest back, so the latest check of a list comes first in records, and find picks it.
for (const list of checklists) list.checked.forEach(ago => finishedRecord(list, ago))

// What the samples say was found with a checklist, was found in its latest check.
for (const hazard of hazards) {
  const record = records.find(({ list }) => list.LISTMANAGER_ID === hazard.LISTMANAGER_ID)
  const item = record?.items.find(({ LISTCHECKITEM_ID }) => LISTCHECKITEM_ID === hazard.RISKITEM_ID)
  if (record) hazard.CHECKRECORD_ID = record.CHECKRECORD_ID
  if (item) {
    item.ISNORMAL = '1'
    // From here on hazardOf finds the hazard by this id, and resultOf gives the item as failed.
    hazard.RECORDITEM_ID = item.RECORDITEM_ID
  }
}
