// What has been studied, on its way to the server until it arrives, in the name of who has studied it. A broken line takes nothing
// from what somebody has watched, also after he has left the page.
import { shallowRef } from 'vue'
import { store, type User } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { NotDone, post, Refused, Unanswered, Undelivered, write } from '@/kit/request'
import { underway } from '@/kit/underway'
import type { StudyTask } from './course'

const PAUSE = 4000
/** How many errors in answer to a record count as a refusal. */
const MOST_ERRORS = 3
/** How long a broken line may last until the user is told that something waits for it. */
const LATE = 10_000
const silent = { refused: '', undelivered: '' }

/** Tries again as long as nothing comes back, and a few times where an error does. */
async function insist<R>(attempt: () => Promise<R>): Promise<R> {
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
  void underway(insist(() => write('app/tempstudy/edit', { TEMPSTUDYUSERS_ID }, { ...silent, identity: user })), { lasting: true })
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
const keyOf = ({ STUDYTASK_ID, CURRICULUM_ID, VIDEOCOURSEWARE_ID }: Place, user?: User) => [user?.USER_ID, STUDYTASK_ID, CURRICULUM_ID, VIDEOCOURSEWARE_ID].join()

/** The records of one courseware go out in order; those of others don't wait for them. */
function inTurn<R>(key: string, studied: StudyRecord, send: () => Promise<R>): Promise<R> {
  const turn = (turns.get(key) ?? Promise.resolve()).then(send).finally(() => {
    if (newest.get(key) === studied) newest.delete(key)
  })
  newest.set(key, studied)
  turns.set(key, turn.catch(() => {}))
  return underway(turn, { lasting: true })
}

const save = (studied: StudyRecord, user?: User) =>
  write<{ pd: Studied }>('app/coursestudyvideorecord/save', { USERNAME: user?.USERNAME, ...studied }, { ...silent, identity: user })

/** Until the end of a film has been accepted, the server keeps the position that it has. */
export function savePosition(studied: StudyRecord, user?: User) {
  const key = keyOf(studied, user)
  if (newest.get(key)?.IS_END) return
  const isOvertaken = () => newest.get(key) !== studied
  void inTurn(key, studied, () => insist(async () => { if (!isOvertaken()) await save(studied, user) }))
}

/** The position of a film that the server doesn't know yet. */
export function unsentPosition(place: Place, user?: User) {
  const studied = newest.get(keyOf(place, user))
  return studied?.IS_END ? undefined : studied?.RESOURCETIME
}

interface Studied { COMPLETE_COURSEWARE?: string | number, PLAYCOUNT?: string | number }
/** What the server has counted last, for whichever page shows it by then. */
export const counted = shallowRef<Place & Studied>()

interface End { studied: StudyRecord, STAGESTUDENTRELATION_ID: string, name?: string, before: number }

/** What the server has counted of an end whose answer got lost. */
async function countedEnd({ studied, STAGESTUDENTRELATION_ID, before }: End, user?: User): Promise<{ pd: Studied } | undefined> {
  const { pd } = await post<{ pd: StudyTask }>('app/stagestudentrelation/getMyTask', { STAGESTUDENTRELATION_ID }, { ...silent, identity: user })
  const row = [...pd?.VIDEOLIST ?? [], ...pd?.DATALIST ?? []]
    .find(({ COURSEWAREID, CURRICULUMID }) => COURSEWAREID === studied.VIDEOCOURSEWARE_ID && CURRICULUMID === studied.CURRICULUM_ID)
  if (Number(row?.PLAYCOUNT) > before) return { pd: { COMPLETE_COURSEWARE: pd!.COMPLETE_COURSEWARE, PLAYCOUNT: row!.PLAYCOUNT } }
}

/** The end of a film or a document that had been finished `before` times. It counts once, though an answer gets lost; false when the user gives it up. */
export function saveEnd(end: End, user?: User): Promise<boolean> {
  const { studied, name } = end
  const isHere = () => store.loginUserId === user?.USER_ID
  let mayHaveArrived = false

  async function attempt() {
    const found = mayHaveArrived ? await countedEnd(end, user) : undefined
    mayHaveArrived = true
    const { pd } = found ?? await save(studied, user).catch((error: unknown) => {
      mayHaveArrived = !(error instanceof Refused)
      throw error
    })
    counted.value = { ...studied, ...pd }
  }

  async function arrive() {
    const late = setTimeout(() => { if (isHere()) void dialog.tell('网络连接失败，学习记录还没有保存。请不要关闭应用，网络恢复后会自动提交。') }, LATE)
    await insist(attempt).finally(() => clearTimeout(late))
  }

  return inTurn(keyOf(studied, user), studied, async () => {
    for (;;) {
      try {
        await arrive()
        return true
      } catch (error) {
        if (!(error instanceof NotDone)) throw error
        const message = `学习记录没有提交成功\n${error.message}`
        if (!isHere() || !await dialog.ask({ title: name, message, confirm: '重新提交', cancel: '放弃' })) return false
      }
    }
  })
}
