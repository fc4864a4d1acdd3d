// What each user has to study and how far he has come. It is made up when he first asks, so that its times fit.
import { Refusal, timeText } from '../http/call'
import type { Person } from '../enterprise/people'
import { type Courseware, entry, goneDocument, goneFilm, leak, plan, type Question } from './courseware'
import type { Sitting } from './paper'

/** A task with the user's own part in it. */
export interface Task {
  STUDYTASK_ID: string
  STAGESTUDENTRELATION_ID: string
  STAGEEXAMPAPER_ID: string
  STUDY_NAME: string
  EXAMNAME: string
  PEIXUE_START_TIME: string
  PEIXUE_END_TIME: string
  /** Ahead, under way, ended. */
  STATE: 0 | 1 | 2
  /** Unsigned, signed, exam done, run out. */
  STAGEEXAMSTATE: '1' | '2' | '3' | '4'
  EXAMTIME: string
  ANSWERSHEETTIME: string
  EXAMSTATE: '0' | '1'
  PASSSCORE: string
  NUMBER_OF_EXAMINATIONS: string
  courseware: Courseware[]
  questions: Question[]
  /**
   * Oldest first: scoreOf takes the last one as the result, so a new sitting has to go to the end.
   */
  sittings: Sitting[]
  /** Where the user is in each courseware, and how often he has come to its end. */
  progress: Record<string, { RESOURCETIME: string, PLAYCOUNT: number }>
  signature?: string
}

interface Course {
  CURRICULUM_ID: string
  COURSESTUDENTRELATION_ID: string
  STAGESTUDENTRELATION_ID: string
  CURRICULUMNAME: string
  STUDYSTATE: string
  STARTTIME: string
  ENDTIME: string
  COURSEWARECOUNT: number
  COURSEEXAMSCORE: string
  questions: Question[]
  sittings: Sitting[]
}

interface TemporaryItem {
  TEMPSTUDY_ID: string
  TEMPSTUDYUSERS_ID: string
  COURSEWARE_ID: string
  NAME: string
  COURSEWARE_TYPE: '1' | '2'
  STUDY_STATUS: '0' | '1'
}

const day = (offset: number) => timeText(new Date(Date.now() + offset * 86_400_000)).slice(0, 10)
/** The full minute that is nearest. */
const minute = (offset: number) => timeText(new Date(Date.now() + (offset + 0.5) * 60_000)).slice(0, 16)

const questions = [...leak.questions, entry.questions[1]!]
/**
 * One sitting of yesterday whose answers fit its score, at 20 points each: 80 gives the first 4
 * questions their right answer, 40 the first 2, and the rest get a dash.
 */
const sat = (score: number): Sitting[] => {
  const right = Math.round(score / 20)
  return [{ begun: `${day(-1)} 09:00:00`, score, answers: questions.map((question, index) => (index < right ? question.right : '-')) }]
}

function task(number: number, STUDY_NAME: string, [from, to]: [number, number], more: Partial<Task> & { allDone?: boolean } = {}): Task {
  // allDone is no field of a task, so it is kept out of own. courseware is taken out because
  // progress is made from the same list: with allDone each piece gets a PLAYCOUNT of 1.
  const { allDone, courseware = [leak, entry, plan], ...own } = more
  return {
    STUDYTASK_ID: `task-${number}`, STAGESTUDENTRELATION_ID: `relation-${number}`, STAGEEXAMPAPER_ID: `paper-${number}`, STUDY_NAME, EXAMNAME: `${STUDY_NAME}考试`,
    PEIXUE_START_TIME: day(from), PEIXUE_END_TIME: day(to), STATE: 1, STAGEEXAMSTATE: '2', EXAMTIME: `${day(from)} 08:00`, ANSWERSHEETTIME: '30', EXAMSTATE: '1',
    PASSSCORE: '60', NUMBER_OF_EXAMINATIONS: '3', courseware, questions, sittings: [],
    progress: Object.fromEntries(allDone ? courseware.map(({ COURSEWAREID }) => [COURSEWAREID, { RESOURCETIME: '0', PLAYCOUNT: 1 }]) : []),
    ...own,
  }
}

