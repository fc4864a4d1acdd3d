// Saves a hazard report: the record first, then each file. A second try sends only what is missing or has changed.
import { store, type User } from '@/common/tool'
import { usePage } from '@/kit/pages'
import type { Fields, Server } from '@/kit/request'
import { createdSinceNow } from '@/kit/serverTime'
import { filesOf, type Picture } from '../media/pictures'
import type { here } from '../saving/here'
import { onSave } from '../saving/onSave'
import { useSaving } from '../saving/useSaving'
import { fileKinds } from './hazard'
import { isAtOnce, type Report, type ReportKind } from './reports'

interface ReportFiles { photos: readonly Picture[], videos: readonly Picture[], rectified: readonly Picture[] }
type Place = Awaited<ReturnType<typeof here>>
/** What the server answers to a new report. */
interface Reported { pd: { HIDDEN_ID: string } }

/**
 * Later spreads win: `links` can replace the fields before it, and `kind.own` can replace those of
 * both. The types go out joined and one by one, so ['a', 'b'] gives 'a,b', then 'a', 'b' and
 * undefined.
 */
const reportFields = (kind: ReportKind, report: Report, place: Place, user: User, links: Fields): Fields => ({
  SOURCE: kind.SOURCE, AI_FLAG: report.AI_FLAG, HIDDENDESCR: report.HIDDENDESCR, LEGALBASIS: report.LEGALBASIS, HIDDENPART: report.HIDDENPART, ...place,
  RECTIFYDESCR: isAtOnce(report) ? report.RECTIFYDESCR : '', RECTIFICATIONDEADLINE: report.RECTIFICATIONDEADLINE, RECTIFICATIONTYPE: report.RECTIFICATIONTYPE,
  RECTIFICATIONOR: report.RECTIFICATIONOR, HIDDENTYPE: report.HIDDENTYPE.join(','), HIDDENLEVEL: report.HIDDENLEVEL, RECTIFICATIONDEPT: report.RECTIFICATIONDEPT,
  HIDDENFINDDEPT: user.DEPARTMENT_ID, CREATOR: user.USER_ID, HIDDENTYPE_NAME: report.HIDDENTYPE_NAME,
  HIDDENTYPE1: report.HIDDENTYPE[0], HIDDENTYPE2: report.HIDDENTYPE[1], HIDDENTYPE3: report.HIDDENTYPE[2], ...links, ...kind.own(report),
})

export function useReportSaving(kind: ReportKind, links: Fields, stored: string) {
  const page = usePage()
  const { writeOnce, overwrite, here, submit } = useSaving(kind.ending)
  const user = store.loginUser!
  // Kept outside the submission, so a second try sends the same place as the first.
  let place: Place | undefined
  const isNew = createdSinceNow()
  // A check item counts as failed from now on, though photos may still be missing.
  onSave({ saved: (_, reply) => page.answer(stored || (reply as Reported).pd.HIDDEN_ID) })

  // Wraps the found id like the server's reply, so the callbacks given to `writeOnce` can read
  // either. Undefined means that no such report was found.
  async function arrived(server: Server, sent: Fields): Promise<Reported | undefined> {
    const HIDDEN_ID = await kind.find(server, sent, isNew)
    return HIDDEN_ID ? { pd: { HIDDEN_ID } } : undefined
  }

  /** Resolves once the record and all its files have arrived. */
  return (report: Report, { photos, videos, rectified }: ReportFiles) => submit(async () => {
    // If `here` fails, nothing is assigned and the next try asks again.
    place ??= await here()
    // Built anew on each try, so what the user has changed in between is sent too.
    const fields = reportFields(kind, report, place, user, links)
    // The id picks the path: none adds, any other edits. `fields` is spread after it and must not
    // bring a HIDDEN_ID of its own.
    const write = (HIDDEN_ID = '') => ({ path: HIDDEN_ID ? kind.edit : kind.add, fields: { HIDDEN_ID, ...fields } })
    // Photos of the rectification go along under the same condition as its description, so one
    // never arrives without the other being allowed.
    const files = (id = '') => [...filesOf(id, fileKinds.hazard, [...photos, ...videos]), ...filesOf(id, fileKinds.rectified, isAtOnce(report) ? rectified : [])]

    if (stored) return overwrite(write(stored), files(stored))
    // A new report's id is known only from the reply, so the files and a later edit are given as
    // functions of it.
    await writeOnce<Reported>(write(), arrived, { idOf: ({ pd }) => pd?.HIDDEN_ID, edit: ({ pd }) => write(pd?.HIDDEN_ID), files: ({ pd }) => files(pd?.HIDDEN_ID) })
  })
}
