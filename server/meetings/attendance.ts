// Safety meetings, and who has signed for them.
import { named } from '../frame/calls'
import { people, type Person } from '../enterprise/people'
import { keepFile } from '../enterprise/files'
import { film, photo, plan } from '../enterprise/sampleFiles'
import { signature } from '../enterprise/signatures'
import { type Calls, Refusal, timeText } from '../http/call'

/**
 * Keeps the safety meetings in memory and records who has signed for them. An entry in
 * `attendances` is the whole record of an attendance: `mayAttend` reads it for the count and the
 * sign-in, and `goEdit` derives the shown status and picture from it. Signing adds an entry and
 * leaves the meeting itself unchanged. The sign-in goes by the calling `user`, whereas `goEdit`
 * finds the person by the USER_ID field.
 */
interface Meeting {
  SAFETY_MEETING_ID: string
  MEETING_TITLE: string
  /** "1" the regular meeting, "2" the committee's. */
  MEETING_TYPE: string
  /** "0" not begun, "1" in progress, "2" ended. */
  MEETING_STATUS: string
  MEETING_DATE_START: string
  ISSIGN: string
  HOST_PERSON: string
  RECORDER: string
  MEETING_CONTENT: string
  VIDEO_SIGN_ROUTE: string
  fileList: { SAFETY_MEETING_FILES_ID: string, FILENAME: string, CONFIRM_MESSAGE_SIGN_ROUTE: string }[]
  imgList: { FILEPATH: string }[]
}

/**
 * The first 16 characters keep the time down to the minute and drop the seconds. A negative number
 * gives a time in the past.
 */
const minutesFromNow = (minutes: number) => timeText(new Date(Date.now() + minutes * 60_000)).slice(0, 16)

/**
 * The bracketed strings are type, status and whether a signature is wanted, in that order. `more`
 * is spread last, so it can replace a default, as the committee's meeting does with its host.
 */
function meeting(id: string, MEETING_TITLE: string, [MEETING_TYPE, MEETING_STATUS, ISSIGN]: string[], start: number, MEETING_CONTENT: string, more: Partial<Meeting> = {}): Meeting {
  return {
    SAFETY_MEETING_ID: `meeting-${id}`, MEETING_TITLE, MEETING_TYPE: MEETING_TYPE!, MEETING_STATUS: MEETING_STATUS!, ISSIGN: ISSIGN!, MEETING_DATE_START: minutesFromNow(start),
    HOST_PERSON: '周启明', RECORDER: '赵静怡', MEETING_CONTENT, VIDEO_SIGN_ROUTE: '', fileList: [], imgList: [], ...more,
  }
}

/**
 * Starts are minutes from the moment of loading: -20 began twenty minutes ago, and 2 * 1440 = 2880
 * lies two days ahead. The order counts, because the last entry gets everybody's signature below.
 */
const meetings = [
  meeting('tanks', '甲醇罐区泄漏处置专题例会', ['1', '1', '1'], -20, `<p><b>一、情况通报</b></p><p>T-102 储罐罐根阀法兰渗漏，已关闭前切断阀并降低液位至 40%。</p>
    <script>document.body.innerHTML = '页面被会议内容中的脚本改写'</script><p><b>二、要求</b></p><ol><li>今日 18:00 前更换垫片和螺栓</li><li>罐区 30 米内停止动火</li><li>每小时记录一次可燃气体示值</li></ol>`, {
    VIDEO_SIGN_ROUTE: keepFile(film), imgList: [{ FILEPATH: keepFile(photo('flange')) }, { FILEPATH: keepFile(photo('detector')) }],
    fileList: [{ SAFETY_MEETING_FILES_ID: 'file-drill', FILENAME: '1#罐区演练方案.pdf', CONFIRM_MESSAGE_SIGN_ROUTE: keepFile(plan, '1#罐区演练方案.pdf') }],
  }),
  meeting('shift', '合成车间周安全例会', ['1', '1', '0'], -45, '<p>学习上周违章通报，讨论夏季防暑措施。</p>'),
  meeting('committee', '安委会第三季度会议', ['2', '0', '1'], 2 * 1440, '<p>审议重大隐患治理方案和安全投入计划。</p>', { HOST_PERSON: '沈博文' }),
  meeting('contractors', '承包商入厂安全交底会', ['1', '2', '1'], -6 * 1440, '<p>通报检修期间的作业许可要求。</p>'),
]

/** Signatures by meeting and user. */
const attendances = new Map<string, string>()
const keyOf = ({ SAFETY_MEETING_ID }: Meeting, { USER_ID }: Person) => `${SAFETY_MEETING_ID} ${USER_ID}`
const signatureOf = (meeting: Meeting, user: Person) => attendances.get(keyOf(meeting, user))
// The ended meeting starts out signed by everybody. A meeting appended to the list would take its
// place here.
for (const person of people) attendances.set(keyOf(meetings.at(-1)!, person), keepFile(signature(person.NAME)))

/**
 * Signing makes this false, so the meeting drops out of that user's `countCheck` with the next
 * call.
 */
const mayAttend = (meeting: Meeting, user: Person) => meeting.MEETING_STATUS === '1' && meeting.ISSIGN === '1' && !signatureOf(meeting, user)

function found(id?: string): Meeting {
  const meeting = meetings.find(({ SAFETY_MEETING_ID }) => SAFETY_MEETING_ID === id)
  if (!meeting) throw new Refusal('会议不存在或已删除')
  return meeting
}

export const attendance: Calls = {
  'app/safetymeeting/countCheck': ({ user }) => ({ count: meetings.filter(meeting => mayAttend(meeting, user)).length }),

  'app/safetymeeting/listForSafetyMeeting': ({ fields }) => ({
    page: { totalPage: 1 },
    varList: meetings.filter(({ MEETING_TITLE }) => MEETING_TITLE.includes((fields.MEETING_TITLE ?? '').trim()))
      .map(({ SAFETY_MEETING_ID, MEETING_TITLE, MEETING_TYPE, MEETING_STATUS, MEETING_DATE_START }) =>
        ({ SAFETY_MEETING_ID, MEETING_TITLE, MEETING_TYPE, MEETING_STATUS, MEETING_DATE_START })),
  }),

  'app/safetymeeting/goEdit'({ fields }) {
    const meeting = found(fields.SAFETY_MEETING_ID)
    const signed = signatureOf(meeting, named(fields.USER_ID))
    return { pd: { ...meeting, ATTENDANCE_STATUS: signed ? '1' : '0', SIGNATUREPICTURE: signed ?? '' } }
  },

  'app/safetymeeting/edit'({ fields, files, user }) {
    const meeting = found(fields.SAFETY_MEETING_ID)
    if (meeting.MEETING_STATUS !== '1') throw new Refusal('会议未在进行中，不能签到')
    // The status has been tested above, so only two reasons are left: already signed, or no
    // signature wanted.
    if (!mayAttend(meeting, user)) throw new Refusal(signatureOf(meeting, user) ? '您已签到' : '该会议不需要签到')
    if (!files.signPhoto || fields.ATTENDANCE_STATUS !== '1') throw new Refusal('缺少签字')
    // The picture is kept only after every check has passed, so a refused sign-in stores no file.
    attendances.set(keyOf(meeting, user), keepFile(files.signPhoto))
  },
}
