// What can be studied: films and documents, each with its exercises.
import { FILE_HOST, keepFile } from '../enterprise/files'
import { lesson, photo, plan as planFile } from '../enterprise/sampleFiles'

export interface Question {
  QUESTION_ID: string
  /** One of four, several of four, true or false. */
  QUESTIONTYPE: '1' | '2' | '3'
  QUESTIONDRY: string
  OPTIONA: string
  OPTIONB: string
  OPTIONC: string
  OPTIOND: string
  right: string
  COURSEWAREID: string
  COURSEWARETYPE: string
}

export interface Courseware {
  COURSEWAREID: string
  CURRICULUMID: string
  /** A film or a document. */
  COURSEWARETYPE: '1' | '2'
  COURSEWARENAME: string
  COURSEWAREINTRODUCE: string
  /** The id of a film, the stored path of a document. */
  COURSEWAREFILES: string
  cover: string
  /** Length of a film in seconds. */
  VIDEOTIME: number
  category: string
  questions: Question[]
}

const covers = { leak: keepFile(photo('flange')), detector: keepFile(photo('detector')), passage: keepFile(photo('passage')) }
const film = FILE_HOST + keepFile(lesson)
const document = keepFile(planFile)

/** The films that the video service still has; one without a cover is of no use. */
export const films: Record<string, { COVERURL: string, PLAYURL: string }> = {
  'film-leak': { COVERURL: FILE_HOST + covers.leak, PLAYURL: film },
  'film-entry': { COVERURL: FILE_HOST + covers.passage, PLAYURL: film },
  'film-detector': { COVERURL: FILE_HOST + covers.detector, PLAYURL: film },
  'film-without-cover': { COVERURL: '', PLAYURL: film },
}

/** Categories of each kind of courseware. */
export const categories: Record<string, string[]> = { 1: ['岗位操作', '应急处置', '特殊作业', '事故警示'], 2: ['应急预案', '管理制度'] }
export const categoryId = (type: string, name: string) => `category-${type}-${categories[type]!.indexOf(name) + 1}`

type Asked = [type: Question['QUESTIONTYPE'], text: string, options: string[], right: string]

function courseware(id: string, COURSEWARENAME: string, category: string, file: string, introduction: string, more: { cover?: string, asked?: Asked[] } = {}): Courseware {
  const COURSEWARETYPE = id.startsWith('film') ? '1' : '2'
  return {
    COURSEWAREID: id, CURRICULUMID: 'course-1', COURSEWARETYPE, COURSEWARENAME, COURSEWAREINTRODUCE: introduction, COURSEWAREFILES: file, cover: more.cover ?? '',
    VIDEOTIME: COURSEWARETYPE === '1' ? 60 : 0, category: categoryId(COURSEWARETYPE, category),
    questions: (more.asked ?? []).map(([QUESTIONTYPE, QUESTIONDRY, [OPTIONA = '', OPTIONB = '', OPTIONC = '', OPTIOND = ''], right], index) => (
      { QUESTION_ID: `question-${id}-${index + 1}`, QUESTIONTYPE, QUESTIONDRY, OPTIONA, OPTIONB, OPTIONC, OPTIOND, right, COURSEWAREID: id, COURSEWARETYPE })),
  }
}

const trueOrFalse = ['正确', '错误']

export const leak = courseware('film-1', '甲醇泄漏应急处置', '应急处置', 'film-leak', '发现泄漏后的报警、撤离、切断和堵漏', {
  cover: covers.leak, asked: [
    ['1', '罐区发现甲醇泄漏，首先应当做什么？', ['取样化验', '报警并撤离下风向人员', '用水枪直接冲洗泄漏点', '继续装车后再处理'], 'B'],
    ['2', '进入泄漏区域堵漏，必须佩戴哪些防护用品？', ['正压式空气呼吸器', '普通口罩', '防静电防护服', '线手套'], 'AC'],
    ['3', '泄漏现场可以使用普通手机拍照留证。', trueOrFalse, 'B'],
    ['1', '甲醇蒸气与空气混合的爆炸下限约为多少？', ['0.6%', '1.4%', '6%', '15%'], 'C'],
  ],
})
export const entry = courseware('film-2', '受限空间作业安全要点', '特殊作业', 'film-entry', '先通风、再检测、后作业，作业中有人监护', {
  cover: covers.passage, asked: [
    ['1', '受限空间内氧含量的合格范围是多少？', ['15%～18%', '19.5%～21%', '23.5%～25%', '只要不低于 10%'], 'B'],
    ['2', '进入受限空间前要做好哪几项？', ['隔离与置换', '气体检测', '指定监护人', '关闭所有人孔'], 'ABC'],
    ['3', '监护人可以同时监护两处受限空间作业。', trueOrFalse, 'B'],
  ],
})
const detectorFilm = courseware('film-3', '可燃气体报警器的日常检查', '岗位操作', 'film-detector', '零点、示值、遮挡和检定标签', { cover: covers.detector })
export const goneFilm = courseware('film-4', '动火作业风险辨识（旧版）', '特殊作业', 'film-gone', '视频已从视频服务中删除')
export const plan = courseware('document-1', '甲醇罐区泄漏综合应急演练方案', '应急预案', document, '演练的分工、步骤和评估表', {
  cover: covers.leak, asked: [['3', '演练结束后要对效果进行评估并记录。', trueOrFalse, 'A'], ['1', '演练指令由谁下达？', ['任意操作工', '现场总指挥', '门卫', '承包商'], 'B']],
})
export const goneDocument = courseware('document-2', '班组安全活动手册', '管理制度', '', '文件还没有上传')
const lostDocument = courseware('document-3', '危险化学品装卸管理制度', '管理制度', '/upload/lost.pdf', '文件在服务器上已丢失', { cover: covers.passage })

export const library = [leak, entry, detectorFilm, goneFilm, plan, goneDocument, lostDocument]
