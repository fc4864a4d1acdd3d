// A safety commitment as data: at each level of the enterprise, what is asked, in which words, and how the signed
// announcement reads.
import { timeOf } from '@/common/times'
import { type Check, type Fault, type FormRecord, missing, type Row, textOf, titleOf } from '../forms/form'

type Answers = readonly [negative: string, positive: string]

/** An `INPUT` takes a number, a `RADIO` one of two answers. */
export type Question = readonly [field: string, label: string, own?: {
  /** A text instead of a number. */
  text?: true
  placeholder?: string
  /** Read when it is missing, where that doesn't follow from the label. */
  missing?: string
  /** Where they aren't 否 and 是. */
  answers?: Answers
  /** How the announcement puts it and answers, where the form has other words. */
  reads?: string
  readAnswers?: Answers
  /** Stands in the line of what is before it. */
  joins?: true
}]

export interface Group {
  title?: string
  /** Its title in the announcement, where the form has another. */
  reads?: string
  /** What is counted. */
  unit?: string
  /** Between a question and its answer in the announcement. */
  colon?: string
  questions: readonly Question[]
}

export interface Level {
  /** Its word on the server, the folder of its pages, and its records' id. */
  server: string
  folder: string
  id: string
  title: string
  searchHint?: string
  /** The name in a row of the list follows the text. */
  row: readonly [text: string, nameField: string]
  heading: (record: FormRecord) => string
  /** Titles of the announcement's two halves. */
  halves: readonly [state: string, promise: string]
  groups: readonly Group[]
  /** What is committed to for the time that stands before it. */
  promise: string
}

const isChoice = ([field]: Question) => field.startsWith('RADIO')
const answersOf = ([,, own]: Question): Answers => own?.answers ?? ['否', '是']
const LONGEST_TEXT = 255
const LONGEST_PERIOD = 30 * 24 * 60 * 60 * 1000

export function rowOf(question: Question): Row {
  const [field, label, { text, placeholder = '请输入...' } = {}] = question
  if (isChoice(question)) return { field, label, input: 'switch', options: answersOf(question).map((name, place) => ({ id: place ? '1' : '-1', name })) }
  return text ? { field, label, input: 'area', max: LONGEST_TEXT, placeholder } : { field, label, input: 'text', keys: 'digits', placeholder }
}

const checkOf = (question: Question): Check => {
  const [field, label, own] = question
  return [field, own?.missing ?? (isChoice(question) ? `请选择${label}` : `请输入${titleOf(label)}数`)]
}

/** The checks go by the fields' numbers, whatever the order on the screen. */
const checksOf = ({ groups }: Level): Check[] => [
  ...groups.flatMap(group => group.questions.map(checkOf)).sort(([one], [other]) => one.localeCompare(other, 'en', { numeric: true })),
  ['START_TIME', '请选择承诺时间'], ['END_TIME', '请选择承诺时间'],
]

/** Why a commitment can't be sent yet. Of everything that is missing, the last is said. */
export function faultIn(level: Level, record: FormRecord, isSigned: boolean): Fault | undefined {
  if (timeOf(record.END_TIME) - timeOf(record.START_TIME) > LONGEST_PERIOD) return { field: 'END_TIME', message: '只能选择30天内的日期' }
  if (!isSigned) return { field: 'SIGNER_TIME', message: '请签字' }
  return missing(record, checksOf(level)).at(-1)
}

/** A value within its sentence. A `written` one has room of its own. */
interface Phrase { before: string, value: string, after: string, written?: boolean }

/** A group as the announcement reads: numbers in a row make a sentence, each answer has a line. */
export function linesOf({ unit = '处', colon = '：', questions }: Group, record: FormRecord): Phrase[][] {
  const lines: Phrase[][] = []
  questions.forEach((question, place) => {
    const [field, label, own = {}] = question
    const value = record[field]
    if (isChoice(question)) {
      const phrase = { before: own.reads ?? label + colon, value: (own.readAnswers ?? answersOf(question))[Number(value) === 1 ? 1 : 0], after: '' }
      if (own.joins) lines.at(-1)!.push(phrase)
      else lines.push([phrase])
      return
    }
    const [previous, next] = [questions[place - 1], questions[place + 1]]
    const isFirst = !previous || isChoice(previous)
    const isLast = !next || isChoice(next)
    const phrase = { before: own.reads ?? titleOf(label), value: textOf(value), after: (own.text ? '' : unit) + (isLast && !isFirst ? '。' : '，') }
    if (!isFirst) lines.at(-1)!.push(phrase)
    else lines.push([own.text && isLast ? { ...phrase, after: '', written: true } : phrase])
  })
  return lines
}
