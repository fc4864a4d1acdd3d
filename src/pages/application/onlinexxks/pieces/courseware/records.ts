// What has been studied, on its way to the server: in order, and again until it arrives. A broken line takes nothing from what
// somebody has watched, also after he has left the page.
import { store } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { type Fields, post, Undelivered, write } from '@/kit/request'
import type { StudyTask } from './course'

const PAUSE = 5000
/** How long a broken line may last until the user is told that something waits for it. */
const LATE = 10_000
const silent = { refused: '', undelivered: '' }
let last: Promise<unknown> = Promise.resolve()

/** `arrived` reads from the server whether an earlier try has been counted, and what its answer would have held. */
export function record<R>(path: string, fields: Fields, arrived?: () => Promise<R | undefined>): Promise<R | undefined> {
  const user = store.loginUserId
  const turn = last.then(async () => {
    // The next one to sign in on this phone has not watched it.
    for (let again = false; user === store.loginUserId; again = true) {
      try {
        const counted = again ? await arrived?.() : undefined
        return counted ?? (await write<{ pd: R }>(path, fields, silent)).pd
      } catch (error) {
        if (!(error instanceof Undelivered)) throw error
        await new Promise(resolve => setTimeout(resolve, PAUSE))
      }
    }
  })
  last = turn.catch(() => {})
  return turn
}

export interface StudyRecord {
  CURRICULUM_ID: string
  VIDEOCOURSEWARE_ID: string
  /** Where the film stands, in seconds. */
  RESOURCETIME: number | string
  STUDYTASK_ID: string
  IS_END: 0 | 1
  /** A film or a document. */
  TYPE: 1 | 2
}
export interface Studied { COMPLETE_COURSEWARE: string | number, PLAYCOUNT: string | number }

const unsent = new Set<StudyRecord>()

/** The position of a film that the server doesn't know yet. */
export const unsentPosition = (task: string, courseware: string) =>
  [...unsent].filter(({ STUDYTASK_ID, VIDEOCOURSEWARE_ID }) => STUDYTASK_ID === task && VIDEOCOURSEWARE_ID === courseware).at(-1)?.RESOURCETIME

export async function saveStudy(studied: StudyRecord, arrived?: () => Promise<Studied | undefined>) {
  unsent.add(studied)
  try {
    return await record('app/coursestudyvideorecord/save', { USERNAME: store.loginUser?.USERNAME, ...studied }, arrived)
  } finally {
    unsent.delete(studied)
  }
}

/** Comes to the end of a film or a document that had been finished `before` times; it counts once, though an answer gets lost. */
export async function saveEnd(studied: StudyRecord, STAGESTUDENTRELATION_ID: string, before: number) {
  const late = setTimeout(() => void dialog.tell('网络连接失败，学习记录还没有保存。请不要关闭应用，网络恢复后会自动提交。'), LATE)
  try {
    return await saveStudy(studied, async () => {
      // Asked without a page, as it goes on when the user has left.
      const { pd } = await post<{ pd: StudyTask }>('app/stagestudentrelation/getMyTask', { STAGESTUDENTRELATION_ID }, silent)
      const counted = [...pd?.VIDEOLIST ?? [], ...pd?.DATALIST ?? []].find(({ COURSEWAREID }) => COURSEWAREID === studied.VIDEOCOURSEWARE_ID)
      if (Number(counted?.PLAYCOUNT) > before) return { COMPLETE_COURSEWARE: pd!.COMPLETE_COURSEWARE!, PLAYCOUNT: counted!.PLAYCOUNT! }
    })
  } finally {
    clearTimeout(late)
  }
}
