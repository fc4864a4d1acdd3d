// Studying a task: the film that plays, where it stands, when the face is checked, and what the server learns of it.
import { reactive, ref, shallowReactive, watch } from 'vue'
import { useLoad } from '@/components/frame/useLoad'
import { useViewer } from '@/components/media/documents'
import { loading, toast } from '@/kit/feedback'
import { every, usePage } from '@/kit/pages'
import { type CallOptions, useServer } from '@/kit/request'
import { type Courseware, isSet, type StudyTask } from './course'
import { counted, saveEnd } from './ends'
import { FILM_GONE, type PlayInfo, usePlayInfo } from './playInfo'
import { endAnswered, keyOf, savePosition, type StudyRecord, unsentPosition } from './records'
import { routes } from '../routes'

/** Seconds of playing between two saves. */
const SAVE_EVERY = 15

export function useStudy() {
  const page = usePage()
  const { post, user } = useServer()
  const playInfo = usePlayInfo()
  const view = useViewer()
  const { STAGESTUDENTRELATION_ID, CURRENTCOURSEWAREID, CURRICULUM_ID, COURSEWAREFILES, PLAYTIME } = page.query

  /** Films or documents. */
  const TabCur = ref(0)
  /** The film that is studied; none while only a cover is shown. */
  const current = ref<Courseware>()
  const film = shallowReactive({ cover: '', address: '', start: 0, autoplay: false })
  let playTime = 0
  let savedAt = 0
  /** The film has come to its end, which isn't accepted yet. */
  let hasEnded = false

  const infoOf = ({ COURSEWAREFILES, CURRICULUMID: CURRICULUM_ID, COURSEWAREID: VIDEOCOURSEWARE_ID }: Courseware, options?: CallOptions) =>
    playInfo(String(COURSEWAREFILES), { CURRICULUM_ID, VIDEOCOURSEWARE_ID }, options)

  const task = useLoad(async () => {
    // After the face has matched, its film goes on where it was.
    const asked = CURRENTCOURSEWAREID ? infoOf({ COURSEWAREID: CURRENTCOURSEWAREID, CURRICULUMID: CURRICULUM_ID!, COURSEWAREFILES }) : undefined
    const [info, { pd }] = await Promise.all([
      asked, post<{ pd: StudyTask }>('app/stagestudentrelation/getMyTask', { STAGESTUDENTRELATION_ID }, { loading: '请稍候' }),
    ])
    const shown: StudyTask = reactive({ ...pd!, VIDEOLIST: pd?.VIDEOLIST || [], DATALIST: pd?.DATALIST || [] })
    const row = shown.VIDEOLIST.find(({ COURSEWAREID, CURRICULUMID }) => COURSEWAREID === CURRENTCOURSEWAREID && CURRICULUMID === CURRICULUM_ID)
    const isThere = row && info?.cover
    // Who has turned to the documents meanwhile chooses his film anew. A page that was loaded anew still carries the time at which
    // it was first opened.
    if (isThere && TabCur.value === 0) start(row, info, Math.max(Number(PLAYTIME) || 0, Number(row.RESOURCETIME) || 0), true)
    else void showCover(shown)
    if (CURRENTCOURSEWAREID && !isThere) toast(FILM_GONE, 2000)
    return shown
  })

  const placeOf = ({ CURRICULUMID: CURRICULUM_ID, COURSEWAREID: VIDEOCOURSEWARE_ID }: Courseware) =>
    ({ STUDYTASK_ID: task.shown!.STUDYTASK_ID, CURRICULUM_ID, VIDEOCOURSEWARE_ID })

  function keepPosition() {
    if (current.value) savePosition({ ...placeOf(current.value), RESOURCETIME: playTime, IS_END: 0, TYPE: 1 }, user)
  }
  page.whenClosed(keepPosition)

  /** Comes to the end of a film or a document. `before` is how often that had happened. */
  async function finish(row: Courseware, studied: StudyRecord, before = row.PLAYCOUNT) {
    const end = { studied, STAGESTUDENTRELATION_ID: STAGESTUDENTRELATION_ID!, name: row.COURSEWARENAME, before: Number(before ?? 0) }
    if (await saveEnd(end, user)) return
    row.PLAYCOUNT = before
    if (row === current.value) film.start = Math.floor(playTime)
  }

  // An end can also arrive after its page has closed: then the one that is open shows it. Counts only rise.
  watch([counted, () => task.shown], ([end, shown]) => {
    const row = shown && [...shown.VIDEOLIST, ...shown.DATALIST].find(row => keyOf(placeOf(row), user) === end?.key)
    if (!row || !end) return
    const higher = (...counts: unknown[]) => Math.max(...counts.map(count => Number(count) || 0))
    row.PLAYCOUNT = higher(row.PLAYCOUNT, end.PLAYCOUNT)
    shown.COMPLETE_COURSEWARE = higher(shown.COMPLETE_COURSEWARE, end.COMPLETE_COURSEWARE)
    if (row === current.value && hasEnded) {
      hasEnded = false
      playTime = 0
    }
  }, { flush: 'sync' })

  async function showCover({ VIDEOLIST: [first] }: StudyTask) {
    const info = first && isSet(first.COURSEWAREFILES) ? await infoOf(first, { refused: '', undelivered: '' }) : undefined
    if (!current.value) film.cover = info?.cover ?? ''
  }

  function start(row: Courseware, info: PlayInfo, position: number, autoplay: boolean) {
    current.value = row
    playTime = position
    savedAt = 0
    hasEnded = false
    Object.assign(film, { ...info, start: Math.floor(playTime), autoplay })
    isCounting = true
  }

  function leaveFilm() {
    keepPosition()
    current.value = undefined
    film.address = ''
    isCounting = false
  }

  async function positionOf(row: Courseware) {
    const place = placeOf(row)
    // It would begin a second before its end, and come to it once more.
    await endAnswered(place, user).finally(loading('加载中...', { page, holds: true }))
    const unsent = unsentPosition(place, user)
    if (unsent !== undefined) return Number(unsent)
    const { pd } = await post<{ pd: { RESOURCETIME?: string } }>('app/coursestudyvideorecord/getVideoProgress', place, { loading: '加载中...' })
    return Number(pd?.RESOURCETIME) || 0
  }

  async function studyVideo(row: Courseware) {
    if (row === current.value) return
    leaveFilm()
    try {
      const info = isSet(row.COURSEWAREFILES) ? await infoOf(row, { loading: '加载中...' }) : undefined
      if (!info?.cover) return toast(FILM_GONE, 2000)
      start(row, info, await positionOf(row), false)
      if (!isSet(row.ISCHECKFACE)) goFaceRecognition()
    } finally {
      if (!current.value) void showCover(task.shown!)
    }
  }

  function goFaceRecognition() {
    const { CURRICULUMID: CURRICULUM_ID, COURSEWAREID, COURSEWAREFILES, COURSEWARECAPTURE } = current.value!
    page.replace(routes.face, {
      CURRICULUM_ID, STAGESTUDENTRELATION_ID, CURRENTCOURSEWAREID: COURSEWAREID, COURSEWAREFILES, COURSEWARECAPTURE, PLAYTIME: playTime,
      COURSEWAREINDEX: task.shown!.VIDEOLIST.indexOf(current.value!),
    })
  }

  // The face is checked once more after 10 to 15 minutes; pauses count too.
  const checkAfter = 60 * (10 + Math.round(5 * Math.random()))
  let isCounting = false
  let seconds = 0
  every(1000, () => {
    if (!isCounting) return
    seconds += 1
    if (seconds === checkAfter) goFaceRecognition()
  })

  /** The player stands on the films' tab alone. */
  watch(TabCur, tab => {
    if (tab === 1) leaveFilm()
    film.cover = ''
    if (tab === 0 && task.shown) void showCover(task.shown)
  })

  return {
    TabCur, task, current, film, studyVideo,

    onTime(position: number) {
      const row = current.value
      if (!row) return
      // Who plays it again before its end is accepted loses nothing.
      playTime = Math.max(playTime, position)
      if (position - savedAt >= SAVE_EVERY) {
        savedAt = position
        keepPosition()
      }
      if (isSet(row.VIDEOTIME)) row.RESOURCETIME = playTime
    },

    onEnd() {
      const row = current.value
      if (!row) return
      savedAt = 0
      hasEnded = true
      isCounting = false
      film.start = 0
      const before = row.PLAYCOUNT
      if (isSet(row.VIDEOTIME)) row.PLAYCOUNT = Number(before ?? 0) + 1
      void finish(row, { ...placeOf(row), RESOURCETIME: playTime, IS_END: 1, TYPE: 1 }, before)
    },

    /** A document counts as studied once it is open. */
    async studyData(row: Courseware) {
      if (!isSet(row.COURSEWAREFILES)) return toast('课件文件资源已失效，请联系管理员', 2000)
      const isOpen = await view({ name: row.COURSEWARENAME ?? '', path: String(row.COURSEWAREFILES) })
      if (isOpen) void finish(row, { ...placeOf(row), RESOURCETIME: row.VIDEOTIME ?? 0, IS_END: 1, TYPE: 2 })
    },

    /** Resolves once the server knows of all that has been studied here. */
    async endsAnswered() {
      const { VIDEOLIST, DATALIST } = task.shown!
      await Promise.all([...VIDEOLIST, ...DATALIST].map(row => endAnswered(placeOf(row), user))).finally(loading('请稍候', { page, holds: true }))
    },
  }
}
