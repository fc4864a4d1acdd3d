// What has been studied, on its way to the server: in order, and again until it arrives. A broken line takes nothing from what
// somebody has watched, also after he has left the page.
import { store } from '@/common/tool'
import { type Fields, Undelivered, write } from '@/kit/request'

const PAUSE = 5000
let last: Promise<unknown> = Promise.resolve()

/** `arrived` reads from the server whether an earlier try has been counted, and what its answer would have held. */
export function record<R>(path: string, fields: Fields, arrived?: () => Promise<R | undefined>): Promise<R | undefined> {
  const user = store.loginUserId
  const turn = last.then(async () => {
    // The next one to sign in on this phone has not watched it.
    for (let again = false; user === store.loginUserId; again = true) {
      try {
        const counted = again ? await arrived?.() : undefined
        return counted ?? (await write<{ pd: R }>(path, fields, { refused: '', undelivered: '' })).pd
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
