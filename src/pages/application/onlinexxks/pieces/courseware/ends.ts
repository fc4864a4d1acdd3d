// The end of a film or a document: it has to count, once, whatever becomes of the line and of the page.
import { shallowRef } from 'vue'
import { store, type User } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { NotDone, post, Refused } from '@/kit/request'
import type { StudyTask } from './course'
import { inTurn, keyOf, save, savePosition, silent, type Studied, type StudyRecord, untilAnswered } from './records'

/** How long a broken line may last until the user is told that something waits for it. */
const LATE = 10_000

/** What the server has counted last, for whichever page shows that courseware by then. */
export const counted = shallowRef<Studied & { key: string }>()

interface End {
  studied: StudyRecord
  STAGESTUDENTRELATION_ID: string
  name?: string
  /** How often the user had come to it. */
  before: number
}

/** What the server has counted of an end whose answer got lost. */
async function countedEnd({ studied, STAGESTUDENTRELATION_ID, before }: End, user?: User): Promise<{ pd: Studied } | undefined> {
  const { pd } = await post<{ pd: StudyTask }>('app/stagestudentrelation/getMyTask', { STAGESTUDENTRELATION_ID }, { ...silent, identity: user })
  const row = [...pd?.VIDEOLIST ?? [], ...pd?.DATALIST ?? []]
    .find(({ COURSEWAREID, CURRICULUMID }) => COURSEWAREID === studied.VIDEOCOURSEWARE_ID && CURRICULUMID === studied.CURRICULUM_ID)
  if (Number(row?.PLAYCOUNT) > before) return { pd: { COMPLETE_COURSEWARE: pd!.COMPLETE_COURSEWARE, PLAYCOUNT: row!.PLAYCOUNT } }
}

/** Tells after a while that a record still waits for the line, and takes that back once the returned function is called. */
function remind(isHere: () => boolean): () => void {
  let close = () => {}
  const message = '网络连接失败，学习记录还没有保存。请不要关闭应用，网络恢复后会自动提交。'
  const whenClosed = (act: () => void) => {
    close = act
    return () => { close = () => {} }
  }
  const late = setTimeout(() => { if (isHere()) void dialog.open({ message, cancel: false, page: { whenClosed } }) }, LATE)
  return () => {
    clearTimeout(late)
    close()
  }
}

/** False when the user gives up an end that isn't accepted. */
export async function saveEnd(end: End, user?: User): Promise<boolean> {
  const { studied, name } = end
  const isHere = () => store.loginUserId === user?.USER_ID
  const isFilm = studied.TYPE === 1
  let mayHaveArrived = false

  async function attempt() {
    const found = mayHaveArrived ? await countedEnd(end, user) : undefined
    mayHaveArrived = true
    // A film that has been seen begins anew.
    const { pd } = found ?? await save(isFilm ? { ...studied, RESOURCETIME: 0 } : studied, user).catch((error: unknown) => {
      mayHaveArrived = !(error instanceof Refused)
      throw error
    })
    counted.value = { PLAYCOUNT: end.before + 1, ...pd, key: keyOf(studied, user) }
  }

  // It may have to wait for a position of the same film, which the line holds up.
  let arrived = remind(isHere)

  const isAccepted = await inTurn(keyOf(studied, user), studied, async () => {
    for (;;) {
      try {
        await untilAnswered(attempt).finally(arrived)
        return true
      } catch (error) {
        if (!(error instanceof NotDone)) throw error
        const message = `学习记录没有提交成功\n${error.message}`
        // The question may come just as the back key is pressed: only its own button gives up.
        if (!isHere() || await dialog.open({ title: name, message, confirm: '重新提交', cancel: '放弃' }) === 'cancel') return false
        arrived = remind(isHere)
      }
    }
  })
  // One whose end doesn't count stays there: the next try is only a moment away.
  if (!isAccepted && isFilm) savePosition({ ...studied, IS_END: 0 }, user)
  return isAccepted
}