/** An exam without anything to study before it. */
const exam = (number: number, name: string, start: number, minutes: number, more: Partial<Task>): Task => task(number, name, [0, 0], {
  courseware: [], EXAMNAME: name, EXAMTIME: minute(start), ANSWERSHEETTIME: String(minutes), EXAMSTATE: '0', NUMBER_OF_EXAMINATIONS: '1', ...more,
})

/**
 * A function, so that each user gets objects of his own: settle writes into them. Task 5 is passed
 * with 80 where 60 is needed, 6 failed with 40 and has two of three tries left, 7 has no limit of
 * tries.
 */
const tasks = () => [
  task(1, '危险化学品操作岗位季度培训', [-2, 5]),
  task(2, '新员工车间级安全教育', [0, 10], { STATE: 0, STAGEEXAMSTATE: '1', courseware: [leak, goneFilm, plan, goneDocument] }),
  task(3, '夏季防雷防汛专题培训', [2, 9], { STATE: 0, STAGEEXAMSTATE: '1' }),
  task(4, '节后复工安全培训', [-9, -1], { STATE: 2, STAGEEXAMSTATE: '4' }),
  task(5, '特殊作业审批人员培训', [-3, 3], { STAGEEXAMSTATE: '3', allDone: true, sittings: sat(80) }),
  task(6, '气体检测仪使用培训', [-3, 3], { allDone: true, sittings: sat(40) }),
  task(7, '应急疏散知识考核', [-1, 1], { allDone: true, ANSWERSHEETTIME: '1', NUMBER_OF_EXAMINATIONS: '-1' }),
]
/**
 * Starts are minutes from now: 11 begins in 6 minutes, 13 began an hour ago and ended after 30
 * minutes. The numbers keep clear of those in tasks, because taskOf searches both lists by ids
 * made from them.
 */
const exams = () => [
  exam(11, '安全生产月知识竞赛', 6, 30, { STAGEEXAMSTATE: '1' }),
  exam(12, '消防器材使用抽考', 0, 1, { STAGEEXAMSTATE: '1' }),
  exam(13, '防护用品佩戴考试', -60, 30, { EXAMSTATE: '1' }),
  exam(14, '交接班制度考试', -1500, 30, { EXAMSTATE: '1', STAGEEXAMSTATE: '3', sittings: sat(80) }),
  exam(15, '静电防护考试', -3000, 30, { EXAMSTATE: '1', STAGEEXAMSTATE: '4' }),
]

/**
 * Carries the relation id of task 1 and runs for 30 days: course 4, begun 60 days ago, ended 30
 * days ago.
 */
const course = (number: number, CURRICULUMNAME: string, STUDYSTATE: string, from: number, COURSEEXAMSCORE = ''): Course => ({
  CURRICULUM_ID: `course-${number}`, COURSESTUDENTRELATION_ID: `course-relation-${number}`, STAGESTUDENTRELATION_ID: 'relation-1', CURRICULUMNAME, STUDYSTATE,
  STARTTIME: `${day(from)} 08:00`, ENDTIME: `${day(from + 30)} 18:00`, COURSEWARECOUNT: 3, COURSEEXAMSCORE, questions, sittings: [],
})
const courses = () => [
  course(1, '甲醇装卸与储存', '2', -10, '40'), course(2, '受限空间作业', '1', -1), course(3, '应急救援基础', '3', -20, '80'), course(4, '机械伤害预防', '4', -60),
  course(5, '冬季四防', '2', 20),
]

const temporary = (number: number, { COURSEWAREID, COURSEWARENAME, COURSEWARETYPE }: Courseware, STUDY_STATUS: '0' | '1' = '0'): TemporaryItem => ({
  TEMPSTUDY_ID: `temporary-${number}`, TEMPSTUDYUSERS_ID: `temporary-user-${number}`, COURSEWARE_ID: COURSEWAREID, NAME: COURSEWARENAME, COURSEWARE_TYPE: COURSEWARETYPE, STUDY_STATUS,
})

