// Safety notices: each reader has a read mark of his own and, where the notice asks for one, gives one reply.
import { named } from '../frame/calls'
import { keepFile } from '../enterprise/files'
import type { Person } from '../enterprise/people'
import { film, plan } from '../enterprise/sampleFiles'
import { type Calls, now, Refusal, timeText } from '../http/call'

/**
 * Serves the safety notices and keeps one receipt for each notice and reader. `receiptOf` makes a
 * receipt when it is first needed and returns the same object from then on, so a change made by
 * `edit` shows in the count, the list and the detail. The read mark in TYPE and the reply are
 * separate: a call may bring one or both, and only a notice with REPLYSTATUS "1" takes a reply.
 */
interface Notice {
  NOTIFICATION_ID: string
  TITLE: string
  LEVEL: string
  CREATETIME: string
  NOTIFICATIONCONTENT: string
  VIDEO_ROUTE: string
  fileList: { SECURITYNOTICE_FILES_ID: string, FILENAME: string, CONFIRM_MESSAGE_SIGN_ROUTE: string }[]
  REPLYSTATUS: '0' | '1'
}
interface Receipt { TYPE: string, REPLYCONTENT: string, REPLYDATE: string }

const notice = (id: string, LEVEL: string, hoursAgo: number, TITLE: string, NOTIFICATIONCONTENT: string, more: Partial<Notice> = {}): Notice => ({
  NOTIFICATION_ID: `safety-notice-${id}`, LEVEL, TITLE, NOTIFICATIONCONTENT, CREATETIME: timeText(new Date(Date.now() - hoursAgo * 3_600_000)),
  VIDEO_ROUTE: '', fileList: [], REPLYSTATUS: '0', ...more,
})
const document = (FILENAME: string, CONFIRM_MESSAGE_SIGN_ROUTE: string) => ({ SECURITYNOTICE_FILES_ID: `file-${FILENAME}`, FILENAME, CONFIRM_MESSAGE_SIGN_ROUTE })

const notices = [
  notice('storm', '紧急通知', 1, '雷雨大风橙色预警，停止室外高处和吊装作业', '<p>今日 15:00 至 22:00 有 8～10 级阵风。</p><p><b>请各班组回复停工时间和人员撤离情况。</b></p>', {
    REPLYSTATUS: '1', VIDEO_ROUTE: keepFile(film), fileList: [document('恶劣天气应急处置卡.pdf', keepFile(plan))],
  }),
  notice('drill', '重要通知', 30, '本周五甲醇罐区综合应急演练', '<p>请参演人员确认到位时间。</p>', { REPLYSTATUS: '1' }),
  notice('heat', '一般通知', 70, '高温天气作息时间调整', '<p>即日起 11:30 至 14:30 停止露天作业。</p>'),
  notice('rules', '一般通知', 200, '新版劳动防护用品发放标准', '<p>标准见附件。</p>', { fileList: [document('劳动防护用品发放标准.pdf', '/upload/missing.pdf')] }),
]

const receipts = new Map<string, Receipt>()
function receiptOf({ NOTIFICATION_ID, CREATETIME }: Notice, { USER_ID }: Person): Receipt {
  const key = `${NOTIFICATION_ID} ${USER_ID}`
  // The drill notice counts as read and answered for every reader from the start. Its filled
  // REPLYDATE makes `edit` refuse another reply.
  const isAnswered = NOTIFICATION_ID === 'safety-notice-drill'
  const receipt = receipts.get(key) ?? { TYPE: isAnswered ? '1' : '0', REPLYCONTENT: isAnswered ? '13:50 到位，共 6 人。' : '', REPLYDATE: isAnswered ? CREATETIME : '' }
  // Stored even when the receipt is only being read. Without this, `edit` would change an object
  // that nobody finds again.
  receipts.set(key, receipt)
  return receipt
}

function found(id?: string): Notice {
  const notice = notices.find(({ NOTIFICATION_ID }) => NOTIFICATION_ID === id)
  if (!notice) throw new Refusal('通知不存在或已删除')
  return notice
}

export const safetyNotices: Calls = {
  'app/trafficNotice/countCheck': ({ user }) => ({ count: notices.filter(notice => receiptOf(notice, user).TYPE !== '1').length }),

  'app/trafficNotice/listForCp': ({ fields }) => ({
    varList: notices.filter(({ TITLE }) => TITLE.includes((fields.TITLE ?? '').trim())).map(notice => {
      // The list carries only the heading fields and the reader's mark; content, files and reply
      // come with `goEdit`.
      const { NOTIFICATION_ID, TITLE, LEVEL, CREATETIME } = notice
      return { NOTIFICATION_ID, TITLE, LEVEL, CREATETIME, TYPE: receiptOf(notice, named(fields.USER_ID)).TYPE }
    }),
  }),

  'app/trafficNotice/goEdit'({ fields }) {
    const notice = found(fields.NOTIFICATION_ID)
    // Notice and receipt share no key, so neither hides a value of the other. A new field in
    // either has to keep it that way.
    return { pd: { ...notice, ...receiptOf(notice, named(fields.USER_ID)) } }
  },

  /** Sets the read mark or takes the reply, whichever is sent. */
  'app/trafficNotice/edit'({ fields }) {
    const notice = found(fields.NOTIFICATION_ID)
    const receipt = receiptOf(notice, named(fields.USER_ID))
    // This comes before the checks of the reply, so the mark stays even when the reply in the same
    // call is refused.
    if (fields.TYPE) receipt.TYPE = fields.TYPE
    // A missing reply means the call was only about the mark. An empty one goes on and is refused
    // below.
    if (fields.REPLYCONTENT === undefined) return
    if (notice.REPLYSTATUS !== '1') throw new Refusal('该通知不需要回复')
    // REPLYDATE is written together with the reply, which is what limits each reader to one.
    if (receipt.REPLYDATE) throw new Refusal('您已回复过该通知')
    if (!fields.REPLYCONTENT) throw new Refusal('回复内容不能为空')
    Object.assign(receipt, { REPLYCONTENT: fields.REPLYCONTENT, REPLYDATE: now() })
  },
}
