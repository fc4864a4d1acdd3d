// Study and exams: what a list says of a task, what a sheet holds, and how the demo server counts.
import { expect, test } from 'vitest'
import { examHindrance, type StudyTask, watched } from '@/pages/application/onlinexxks/pieces/courseware/course'
import { countScores, resultOf } from '@/pages/application/onlinexxks/pieces/lists/scores'
import { answerSheet, openExam, type Paper, unanswered } from '@/pages/application/onlinexxks/pieces/exam/sheet'
import { countdown, examWindow, stepAt, trainingWindow } from '@/pages/application/onlinexxks/pieces/lists/windows'
import { calls } from '../server/calls'
import { account, type Reply } from './server/demo'

// Seconds are cut to whole ones and always shown, while a larger unit that is zero is left out:
// 3,600,000 ms gives an hour and 00 seconds with no minutes between. Only at 0 does the time count
// as over; 500 ms still reads as 00 seconds. Days may grow past two digits.
test.each([
  [0, '已超时'], [500, '00秒'], [59_000, '59秒'], [3_600_000, '01小时00秒'], [86_400_000, '01天00秒'], [90_061_000, '01天01小时01分钟01秒'],
  [123 * 86_400_000 + 5000, '123天05秒'],
])('%i ms are left: %s', (ms, text) => expect(countdown(ms)).toBe(text))

test('a training lasts to the end of its last day, an exam its minutes', () => {
  const training = trainingWindow({ PEIXUE_START_TIME: '2026-05-01', PEIXUE_END_TIME: '2026-05-02' })
  const exam = examWindow({ EXAMTIME: '2026-05-01 08:00', ANSWERSHEETTIME: '30' })
  const at = (text: string) => new Date(text).getTime()
  // Step 1 is before, 2 during and 3 after. The last day counts in full, so the window closes only
  // at midnight on 3 May.
  expect(['2026-04-30T23:59:59', '2026-05-01T00:00:00', '2026-05-02T23:59:59', '2026-05-03T00:00:00'].map(text => stepAt(training, at(text)))).toEqual(['1', '2', '2', '3'])
  // Thirty minutes from 08:00 end at 08:30:00, and that very moment still belongs to the exam.
  expect(['2026-05-01T07:59:59', '2026-05-01T08:30:00', '2026-05-01T08:30:01'].map(text => stepAt(exam, at(text)))).toEqual(['1', '2', '3'])
})

// Each row changes a task that is otherwise ready. A score equal to the pass mark has passed, an
// empty score has not, and -1 allowed examinations means no limit, so 9 sittings hinder nothing.
test.each<[string | undefined, Partial<StudyTask>]>([
  [undefined, {}],
  ['请完成所有课件学习', { COMPLETE_COURSEWARE: '2' }],
  ['您已经通过考试', { STAGEEXAMSCORE: '60' }],
  [undefined, { STAGEEXAMSCORE: '' }],
  ['您的考试次数已用尽', { ksCount: '3' }],
  [undefined, { ksCount: 9, NUMBER_OF_EXAMINATIONS: '-1' }],
])('what keeps from the exam: %s (%o)', (reason, more) => {
  const task: StudyTask = {
    STUDYTASK_ID: 'task', COURSEWARE_COUNT: 3, COMPLETE_COURSEWARE: '3', STAGEEXAMSCORE: '-1', PASSSCORE: '60', NUMBER_OF_EXAMINATIONS: '3', ksCount: 1,
    VIDEOLIST: [], DATALIST: [], ...more,
  }
  const hindrance = examHindrance(task)
  if (reason) expect(hindrance).toContain(reason)
  else expect(hindrance).toBeUndefined()
})

test('scores are counted by whole numbers and judged by full ones; one that is missing is no pass', () => {
  const score = (STAGEEXAMSCORE: string, STAGEEXAMSTATE = '2', PASSSCORE = '60') => ({ STUDYTASK_ID: '', STAGEEXAMPAPER_ID: '', PASSSCORE, STAGEEXAMSCORE, STAGEEXAMSTATE })
  // Cut to whole numbers, 60.5 reaches a pass mark of 60.7 (60 against 60), but 59.5 misses 60.
  // Five rows give 2 passed and 2 failed, so one row is in neither count.
  expect(countScores([score('60', '3'), score('59.5', '3'), score('-1'), score('60.5', '2', '60.7'), score('90', '4')])).toEqual({ JOINNUM: 3, PASSNUM: 2, NOPASSNUM: 2 })
  // Here the fractions count: 60.5 against 60.7 fails, unlike in the totals above.
  expect([score('60'), score('60.5', '3', '60.7'), score('-', '4')].map(resultOf)).toEqual(['已通过', '未通过', '未参加'])
  // 20 of 60 is 33 percent. One full play counts as 100 whatever the time says, and a missing
  // length gives 0 instead of a division by nothing.
  expect([{ VIDEOTIME: '60', RESOURCETIME: 20 }, { VIDEOTIME: 60, RESOURCETIME: 1, PLAYCOUNT: 1 }, { RESOURCETIME: 5 }]
    .map(row => watched({ COURSEWAREID: '', CURRICULUMID: '', ...row }))).toEqual([33, 100, 0])
})

