// Questions, and the answer sheet that the server gets.
import type { Fields } from '@/kit/request'

/** One of four, several of four, true or false. */
export type QuestionType = '1' | '2' | '3'
export const typeMarks: Record<string, string> = { 1: '(单选题)', 2: '(多选题)', 3: '(判断题)' }

export interface Question {
  QUESTION_ID: string
  QUESTIONTYPE: QuestionType
  QUESTIONDRY: string
  OPTIONA?: string
  OPTIONB?: string
  OPTIONC?: string
  OPTIOND?: string
  /** In a result: what was answered and what is right. */
  ANSWER?: string
  ANSWERRIGHT?: string
}

/** A letter, or the ticked ones. */
export type Answer = string | readonly string[]

/** The lists have one entry for each question. What the app doesn't know of a paper travels back unchanged. */
export interface Paper extends Fields {
  QUESTIONLIST: Question[]
  QUESTIONTYPE: QuestionType[]
  ANSWER: Answer[]
  ANSWERRIGHT: string[]
}

/** A paper as it arrives, with room for an answer to each question. */
export const openPaper = (pd: Partial<Paper>): Paper => {
  const { QUESTIONLIST = [], QUESTIONTYPE = QUESTIONLIST.map(question => question.QUESTIONTYPE), ANSWER = [], ANSWERRIGHT = [] } = pd
  return { ...pd, QUESTIONLIST, QUESTIONTYPE, ANSWER: QUESTIONLIST.map((_, index) => (ANSWER[index]?.length ? ANSWER[index] : '')), ANSWERRIGHT }
}

/** An exam's sheet has these fields though its paper lacks them; `own` says which paper it is. */
export const openExam = (pd: Partial<Paper>, own: Fields): Paper =>
  openPaper({ EXAMNAME: '', EXAMTIME: '', ANSWERSHEETTIME: '', EXAMSCORE: 100, QUESTIONNUM: '', ...own, ...pd })

/** How an answer stands in the sheet: its letters in order, "-" for none. */
export const written = (answer: Answer) => [...answer].filter(Boolean).sort().join('') || '-'

/** The numbers of the questions without an answer, from 1. */
export const unanswered = ({ ANSWER }: Paper): number[] => ANSWER.flatMap((answer, index) => (written(answer) === '-' ? [index + 1] : []))

const joined = ['QUESTION_ID', 'QUESTIONTYPE', 'COURSEWAREID', 'COURSEWARETYPE', 'ANSWERRIGHT']

/** The paper itself stays as it is: who cancels goes on with it. `lists` are joined beside those that every sheet has. */
export function answerSheet(paper: Paper, lists: readonly string[] = []): Fields {
  const texts = [...joined, ...lists].map(name => [name, Array.isArray(paper[name]) ? paper[name].join(',') : paper[name]])
  return { ...paper, ...Object.fromEntries(texts), ANSWER: paper.ANSWER.map(written).join(','), QUESTIONLIST: '' }
}
