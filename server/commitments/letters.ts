// Personal safety letters: what one person promises another. A letter waits for its signature, then to be read.
import { people, type Person } from '../enterprise/people'
import { signatureOf } from '../enterprise/signatures'
import { newId, Refusal, timeText } from '../http/call'

interface Letter {
  PROMISE_ID: string
  TYPE: '0' | '1'
  TEXT: string
  PROMISE_TERM_START: string
  PROMISE_TERM_END: string
  CREATTIME: string
}
interface Entry {
  PROMISEPEOPLE_ID: string
  letter: Letter
  items: { COLLATERAL: string, PROMISEDETAIL_ID: string }[]
  promiser: Person
  covered: Person
  /**
   * Empty until the letter is signed. unsignedOf and lettersOf go by this field alone.
   */
  SIGNTIME: string
  FILEPATH: string
  ISREAD: 0 | 1
}

/**
 * The functions below hand out the entries themselves, and the calls sign them or mark them as
 * read in place.
 */
const entries: Entry[] = []

/**
 * The letter added first is the first to be signed. Someone unknown has none.
 */
export const unsignedOf = (user?: Person) => entries.find(entry => entry.promiser === user && !entry.SIGNTIME)

export function found(id?: string): Entry {
  const entry = entries.find(({ PROMISEPEOPLE_ID }) => PROMISEPEOPLE_ID === id)
  if (!entry) throw new Refusal('承诺书不存在')
  return entry
}

/** The signed letters that a person has made, or that were made to him; the latest first. */
export const lettersOf = (side: 'promiser' | 'covered', user?: Person) =>
  entries.filter(entry => entry[side] === user && entry.SIGNTIME).sort((a, b) => b.SIGNTIME.localeCompare(a.SIGNTIME)).map(entry => ({
    PROMISE_ID: entry.letter.PROMISE_ID, PROMISEPEOPLE_ID: entry.PROMISEPEOPLE_ID, coverpeople: entry.covered.NAME, NAME: entry.promiser.NAME, SIGNTIME: entry.SIGNTIME,
    ISREAD: entry.ISREAD,
  }))

// --- Samples

const named = (name: string) => people.find(({ NAME }) => NAME === name)!
/**
 * A negative number reaches into the future, which the end of the term below makes use of.
 */
const daysAgo = (days: number) => timeText(new Date(Date.now() - days * 86_400_000))
const texts = {
  0: {
    TEXT: '为落实岗位安全生产责任，保障本人和他人的生命安全，本人郑重承诺：',
    items: ['一、严格遵守安全操作规程，不违章作业，有权拒绝违章指挥。', '二、上岗前正确穿戴劳动防护用品，班前不饮酒。', '三、发现事故隐患立即报告，并采取力所能及的措施。', '四、未取得作业票，不进行任何特殊作业。'],
  },
  1: {
    TEXT: '根据“管生产必须管安全”的原则，受状人对本岗位的安全生产负下列责任：',
    items: ['1. 交接班时逐项确认设备、阀门和报警装置的状态。', '2. 每两小时巡检一次，并如实记录工艺参数。', '3. 参加班组安全活动每月不少于两次。'],
  },
}

/**
 * A letter is issued one day before it is signed, or yesterday if it is unsigned. Signed 2 days
 * ago, it starts 3 days ago and ends in 362 days, so the term is 365 days.
 */
function addLetter(TYPE: '0' | '1', promiser: string, covered: string, signedDaysAgo?: number, ISREAD: 0 | 1 = 0) {
  const { TEXT, items } = texts[TYPE]
  const issued = daysAgo((signedDaysAgo ?? 0) + 1)
  // Compared with undefined, because 0 would mean signed today.
  const isSigned = signedDaysAgo !== undefined
  entries.push({
    PROMISEPEOPLE_ID: newId(), promiser: named(promiser), covered: named(covered), ISREAD,
    letter: { PROMISE_ID: newId(), TYPE, TEXT, PROMISE_TERM_START: issued.slice(0, 10), PROMISE_TERM_END: daysAgo((signedDaysAgo ?? 0) - 364).slice(0, 10), CREATTIME: issued },
    items: items.map(COLLATERAL => ({ COLLATERAL, PROMISEDETAIL_ID: newId() })),
    SIGNTIME: isSigned ? daysAgo(signedDaysAgo).slice(0, 10) : '', FILEPATH: isSigned ? signatureOf(promiser) : '',
  })
}
// Two unsigned letters of one person: after the first is signed, ISSIGN_II still answers 1 for the
// second.
addLetter('0', '谢文静', '李国强')
addLetter('1', '谢文静', '周启明')
addLetter('0', '赵静怡', '周启明', 2)
addLetter('1', '何志远', '周启明', 9)
addLetter('1', '林秀兰', '周启明', 20, 1)
addLetter('1', '周启明', '沈博文', 30, 1)