test('a sheet holds every answer in its place, and leaves the paper as it is', () => {
  const paper = openExam({
    QUESTIONLIST: ['1', '2', '3', '1', '2'].map(QUESTIONTYPE => ({ QUESTIONTYPE })), ANSWER: ['', [], '', '', ''], QUESTION_ID: [1, 2, 3, 4, 5], UNKNOWN: 'stays', EXAMSCORE: 50,
  } as unknown as Partial<Paper>, { CURRICULUMID: 'course' })
  paper.ANSWER = ['B', ['D', 'A'], '', 'C', []]
  // Places are counted from 1, and an empty text and an empty list both count as unanswered.
  expect(unanswered(paper)).toEqual([3, 5])
  // The dash keeps a blank answer's place, so answers and question ids still match by position.
  // Ticked letters are sorted, D and A becoming AD.
  expect(answerSheet(paper)).toMatchObject({ ANSWER: 'B,AD,-,C,-', QUESTION_ID: '1,2,3,4,5', QUESTIONTYPE: '1,2,3,1,2', QUESTIONLIST: '', UNKNOWN: 'stays', EXAMSCORE: 50, QUESTIONNUM: '', CURRICULUMID: 'course' })
  // Sorting the ticked letters in place would turn D, A round in the paper itself.
  expect(paper.ANSWER).toEqual(['B', ['D', 'A'], '', 'C', []])
})

/**
 * Calls the server's handler directly, with no HTTP between, as the numbered account; a handler
 * that returns nothing gives an empty reply.
 */
const as = (number: number, path: string, fields: Record<string, string> = {}): Reply =>
  calls[`app/${path}`]!({ fields, query: {}, files: {}, user: account(number) }) ?? {}

test('the server opens an exam after everything is studied, and counts a sheet once however often it comes', () => {
  const relation = { STAGESTUDENTRELATION_ID: 'relation-1' }
  // A function, because the task has to be read afresh after each change on the server.
  const task = () => as(9, 'stagestudentrelation/getMyTask', relation).pd
  expect(() => as(9, 'stageexampaper/getExam', { STAGEEXAMPAPER_ID: 'paper-1' })).toThrow('请完成所有课件学习')
  for (const { COURSEWAREID: VIDEOCOURSEWARE_ID, CURRICULUMID: CURRICULUM_ID } of [...task().VIDEOLIST, ...task().DATALIST]) {
    const studied = { STUDYTASK_ID: 'task-1', VIDEOCOURSEWARE_ID, CURRICULUM_ID, RESOURCETIME: '0' }
    as(9, 'coursestudyvideorecord/save', { ...studied, IS_END: '1' })
    // A later save that says "not ended" must not undo the finished one, or the exam below would
    // stay shut.
    as(9, 'coursestudyvideorecord/save', { ...studied, IS_END: '0' })
  }
  const { QUESTION_ID, ANSWERRIGHT } = as(9, 'stageexampaper/getExam', { STAGEEXAMPAPER_ID: 'paper-1' }).pd
  // The paper arrives with its right answers blanked.
  expect(ANSWERRIGHT.join('')).toBe('')
  // The begin time tells one sitting from another: the same second means the same sheet sent
  // again.
  const sit = (ANSWER: string, second: number) =>
    as(9, 'stageexam/submit', { ...relation, QUESTION_ID: QUESTION_ID.join(','), ANSWER, EXAMTIMEBEGIN: `2026-05-01 08:00:0${second}` }).pd.EXAMSCORE
  // One right answer gives 20 and four give 80. The repeated sheet gets its score again but adds
  // no sitting, hence a ksCount of 2 after three calls.
  expect([sit('B,-,-,-,-', 1), sit('B,-,-,-,-', 1), sit('B,AC,B,C,-', 2)]).toEqual([20, 20, 80])
  expect(task()).toMatchObject({ ksCount: 2, STAGEEXAMSCORE: '80', STAGEEXAMSTATE: '3' })
  // Once 80 has passed, even a sheet with a new begin time is refused.
  expect(() => sit('B,AC,B,C,ABC', 3)).toThrow('您已经通过考试')
})
