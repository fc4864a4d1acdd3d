// Notices: those of the platform, and those of the enterprise with each user's own receipt.
import { type Calls, newId, Refusal, timeText } from '../http/call'
import { people } from '../enterprise/people'
import { FILE_HOST, keepFile } from '../enterprise/files'
import { drawing, plan } from '../enterprise/sampleFiles'
import escapeRoutes from '../samples/escape-routes.svg?raw'
import wind from '../samples/wind.svg?raw'

/**
 * FILEPATH is the stored path without the file host, unlike the picture addresses inside CONTENT.
 */
interface Notice { NOTICE_ID: string, SYNOPSIS: string, CREATTIME: string, CONTENT: string, FILEPATH?: string }
/**
 * One user's copy of an enterprise notice. TYPE is "0" while unread and "1" once opened; `notice`
 * points to the shared object, so its text isn't duplicated for each user.
 */
interface Receipt { NOTICECORPUSERID_ID: string, userId: string, notice: Notice, TYPE: '0' | '1' }

/**
 * A page needs the full address, so the host is put before the stored path: /FennoryFile/upload/
 * and then the file's name.
 */
const picture = (name: string, drawn: string) => FILE_HOST + keepFile(drawing(name, drawn))
/**
 * Called while the module loads, so the times are relative to the server's start and don't move on
 * while it runs.
 */
const hoursAgo = (hours: number) => timeText(new Date(Date.now() - hours * 3_600_000))

/**
 * Each row needs four cells, in the order of the table's headings: kind of work, validity, gas
 * analysis, weather.
 */
const rules = [
  ['动火作业', '特级、一级 8 小时，二级 72 小时', '作业前 30 分钟内', '升级为特级管理'],
  ['受限空间作业', '24 小时', '作业前 30 分钟内，作业中每 2 小时', '原则上不安排'],
  ['高处作业', '7 天', '按需', '五级风以上停止'],
  ['吊装作业', '以作业票为准', '不需要', '六级风以上停止'],
  ['临时用电作业', '15 天', '火灾爆炸场所需要', '雨天停止露天接线'],
  ['动土作业', '以作业票为准', '按需', '雨后重新确认边坡'],
]
const clauses = [
  '作业申请人必须到现场核对作业地点、介质和隔离措施，不得代签、补签。',
  '监护人不得离开现场，不得同时监护两处作业；确需离开时，作业立即停止。',
  '气体分析的取样点必须有代表性，容积较大的设备上、中、下各部位都要取样。',
  '作业中断超过 60 分钟，应当重新分析、重新确认安全措施。',
  '作业结束后，验收人到现场确认无遗留火种、工具和人员，再签字归档。',
]
const longNotice = `
<h3>一、适用范围</h3><p>本通知适用于厂区内全部特殊作业，承包商作业同样执行。高温季节（6 月 15 日至 9 月 15 日）期间，各车间每日早会宣读作业计划。</p>
<p>下列作业在手机上申请和审批：<a href="#/pages/application/equipment-overhaul/home" target="_blank">设备检修作业</a>、<a href="#/pages/application/limit-space-approve/limit-space-approve-list">受限空间进入作业</a>。</p>
<h3>二、作业票有效期与分析要求</h3>
<table border="1" style="width: 900px"><thead><tr><th>作业类别</th><th>有效期</th><th>气体分析</th><th>高温与恶劣天气</th></tr></thead>
<tbody>${rules.map(row => `<tr>${row.map(cell => `<td>${cell}</td>`).join('')}</tr>`).join('')}</tbody></table>
<h3>三、现场要求</h3><ol>${clauses.map(clause => `<li>${clause}</li>`).join('')}</ol>
<h3>四、紧急疏散</h3><p>听到连续短促警报时，沿绿色路线向集合点撤离，并注意风向，向上风侧转移。</p>
<p><img src="${picture('escape-routes', escapeRoutes)}" alt="厂区疏散路线图" width="1200"></p><p><img src="${picture('wind', wind)}" alt="风向标"></p>
<h3>五、责任追究</h3>${clauses.map((_, index) => `<p>5.${index + 1}　违反第三条第 ${index + 1} 款的，停止作业并组织重新培训，考试合格后方可上岗；造成后果的按制度处理。</p>`).join('')}
<p style="text-align: right">安全环保部</p>`

// As a careless or hostile author would write it: the app has to show the text alone.
const scriptedNotice = `<p>今晚 20:00 至 22:00 平台维护，期间可能无法提交作业票。</p>
<script>document.body.innerHTML = '页面被通知中的脚本改写'</script>
<img src="/no-such-picture.png" onerror="document.body.innerHTML = '页面被通知中的图片改写'">
<p><a href="javascript:document.body.remove()">查看维护说明</a></p>
<img src="/static/logo.svg" alt="平台" width="120" height="120" usemap="#way-out">
<map name="way-out"><area shape="default" href="#/pages/index/index?index=2"></map>`

