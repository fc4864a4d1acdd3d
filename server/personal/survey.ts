// The sample questionnaire, and who still has to answer it.
import type { Person } from '../enterprise/people'

export const SURVEY_ID = 'survey-1'

/**
 * Option ids are built from the type and the position, so both questions of type 1 have options
 * 1-1 to 1-3. An option is unique only together with its question's id.
 */
const choice = (QUESTIONTYPE: '1' | '2', QUESTIONDRY: string, options: string[]) =>
  ({ QUESTIONTYPE, QUESTIONDRY, selection: options.map((OPTIONDES, index) => ({ ITEM_ID: `${QUESTIONTYPE}-${index + 1}`, OPTIONDES })) })

/**
 * Questions are numbered by position, question-1 to question-4, so moving one changes the ids that
 * answers refer to. The last has no options.
 */
export const survey = {
  TITLE: '班组安全活动调查',
  questions: [
    choice('1', '您所在的班组每月开展几次安全活动？', ['没有开展', '一至两次', '三次以上']),
    choice('2', '您希望增加哪些内容？', ['事故案例分析', '应急演练和空气呼吸器佩戴练习', '特殊作业票的填写与现场确认', '设备操作规程']),
    choice('1', '您是否清楚本岗位的应急处置步骤？', ['清楚', '基本清楚', '不清楚']),
    { QUESTIONTYPE: '3', QUESTIONDRY: '对改进安全工作，您还有什么建议？' },
  ].map((question, index) => ({ QUESTION_ID: `question-${index + 1}`, ...question })),
}

/**
 * Held in memory by user id, so a restart empties it.
 */
export const answered = new Map<string, { QUESTION_ID: string, ANSWER: string }[]>()
export const isAsked = ({ USERNAME, USER_ID }: Person) => USERNAME === '13800000001' && !answered.has(USER_ID)
