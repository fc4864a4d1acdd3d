// The calls of the personal pages: signature, face, feedback, personnel, schedule and questionnaire.
import type { Person } from '../enterprise/people'
import { keepFile } from '../enterprise/files'
import { signature } from '../enterprise/signatures'
import { type Call, type Calls, newId, now, Refusal } from '../http/call'
import { answered, isAsked, survey, SURVEY_ID } from './survey'

/**
 * An empty file counts as none. Callers get the path under which the picture was kept.
 */
function sentFile({ files }: Call): string {
  if (!files.FFILE?.content.length) throw new Refusal('没有收到图片')
  return keepFile(files.FFILE)
}

/**
 * Maps a user id to the path of the signature. One user starts with a signature; others read an
 * empty string until they send one.
 */
const signatures = new Map([['user-01', keepFile(signature('周启明'))]])

/** Every second picture fits; that of 13800000005 never does. */
const faces = new Map<string, number>()
/**
 * Both face calls share this count for a user. The first picture makes it 1 and fails, the second
 * makes it 2 and fits, the third fails again, whichever call brought them. A call without a
 * picture is refused before it counts.
 */
function fits(call: Call, userId = '') {
  sentFile(call)
  faces.set(userId, (faces.get(userId) ?? 0) + 1)
  return userId !== 'user-05' && faces.get(userId)! % 2 === 0
}

/** Screenshots that a feedback can name. */
const pictures = new Set<string>()

/** Only people in training have these. */
const training: Record<string, object> = {
  'user-01': { ISSTUDENT: 1, SEX_NAME: '男', SEX: '1', PERSONNEL_TYPE_NAME: '管理人员', ENTRY_DATE: '2009-07-01', TYPE_OF_WORK_NAME: '注册安全工程师' },
  'user-02': { ISSTUDENT: '1', SEX: '男', PERSONNEL_TYPE_NAME: '操作人员', ENTRY_DATE: '2021-03-15', TYPE_OF_WORK_NAME: '加氢工艺作业' },
}

interface Schedule { id: string, user: Person, day: string, title: string, desc: string }
const schedules: Schedule[] = []
/**
 * An empty day means today, taken from the first ten characters of the current time. Entries are
 * matched by the same `Person` object, not by its id.
 */
const scheduleOf = (user: Person, day = '') => schedules.filter(entry => entry.user === user && entry.day === (day || now().slice(0, 10)))

export const calls: Calls = {
  'app/user/geUserInfoSign': ({ user }) => ({ IMGURL: signatures.get(user.USER_ID) ?? '' }),
  'app/user/updateUserSign': call => void signatures.set(call.user.USER_ID, sentFile(call)),

  'app/user/compareFaceForH5Pic': call => (fits(call, call.fields.USER_ID) ? {} : { result: 'error', msg: '未识别到人脸，请正对屏幕' }),
  'app/user/editUserFacePic': call => (fits(call, call.user.USER_ID) ? {} : { result: 'error' }),

  'app/feedback/upload'(call) {
    const imgPath = sentFile(call)
    // Remembered so that a later feedback can name only screenshots that were uploaded here.
    pictures.add(imgPath)
    return { imgPath }
  },
  'app/feedback/add'({ fields }) {
    // Whatever stands before the first semicolon is dropped: ";a;b" gives a and b, while a plain
    // "a" gives nothing and is refused. One unknown path is enough to refuse the whole feedback.
    const sent = (fields.FEEDBACK_IMG ?? '').split(';').slice(1)
    if (!sent.length || !sent.every(path => pictures.has(path))) throw new Refusal('截图没有上传成功，请重新提交')
  },

  'app/user/goEditUser': ({ user }) => ({
    pd: { NAME: user.NAME, DEPARTMENT_NAME: user.DEPARTMENT_NAME, POST_NAME: user.POST_NAME, ...training[user.USER_ID] },
  }),

  'app/schedule/getData': ({ fields, user }) => ({ varList: scheduleOf(user, fields.CDATA).map(({ id, title, desc }) => ({ id, title, desc })) }),
  'app/schedule/add'({ fields, user }) {
    // Keeps a user to one entry a day; changing it goes through the edit call.
    if (scheduleOf(user, fields.CDATA).length) throw new Refusal('当天已有日程')
    schedules.push({ id: newId(), user, day: fields.CDATA ?? '', title: fields.TITLE ?? '', desc: fields.FHDESC ?? '' })
  },
  'app/schedule/edit'({ fields, user }) {
    // The search covers only the user's own entries of that day, so another person's id, or the
    // right id with a wrong day, is not found.
    const entry = scheduleOf(user, fields.CDATA).find(({ id }) => id === fields.SCHEDULE_ID)
    if (!entry) throw new Refusal('日程不存在')
    Object.assign(entry, { title: fields.TITLE, desc: fields.FHDESC })
  },

  'app/survey/getQuestions'({ fields }) {
    if (fields.SURVEY_ID !== SURVEY_ID) throw new Refusal('问卷不存在或已结束')
    return { pd: { TITLE: survey.TITLE }, questions: survey.questions }
  },
  'app/surveyanswer/submit'({ fields, user }) {
    const sent = JSON.parse(fields.questions || '[]') as { QUESTION_ID: string, ANSWER: string }[]
    if (!isAsked(user)) throw new Refusal('您已提交过这份问卷')
    // Each question needs an answer that is not empty. The order in which they are sent does not
    // matter, because they are matched by id.
    if (!survey.questions.every(({ QUESTION_ID }) => sent.find(question => question.QUESTION_ID === QUESTION_ID)?.ANSWER)) throw new Refusal('问卷没有答完')
    // Storing the answers also makes `isAsked` false for this user, which is what refuses a second
    // submission.
    answered.set(user.USER_ID, sent)
  },
}

export const openCalls = ['app/survey/getQuestions']
