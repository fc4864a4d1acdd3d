// Saves a hazard report: the record first, then each file. A second try sends only what is missing or has changed.
import { store, type User } from '@/common/tool'
import { usePage } from '@/kit/pages'
import type { Fields } from '@/kit/request'
import { filesOf, type Picture } from '../media/pictures'
import { here } from '../saving/here'
import { useSaving } from '../saving/useSaving'
import { fileKinds } from './hazard'
import { isAtOnce, type Report, type ReportKind } from './reports'

interface ReportFiles { photos: readonly Picture[], videos: readonly Picture[], rectified: readonly Picture[] }
type Place = Awaited<ReturnType<typeof here>>

const reportFields = (kind: ReportKind, report: Report, place: Place, user: User, links: Fields): Fields => ({
  SOURCE: kind.SOURCE, AI_FLAG: report.AI_FLAG, HIDDENDESCR: report.HIDDENDESCR, LEGALBASIS: report.LEGALBASIS, HIDDENPART: report.HIDDENPART, ...place,
  RECTIFYDESCR: isAtOnce(report) ? report.RECTIFYDESCR : '', RECTIFICATIONDEADLINE: report.RECTIFICATIONDEADLINE, RECTIFICATIONTYPE: report.RECTIFICATIONTYPE,
  RECTIFICATIONOR: report.RECTIFICATIONOR, HIDDENTYPE: report.HIDDENTYPE.join(','), HIDDENLEVEL: report.HIDDENLEVEL, RECTIFICATIONDEPT: report.RECTIFICATIONDEPT,
  HIDDENFINDDEPT: user.DEPARTMENT_ID, CREATOR: user.USER_ID, HIDDENTYPE_NAME: report.HIDDENTYPE_NAME,
  HIDDENTYPE1: report.HIDDENTYPE[0], HIDDENTYPE2: report.HIDDENTYPE[1], HIDDENTYPE3: report.HIDDENTYPE[2], ...links, ...kind.own(report),
})

export function useReportSaving(kind: ReportKind, links: Fields, stored: string) {
  const page = usePage()
  const { add, put, sendFiles, submit } = useSaving(kind.ending)
  const user = store.loginUser!
  let place: Place | undefined

  /** Resolves once the record and all its files have arrived. */
  return (report: Report, { photos, videos, rectified }: ReportFiles) => submit(async () => {
    place ??= await here()
    const fields = reportFields(kind, report, place, user, links)
    const write = (HIDDEN_ID: string) => ({ path: HIDDEN_ID ? kind.edit : kind.add, fields: { HIDDEN_ID, ...fields } })

    if (stored) await put(write(stored))
    const id = stored || await add(write(''), kind.alike, { idOf: ({ pd }) => pd?.HIDDEN_ID, mend: found => put(write(found)) })
    // A check item counts as failed from now on, though photos may still be missing.
    page.answer(id)
    await sendFiles([...filesOf(id, fileKinds.hazard, [...photos, ...videos]), ...filesOf(id, fileKinds.rectified, isAtOnce(report) ? rectified : [])])
  })
}
