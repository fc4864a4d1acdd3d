// Papers as the app gets them, and what its answers are worth.
import { Refusal } from '../http/call'
import type { Question } from './courseware'

/** A sheet that was handed in. `begun` tells it from every other of the same person. */
export interface Sitting { begun: string, answers: string[], score: number }

const each = <K extends keyof Question>(questions: readonly Question[], key: K) => questions.map(question => question[key])
/** What one question counts; together they make 100. */
const worth = (questions: readonly Question[]) => 100 / questions.length

/** The right answers stay here unless the paper is for practice, or has been sat. */
export function paper(questions: readonly Question[], { isPractice = false, sitting }: { isPractice?: boolean, sitting?: Sitting } = {}) {
  return {
    EXAMSCORE: 100, QUESTIONNUM: questions.length, QUESTION_ID: each(questions, 'QUESTION_ID'), QUESTIONTYPE: each(questions, 'QUESTIONTYPE'),
    ...!isPractice && { QUESTIONSCORE: questions.map(() => worth(questions)) }, ANSWER: questions.map(() => ''),
    ANSWERRIGHT: questions.map(({ right }) => (isPractice ? right : '')),
    COURSEWAREID: each(questions, 'COURSEWAREID'), COURSEWARETYPE: each(questions, 'COURSEWARETYPE'),
    QUESTIONLIST: questions.map(({ right, ...question }, index) => (sitting ? { ...question, ANSWER: sitting.answers[index], ANSWERRIGHT: right } : question)),
  }
}

/** Reads a sheet; it must answer exactly these questions. */
export function answersOf(questions: readonly Question[], { ANSWER = '', QUESTION_ID }: Record<string, string>): string[] {
  const answers = ANSWER.split(',')
  if (QUESTION_ID !== each(questions, 'QUESTION_ID').join(',') || answers.length !== questions.length) throw new Refusal('答卷与试卷不符')
  if (!answers.every(answer => /^(-|A?B?C?D?)$/.test(answer) && answer)) throw new Refusal('答案格式不正确')
  return answers
}

/** Takes a sheet. One that comes a second time is the same sitting. */
export function sit(questions: readonly Question[], sittings: Sitting[], sheet: Record<string, string>, begun = ''): Sitting {
  const answers = answersOf(questions, sheet)
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(begun)) throw new Refusal('缺少开考时间')
  const right = questions.filter((question, index) => question.right === answers[index]).length
  const sitting = { begun, answers, score: Math.round(right * worth(questions)) }
  sittings.push(sitting)
  return sitting
}
