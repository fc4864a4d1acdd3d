// A study task with its films and documents, and what stands between the user and its exam.
export interface Courseware {
  COURSEWAREID: string
  CURRICULUMID: string
  COURSEWARENAME?: string
  COURSEWARETYPE?: string
  /** The id of a film, the stored path of a document. */
  COURSEWAREFILES?: string | number
  COURSEWARECAPTURE?: string
  /** Length and position in seconds. */
  VIDEOTIME?: string | number
  RESOURCETIME?: string | number
  /** How often the user has come to its end. */
  PLAYCOUNT?: string | number
  /** The face has been checked for this film. */
  ISCHECKFACE?: string | number
}

export interface StudyTask {
  STUDYTASK_ID: string
  STAGEEXAMPAPER_ID?: string
  STAGESTUDENTRELATION_ID?: string
  COURSEWARE_COUNT?: string | number
  COMPLETE_COURSEWARE?: string | number
  STAGEEXAMSCORE?: string | number
  PASSSCORE?: string | number
  /** -1 for any number. */
  NUMBER_OF_EXAMINATIONS?: string | number
  ksCount?: string | number
  IS_EXAM?: string | number
  VIDEOLIST: Courseware[]
  DATALIST: Courseware[]
}

/** Neither missing nor empty nor 0. */
export const isSet = (value?: string | number) => Boolean(value) && Number(value) !== 0

export const hasExam = ({ IS_EXAM }: StudyTask) => IS_EXAM === undefined || Number(IS_EXAM) !== 0

/** Why the exam can't be taken now; the first reason counts. */
export function examHindrance(task: StudyTask): string | undefined {
  const [tries, allowed] = [task.ksCount, task.NUMBER_OF_EXAMINATIONS].map(value => parseInt(String(value)))
  if (Number(task.COMPLETE_COURSEWARE) !== Number(task.COURSEWARE_COUNT)) return '请完成所有课件学习，再进行考试。'
  if (parseFloat(String(task.STAGEEXAMSCORE)) >= parseFloat(String(task.PASSSCORE))) return '您已经通过考试，无需再进行考试。'
  if (allowed !== -1 && tries! >= allowed!) return '您的考试次数已用尽，无法再进行考试。'
}

/** The share of a film that has been watched, in percent. */
export function watched({ PLAYCOUNT, VIDEOTIME, RESOURCETIME }: Courseware): number {
  if (Number(PLAYCOUNT) > 0) return 100
  return isSet(VIDEOTIME) && isSet(RESOURCETIME) ? Math.round(Number(RESOURCETIME) / Number(VIDEOTIME) * 100) : 0
}
