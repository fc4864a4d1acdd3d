// What the exams of a user's tasks have come to.
export interface Score {
  STUDYTASK_ID: string
  STAGEEXAMPAPER_ID: string
  STUDY_NAME?: string
  EXAMNAME?: string
  PASSSCORE?: string
  STAGEEXAMSCORE?: string
  STAGEEXAMSTATE?: string
}

/** Whole numbers count here, so that 59.5 counts as 59. */
export function countScores(scores: readonly Score[]) {
  const taken = scores.filter(({ STAGEEXAMSTATE = '' }) => ['2', '3'].includes(STAGEEXAMSTATE))
  const PASSNUM = taken.filter(score => parseInt(score.STAGEEXAMSCORE ?? '') >= parseInt(score.PASSSCORE ?? '')).length
  return { JOINNUM: taken.filter(({ STAGEEXAMSCORE }) => STAGEEXAMSCORE !== '-1').length, PASSNUM, NOPASSNUM: taken.length - PASSNUM }
}

export function resultOf({ PASSSCORE, STAGEEXAMSCORE, STAGEEXAMSTATE }: Score): string {
  const [mark, score] = [Number(PASSSCORE), Number(STAGEEXAMSCORE)]
  if (mark <= score) return '已通过'
  if (mark > score) return '未通过'
  return STAGEEXAMSTATE === '4' ? '未参加' : ''
}
