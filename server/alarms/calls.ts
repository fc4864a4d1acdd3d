// What the enterprise's cameras have seen: alarms that were raised by themselves, and video records.
import { FILE_HOST, keepFile } from '../enterprise/files'
import { corpinfoId } from '../enterprise/people'
import { film, photo, type Scene } from '../enterprise/sampleFiles'
import { type Calls, Refusal, timeText } from '../http/call'

/**
 * Stored once and shared by every alarm that names no film of its own.
 */
const clip = keepFile(film)
/**
 * Counts back from the moment the module is loaded, so the samples look recent after each start:
 * 0.3 hours is 18 minutes ago.
 */
const hoursAgo = (hours: number) => timeText(new Date(Date.now() - hours * 3_600_000))

/**
 * The shared clip is used only where the last argument is left out. The alarm `fence` passes a
 * value of its own, which takes its place.
 */
const alarm = (id: string, VIDEONAME: string, TYPE: string, hours: number, scene: Scene, VIDEO_PATH = clip) => ({
  AIWARNING_ID: `alarm-${id}`, CORPINFO_ID: corpinfoId, VIDEONAME, TYPE, CREATTIME: hoursAgo(hours), IMG_PATH: keepFile(photo(scene)), VIDEO_PATH,
})
const alarms = [
  alarm('helmet', '装卸台 2 号鹤位', '未佩戴安全帽', 0.3, 'railing'),
  alarm('smoke', '甲醇罐区东侧', '烟火识别', 2, 'flange'),
  alarm('absence', '合成车间控制室', '人员离岗', 9, 'cabinet'),
  alarm('fence', '危废暂存间门口', '越界闯入', 28, 'passage', ''),
]

/** A web page on its own, film included: it stands in the app as a stranger, and gets nothing from this server. */
const player = new TextEncoder().encode(`<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<body style="margin: 0; background: #000"><video src="data:video/mp4;base64,${Buffer.from(film.content).toString('base64')}" style="width: 100%; height: 100vh" autoplay muted loop controls playsinline></video>`)
/**
 * `VIDEOURL` is passed on as it is given. The player page therefore gets the file host put before
 * its path here, whereas an alarm's `IMG_PATH` and `VIDEO_PATH` hold just what `keepFile` returns.
 */
const video = (id: string, VIDEONAME: string, hours: number, VIDEOURL: string) =>
  ({ VIDEOMANAGER_ID: `video-${id}`, CORPINFO_ID: corpinfoId, VIDEONAME, OPDATE: hoursAgo(hours), VIDEOURL })
const videos = [
  video('tanks', '甲醇罐区全景', 5, FILE_HOST + keepFile({ name: 'player.html', type: 'text/html; charset=utf-8', content: player })),
  video('gate', '2 号门岗', 30, ''),
  // As a careless or hostile author would write it: it must not run.
  video('hostile', '消防泵房', 80, 'javascript:parent.document.body.remove()'),
]

/**
 * Compares strictly, so a request without an id finds nothing and is refused in the same way as
 * one with an unknown id.
 */
function found<T>(rows: readonly T[], key: keyof T, id?: string): T {
  const row = rows.find(entry => entry[key] === id)
  if (!row) throw new Refusal('记录不存在或已删除')
  return row
}

/**
 * Alarms are listed for the enterprise of the signed-in user, videos for the one that the request
 * names. The keyword is searched in an alarm's camera name and type, joined by a space, but only
 * in a video's name. A missing keyword is replaced before `trim`, which would fail on undefined.
 */
export const calls: Calls = {
  'app/aiwarning/list': ({ fields, user }) => ({
    page: { totalPage: 1 },
    varList: alarms.filter(({ CORPINFO_ID, VIDEONAME, TYPE }) => CORPINFO_ID === user.CORPINFO_ID && `${VIDEONAME} ${TYPE}`.includes((fields.KEYWORDS ?? '').trim())),
  }),
  'app/aiwarning/goEdit': ({ fields }) => ({ pd: found(alarms, 'AIWARNING_ID', fields.AIWARNING_ID) }),

  'app/videomanager/list': ({ fields }) =>
    ({ varList: videos.filter(({ CORPINFO_ID, VIDEONAME }) => CORPINFO_ID === fields.CORPINFO_ID && VIDEONAME.includes((fields.KEYWORDS ?? '').trim())) }),
  'app/videomanager/goEdit': ({ fields }) => ({ pd: found(videos, 'VIDEOMANAGER_ID', fields.VIDEOMANAGER_ID) }),
}

/**
 * These have to match the keys of `calls` letter for letter. The alarm list isn't among them, and
 * it is the one call here that reads `user`.
 */
export const openCalls = ['app/aiwarning/goEdit', 'app/videomanager/list', 'app/videomanager/goEdit']
