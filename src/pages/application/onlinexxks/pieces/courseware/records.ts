// What has been studied, on its way to the server until it arrives, in the name of who has studied it. A broken line takes nothing
// from what somebody has watched, also after he has left the page.
import type { User } from '@/common/tool'
import { Unanswered, Undelivered, write } from '@/kit/request'
import { trackWork } from '@/kit/work'

const PAUSE = 4000
/** How many errors in answer to a record count as a refusal. */
const MOST_ERRORS = 3
export const silent = { refused: '', undelivered: '' }

/** Tries again as long as nothing comes back, and a few times where an error does. */
export async function untilAnswered<R>(attempt: () => Promise<R>): Promise<R> {
  for (let errors = 0; ;) {
    try {
      return await attempt()
    } catch (error) {
      if (!(error instanceof Unanswered)) errors += 1
      if (!(error instanceof Undelivered) || errors === MOST_ERRORS) throw error
      await new Promise(resolve => setTimeout(resolve, PAUSE))
    }
  }
}

/** What was given to the user on its own has been studied. */
export function saveTemporary(TEMPSTUDYUSERS_ID: string | undefined, user?: User) {
  void trackWork(untilAnswered(() => write('app/tempstudy/edit', { TEMPSTUDYUSERS_ID }, { ...silent, identity: user })))
}

interface Place { STUDYTASK_ID: string, CURRICULUM_ID: string, VIDEOCOURSEWARE_ID: string }
export interface StudyRecord extends Place {
  /** Where the film stands, in seconds. */
  RESOURCETIME: number | string
  IS_END: 0 | 1
  /** A film or a document. */
  TYPE: 1 | 2
}

/** The newest record of each courseware that is still on its way, and when the one before it has ended. */
const newest = new Map<string, StudyRecord>()
const turns = new Map<string, Promise<unknown>>()
/** Several users can have the same task. */
export const keyOf = ({ STUDYTASK_ID, CURRICULUM_ID, VIDEOCOURSEWARE_ID }: Place, user?: User) => [user?.USER_ID, STUDYTASK_ID, CURRICULUM_ID, VIDEOCOURSEWARE_ID].join()

/** The records of one courseware go out in order; those of others don't wait for them. */
export function inTurn<R>(key: string, studied: StudyRecord, send: () => Promise<R>): Promise<R> {
  const turn = (turns.get(key) ?? Promise.resolve()).then(send).finally(() => {
    if (newest.get(key) === studied) newest.delete(key)
  })
  newest.set(key, studied)
  turns.set(key, turn.catch(() => {}))
  return trackWork(turn)
}

export interface Studied { COMPLETE_COURSEWARE?: string | number, PLAYCOUNT?: string | number }
export const save = (studied: StudyRecord, user?: User) =>
  write<{ pd: Studied }>('app/coursestudyvideorecord/save', { USERNAME: user?.USERNAME, ...studied }, { ...silent, identity: user })

/** Until the end of a film has been accepted, the server keeps the position that it has. */
export function savePosition(studied: StudyRecord, user?: User) {
  const key = keyOf(studied, user)
  if (newest.get(key)?.IS_END) return
  const isOvertaken = () => newest.get(key) !== studied
  void inTurn(key, studied, () => untilAnswered(async () => { if (!isOvertaken()) await save(studied, user) }))
}

/** Resolves once the end of a film that is on its way has been answered or given up. */
export async function endAnswered(place: Place, user?: User): Promise<void> {
  const key = keyOf(place, user)
  if (newest.get(key)?.IS_END) await turns.get(key)
}

/** The position of a film that the server doesn't know yet. */
export const unsentPosition = (place: Place, user?: User) => newest.get(keyOf(place, user))?.RESOURCETIME
