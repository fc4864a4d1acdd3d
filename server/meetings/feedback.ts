// Meetings on which everybody gives a feedback and signs it.
import { named } from '../frame/calls'
import { attach, attachedTo } from '../enterprise/attachments'
import { keepFile } from '../enterprise/files'
import { people, type Person } from '../enterprise/people'
import { photo } from '../enterprise/sampleFiles'
import { signature } from '../enterprise/signatures'
import { type Calls, Refusal, timeText } from '../http/call'

/**
 * Serves meetings that ask each person for a text and then for a signature. `confirm` stores the
 * text under a participation id and returns that id; `upload` expects it back as FOREIGN_KEY and
 * attaches the signature to it. An upload without a stored text is refused, so `confirm` has to
 * come first. The signature closes the feedback and moves the meeting to the other half of the
 * list.
 */
const SIGNATURE = 106

const topics = [
  '动火作业升级管理', '受限空间气体检测', '氢气管道跨接检查', '装卸台静电接地', '安全阀校验计划', '防火堤雨水阀管理', '交接班记录要求', '消防泵启动试验',
  '劳动防护用品佩戴', '危废暂存间防渗', '盲板抽堵挂牌', '夜间巡检路线', '配电室挡鼠板', '洗眼器冲洗', '应急物资清点',
]
/**
 * Creation times step back 31 hours per place, starting 2 hours ago: 2, 33, 64 and so on. The list
 * is therefore newest first without sorting.
 */
const meetings = topics.map((topic, place) => ({
  SAFETY_MEETING_ID: `feedback-${place + 1}`, SAFETY_MEETING_TITLE: `${topic}专题会`, NAME: place % 3 ? '赵静怡' : '周启明',
  SAFETY_MEETING_CONTENT: `请各班组对照检查“${topic}”的落实情况。\n反馈存在的困难和需要的支持。`, CREATTIME: timeText(new Date(Date.now() - (place * 31 + 2) * 3_600_000)),
}))

/** What someone has said to a meeting, by the id of his participation. It counts as given once it is signed. */
const texts = new Map<string, string>()
const partOf = (meetingId: string, { USER_ID }: Person) => `${meetingId}-${USER_ID}`
const signaturesOf = (meetingId: string, user: Person) => attachedTo(partOf(meetingId, user), SIGNATURE)

// The last three of the fifteen meetings start out answered and signed by everybody, so both
// halves of the list have rows.
for (const { SAFETY_MEETING_ID } of meetings.slice(-3)) {
  for (const person of people) {
    texts.set(partOf(SAFETY_MEETING_ID, person), '已逐项检查，无异常。')
    attach(partOf(SAFETY_MEETING_ID, person), SIGNATURE, signature(person.NAME))
  }
}
const picture = keepFile(photo('cabinet'))

function found(id?: string) {
  const meeting = meetings.find(({ SAFETY_MEETING_ID }) => SAFETY_MEETING_ID === id)
  if (!meeting) throw new Refusal('例会不存在或已删除')
  return meeting
}

export const feedback: Calls = {
  'app/safetyMeeting/list'({ query, user }) {
    // "1" selects the signed meetings, anything else the unsigned ones. A text without its
    // signature leaves the meeting among the unsigned.
    const rows = meetings.filter(({ SAFETY_MEETING_ID }) => Boolean(signaturesOf(SAFETY_MEETING_ID, user).length) === (query.selectType === '1'))
    const [count, current] = [Number(query.showCount), Number(query.currentPage)]
    // Pages count from 1. With 12 rows, a count of 10 and page 2, the slice is 10 to 20, which
    // gives the last two rows, and `totalPage` is 2.
    return { page: { totalPage: Math.ceil(rows.length / count) }, varList: rows.slice((current - 1) * count, current * count) }
  },

  'app/safetyMeeting/goEdit'({ fields }) {
    const { SAFETY_MEETING_ID, ...meeting } = found(fields.SAFETY_MEETING_ID)
    const user = named(fields.USER_ID)
    return {
      pd: { SAFETY_MEETING_ID, ...meeting, FEED_BACK: texts.get(partOf(SAFETY_MEETING_ID, user)) ?? '' },
      imgs: [{ FILEPATH: picture }], singImgs: signaturesOf(SAFETY_MEETING_ID, user),
    }
  },

  /** Can be given anew until it is signed. */
  'app/safetyMeeting/confirm'({ fields }) {
    const { SAFETY_MEETING_ID } = found(fields.SAFETY_MEETING_ID)
    const user = named(fields.USER_ID)
    if (!fields.FEED_BACK) throw new Refusal('缺少反馈意见')
    if (signaturesOf(SAFETY_MEETING_ID, user).length) throw new Refusal('您已反馈过该例会')
    const SAFETY_MEETING_PEOPLE_ID = partOf(SAFETY_MEETING_ID, user)
    texts.set(SAFETY_MEETING_PEOPLE_ID, fields.FEED_BACK)
    return { result: undefined, code: 0, pd: { SAFETY_MEETING_PEOPLE_ID } }
  },

  'app/safetyMeeting/upload'({ fields, files }) {
    // Form fields are text, so the number is turned into text for the comparison.
    if (!files.FFILE || fields.TYPE !== String(SIGNATURE) || !texts.has(fields.FOREIGN_KEY ?? '')) throw new Refusal('签字没有对应的反馈')
    attach(fields.FOREIGN_KEY!, SIGNATURE, files.FFILE)
  },
}
