// Saves a hazard report: the record first, then each file. A second try sends only what is missing or has changed.
import { store } from '@/common/tool'
import { type Fields, useServer } from '@/kit/request'
import { here } from '../saving/here'
import { filesOf, type Picture, useSaving } from '../media/pictures'
import { fileKinds } from './hazard'
import { isAtOnce, type Report, type ReportKind } from './reports'

export interface ReportFiles { photos: readonly Picture[], videos: readonly Picture[], rectified: readonly Picture[] }
type Place = Awaited<ReturnType<typeof here>>

const reportFields = (kind: ReportKind, report: Report, place: Place, links: Fields): Fields => ({
  SOURCE: kind.SOURCE, AI_FLAG: report.AI_FLAG, HIDDENDESCR: report.HIDDENDESCR, LEGALBASIS: report.LEGALBASIS, HIDDENPART: report.HIDDENPART, ...place,
  RECTIFYDESCR: isAtOnce(report) ? report.RECTIFYDESCR : '', RECTIFICATIONDEADLINE: report.RECTIFICATIONDEADLINE, RECTIFICATIONTYPE: report.RECTIFICATIONTYPE,
  RECTIFICATIONOR: report.RECTIFICATIONOR, HIDDENTYPE: report.HIDDENTYPE.join(','), HIDDENLEVEL: report.HIDDENLEVEL, RECTIFICATIONDEPT: report.RECTIFICATIONDEPT,
  HIDDENFINDDEPT: store.deptId, CREATOR: store.loginUserId, HIDDENTYPE_NAME: report.HIDDENTYPE_NAME,
  HIDDENTYPE1: report.HIDDENTYPE[0], HIDDENTYPE2: report.HIDDENTYPE[1], HIDDENTYPE3: report.HIDDENTYPE[2], ...links, ...kind.own(report),
})

/** Hazards that this phone has seen on the server. Another one with the same words is another hazard. */
export const seen = new Set<string | undefined>()

/** `written` runs once the record has arrived, before its files. */
export function useReportSaving(kind: ReportKind, links: Fields, written: (HIDDEN_ID: string) => void) {
  const { post } = useServer()
  const { once, sendFiles } = useSaving()
  let place: Place | undefined
  /** What was sent last, and what the server is known to hold. */
  let sent: Fields = {}
  let held = ''

  /** Resolves once the record and all its files have arrived. */
  return async function save(report: Report, { photos, videos, rectified }: ReportFiles): Promise<void> {
    place ??= await here()
    const fields = reportFields(kind, report, place, links)

    async function write() {
      sent = fields
      const { pd } = await post<{ pd: { HIDDEN_ID: string } }>(
        report.HIDDEN_ID ? kind.edit : kind.add, { HIDDEN_ID: report.HIDDEN_ID, ...fields }, { loading: '请稍候' })
      held = JSON.stringify(fields)
      return pd?.HIDDEN_ID ?? report.HIDDEN_ID
    }
    async function find() {
      if (report.HIDDEN_ID) return
      const found = (await kind.find?.(post, sent))?.find(({ HIDDEN_ID }) => !seen.has(HIDDEN_ID))?.HIDDEN_ID
      if (found) held = JSON.stringify(sent)
      return found
    }

    const id = await once(write, find) ?? ''
    report.HIDDEN_ID = id
    seen.add(id)
    written(id)
    if (held !== JSON.stringify(fields)) await write()
    await sendFiles([...filesOf(id, fileKinds.hazard, [...photos, ...videos]), ...filesOf(id, fileKinds.rectified, isAtOnce(report) ? rectified : [])])
  }
}