interface Study { tasks: Task[], exams: Task[], courses: Course[], temporary: TemporaryItem[], /** Pictures that didn't match one after another. */ mismatches: number }
/**
 * Held in memory, so a restart begins anew. A Map finds objects by identity: an equal copy of the
 * person would start a new study.
 */
const studies = new Map<Person, Study>()

export function studyOf(user: Person): Study {
  const known = studies.get(user)
  // The lists are made at the first call alone; later calls get the same object, so changes to a
  // task stay.
  const study = known ?? {
    tasks: tasks(), exams: exams(), courses: courses(), mismatches: 0,
    temporary: [temporary(1, entry), temporary(2, plan), temporary(3, goneFilm), temporary(4, leak, '1')],
  }
  if (!known) studies.set(user, study)
  return study
}

/** The user's task that has this value. */
export function taskOf(user: Person, key: 'STAGESTUDENTRELATION_ID' | 'STUDYTASK_ID' | 'STAGEEXAMPAPER_ID', id = ''): Task {
  const { tasks, exams } = studyOf(user)
  // Here entry is a task and hides the imported courseware of that name. An id left out is '' and
  // matches none of the ids made above.
  const task = [...tasks, ...exams].find(entry => entry[key] === id)
  if (!task) throw new Refusal('没有找到该学习任务')
  return task
}

/**
 * The first and the last day both count. Today is worked out at each call, so the answer moves
 * with the calendar, whatever STATE says.
 */
export const isWithin = ({ PEIXUE_START_TIME, PEIXUE_END_TIME }: Task) => PEIXUE_START_TIME <= day(0) && day(0) <= PEIXUE_END_TIME
export const isOver = (task: Task) => task.PEIXUE_END_TIME < day(0)
/**
 * In milliseconds. With a T for the space the text is read as local time; 08:00 and '30' give
 * 08:30.
 */
export const examEnd = ({ EXAMTIME, ANSWERSHEETTIME }: Task) => new Date(EXAMTIME.replace(' ', 'T')).getTime() + Number(ANSWERSHEETTIME) * 60_000

export const scoreOf = ({ sittings }: Task) => String(sittings.at(-1)?.score ?? -1)
/**
 * The last sitting decides, not the best, and reaching the mark exactly is enough. Without a
 * sitting the score is -1, below the usual 60.
 */
const hasPassed = (task: Task) => Number(scoreOf(task)) >= Number(task.PASSSCORE)
const hasTriesLeft = ({ NUMBER_OF_EXAMINATIONS, sittings }: Task) => NUMBER_OF_EXAMINATIONS === '-1' || sittings.length < Number(NUMBER_OF_EXAMINATIONS)
/**
 * Goes by the task's own courseware, so progress under another id adds nothing; a missing entry or
 * a PLAYCOUNT of 0 counts as not studied.
 */
export const finished = ({ courseware, progress }: Task) => courseware.filter(({ COURSEWAREID }) => progress[COURSEWAREID]?.PLAYCOUNT).length

/** The exam opens to whoever has studied everything, hasn't passed yet and has a try left. */
export function checkGates(task: Task) {
  // Without courseware this compares 0 with 0 and lets a plain exam through. The order of the
  // gates decides the message: task 4, as made up, hears of its unfinished study before its ended
  // exam.
  if (finished(task) !== task.courseware.length) throw new Refusal('请完成所有课件学习，再进行考试。')
  if (hasPassed(task)) throw new Refusal('您已经通过考试，无需再进行考试。')
  if (!hasTriesLeft(task)) throw new Refusal('您的考试次数已用尽，无法再进行考试。')
  if (task.STAGEEXAMSTATE === '4') throw new Refusal('考试已结束')
}

/** After an exam: done when it is passed or no try is left. Otherwise it may be sat again. */
export function settle(task: Task) {
  // Reads the sittings, so the new one has to be in the list before. 40 points at the first of
  // three tries give '2', at the third '3'.
  task.STAGEEXAMSTATE = hasPassed(task) || !hasTriesLeft(task) ? '3' : '2'
}