const notice = (id: string, CREATTIME: string, SYNOPSIS: string, CONTENT: string, FILEPATH?: string): Notice =>
  ({ NOTICE_ID: `notice-${id}`, SYNOPSIS, CREATTIME, CONTENT, FILEPATH })

/**
 * Nothing sorts the notices later; the newest has to stand first here and in the enterprise's
 * list.
 */
const platformNotices = [
  notice('season', hoursAgo(3), '关于开展危险化学品企业夏季安全风险专项排查的通知，请各企业于本月底前完成自查并上报结果',
    '<p>请各企业对照夏季“四防”要求（防雷、防汛、防高温、防泄漏），组织一次全面排查。</p><p>发现的隐患通过“隐患快报”登记，重大隐患当日上报。</p>'),
  notice('maintenance', hoursAgo(150), '平台维护通知', scriptedNotice),
]
const enterpriseNotices = [
  notice('special-work', hoursAgo(2), '关于加强高温季节特殊作业管理的通知', longNotice),
  notice('drill', hoursAgo(50), '甲醇罐区泄漏综合应急演练安排', '<p>本周五 14:00 在甲醇罐区组织综合应急演练，方案见附件，请参演人员提前 10 分钟到位。</p>', keepFile(plan)),
  notice('helmets', hoursAgo(290), '新安全帽领用通知', '<p>安全帽已到货，各班组凭旧帽到储运车间换领。</p>'),
]

/**
 * Gives every person, in whichever enterprise, a receipt for each of the three notices. The last
 * notice starts as read and the others as unread, so each user begins with a red point of 2. The
 * choice goes by position: a notice added at the end would become the read one.
 */
let receipts: Receipt[] = people.flatMap(({ USER_ID }) => enterpriseNotices.map((notice, index) =>
  ({ NOTICECORPUSERID_ID: newId(), userId: USER_ID, notice, TYPE: index === enterpriseNotices.length - 1 ? '1' : '0' })))

/**
 * Takes the keyword first and returns the test for a notice. A missing or blank keyword becomes
 * empty text, which every title includes, so the whole list passes.
 */
const matches = (words = '') => ({ SYNOPSIS }: Notice) => SYNOPSIS.includes(words.trim())
/**
 * Lists carry the title and time only; the content comes with the call that opens a notice.
 */
const listed = ({ SYNOPSIS, CREATTIME }: Notice) => ({ SYNOPSIS, CREATTIME })

export const notices: Calls = {
  'app/notice/getRedPoint': ({ user }) => ({ count: receipts.filter(({ userId, TYPE }) => userId === user.USER_ID && TYPE === '0').length }),

  'app/notice/list': ({ fields }) =>
    ({ varList: platformNotices.filter(matches(fields.KEYWORDS)).map(notice => ({ NOTICE_ID: notice.NOTICE_ID, ...listed(notice) })) }),

  'app/notice/listForCp': ({ fields, user }) => ({
    varList: receipts.filter(({ userId, notice }) => userId === user.USER_ID && matches(fields.KEYWORDS)(notice))
      .map(({ notice, NOTICECORPUSERID_ID, TYPE }) => ({ NOTICECORP_ID: notice.NOTICE_ID, NOTICECORPUSERID_ID, TYPE, ...listed(notice) })),
  }),

  'app/notice/goEdit'({ fields }) {
    // Despite its name, the field carries the notice's own id here, such as "notice-season",
    // because platform notices have no receipts. Opening one therefore changes no read state.
    const pd = platformNotices.find(({ NOTICE_ID }) => NOTICE_ID === fields.NOTICECORPUSERID_ID)
    if (!pd) throw new Refusal('通知不存在或已删除')
    return { pd }
  },

  'app/notice/goEditForPc'({ fields, user }) {
    // The receipt must also belong to the signed-in user; the id of someone else's is refused just
    // like an unknown one.
    const receipt = receipts.find(entry => entry.NOTICECORPUSERID_ID === fields.NOTICECORPUSERID_ID && entry.userId === user.USER_ID)
    if (!receipt) throw new Refusal('通知不存在或已删除')
    // Opening is what marks a notice as read: it lowers the count of getRedPoint and allows the
    // deletion below. Opening it again changes nothing.
    receipt.TYPE = '1'
    return { pd: receipt.notice }
  },

  'app/notice/delete'({ fields }) {
    const receipt = receipts.find(entry => entry.NOTICECORPUSERID_ID === fields.NOTICECORPUSERID_ID)
    if (!receipt) throw new Refusal('通知不存在或已删除')
    // An unread notice has to be opened through goEditForPc first; only the one that starts as
    // read can be deleted straight away.
    if (receipt.TYPE === '0') throw new Refusal('未读通知不能删除')
    // Removes this one receipt; the notice itself and the receipts of other users stay. The list
    // is replaced by a new one, which is why it is declared with `let`.
    receipts = receipts.filter(entry => entry !== receipt)
  },
}
