// The safety commitments of company, workshops and teams: by the same questions and checks as the app's forms.
import { faultIn, type Level } from '../../src/components/commitments/level'
import { company } from '../../src/pages/application/commitment-company/level'
import { team } from '../../src/pages/application/commitment-team/level'
import { workshop } from '../../src/pages/application/commitment-workshop/level'
import { departmentsWithin, enterprises, people, type Person } from '../enterprise/people'
import { signatureOf } from '../enterprise/signatures'
import { newId, Refusal, timeText } from '../http/call'

type Fields = Record<string, string>

/**
 * The level objects themselves are the keys of the map below and are compared with ===, so callers
 * must pass these and not copies. The calls are built from this list too.
 */
export const levels = [company, workshop, team]

/** What each level shows of whom a commitment binds. */
const namesOf = (level: Level, signer: Person): Fields => {
  if (level === company) return { CORP_NAME: enterprises[signer.CORPINFO_ID]?.name ?? '' }
  return level === team ? { DEPARTMENTNAME: signer.DEPARTMENT_NAME, POSTNAME: signer.POST_NAME } : { DEPARTMENT_NAME: signer.DEPARTMENT_NAME }
}

/**
 * All that a form of this level may fill in. keep copies only these fields, so anything else that
 * is sent is dropped.
 */
const fieldsOf = ({ groups }: Level) => [...groups.flatMap(({ questions }) => questions.map(([field]) => field)), 'START_TIME', 'END_TIME']

const announcements = new Map<Level, Fields[]>(levels.map(level => [level, []]))
const known = (level: Level) => announcements.get(level)!

/**
 * Puts the newest first and checks nothing itself; add does that before, and the samples come here
 * directly. What the server knows about the signer is spread after the given fields, so a form
 * can't overwrite it. Fields not given are kept as empty text.
 */
function keep(level: Level, signer: Person, given: Fields, SIGN_PATH: string) {
  known(level).unshift({
    ...Object.fromEntries(fieldsOf(level).map(field => [field, given[field] ?? ''])), ...namesOf(level, signer), [level.id]: newId(),
    DEPARTMENT_ID: signer.DEPARTMENT_ID, CORPINFO_ID: signer.CORPINFO_ID, SIGN_USER: signer.USER_ID, SIGN_USER_NAME: signer.NAME, SIGN_PATH, SIGN_TIME: given.SIGNER_TIME ?? '',
  })
}

/** A department makes its next commitment when the last one has run out. */
export function checkMayCommit(level: Level, { DEPARTMENT_ID }: Person) {
  // Cut to the minute so that it has the same form as the start and end times and can be compared
  // as text. At 08:30:45 this gives 08:30, so a commitment that ends at 08:30 still runs for that
  // whole minute.
  const minute = timeText(new Date()).slice(0, 16)
  const isRunning = (entry: Fields) => entry.DEPARTMENT_ID === DEPARTMENT_ID && entry.START_TIME! <= minute && minute <= entry.END_TIME!
  if (known(level).some(isRunning)) throw new Refusal('本部门的安全承诺仍在承诺期内')
}

export function add(level: Level, signer: Person, given: Fields, signaturePath?: string) {
  const fault = faultIn(level, given, Boolean(signaturePath))
  if (fault) throw new Refusal(fault.message)
  // Asked again on saving, since someone else of the department may have committed after the form
  // was opened.
  checkMayCommit(level, signer)
  keep(level, signer, given, signaturePath!)
}

/** A department sees its own and those of the departments below it; the company's are everybody's. */
function seenBy(level: Level, { CORPINFO_ID, DEPARTMENT_ID }: Person): Fields[] {
  const departments = departmentsWithin(DEPARTMENT_ID)
  return known(level).filter(entry => entry.CORPINFO_ID === CORPINFO_ID && (level === company || departments.includes(entry.DEPARTMENT_ID!)))
}

export function list(level: Level, user: Person, words = '') {
  const nameField = level.row[1]
  // For teams only the signer's name is searched; the other levels also search the name shown in
  // the row.
  const searched = (entry: Fields) => (level === team ? entry.SIGN_USER_NAME! : `${entry[nameField]} ${entry.SIGN_USER_NAME}`)
  return seenBy(level, user).filter(entry => searched(entry).includes(words.trim()))
    .map(entry => Object.fromEntries([level.id, nameField, 'SIGN_TIME', 'SIGN_USER_NAME'].map(field => [field, entry[field]])))
}

export function find(level: Level, user: Person, id?: string): Fields {
  // Looks only among what the user may see, so an id from another enterprise is refused as if it
  // did not exist.
  const found = seenBy(level, user).find(entry => entry[level.id] === id)
  if (!found) throw new Refusal('安全承诺不存在')
  return found
}

// --- Samples: one that still runs, and two that have run out.

const hours = (from: number) => timeText(new Date(Date.now() + from * 3_600_000)).slice(0, 16)
/**
 * Start in hours from now; each runs 24 hours. The one from -26 ended 2 hours ago, the one from -2
 * has 22 hours left. The oldest comes first because keep puts each new one in front.
 */
const samples = [['赵静怡', -30 * 24], ['何志远', -26], ['王建平', -2]] as const
/** The numbers in their order, and the questions that are answered with a no. */
const answers: [Level, numbers: string, no: string, texts?: Fields][] = [
  [company, '4 3 0 1 0 1 2 1 2 0', 'RADIO2'],
  [workshop, '6 3 0 1 2 1 1 0 1 0 0 0 2 1 12 11 0 1', 'RADIO2 RADIO3 RADIO5', { INPUT19: '分区分类储存，没有超量、超品种储存，相互禁配物质分库存放。' }],
  [team, '1 2 1 0 0 1 1 0 0 0 0 0 0 0 - 6 0 0', 'RADIO2 RADIO3 RADIO5 RADIO14', { INPUT15: '反应釜 4 台、离心机 2 台', INPUT19: '本班组不管理仓库。' }],
]

for (const [level, numbers, no, texts] of answers) {
  const given = Object.fromEntries(fieldsOf(level).map(field => [field, no.split(' ').includes(field) ? '-1' : '1']))
  // The first number goes to INPUT1, and so on, over the "1" set above. The dash only holds the
  // place of INPUT15, which the texts replace below.
  numbers.split(' ').forEach((number, place) => { given[`INPUT${place + 1}`] = number })
  for (const [name, start] of samples) {
    const signer = people.find(({ NAME }) => NAME === name)!
    keep(level, signer, { ...given, ...texts, START_TIME: hours(start), END_TIME: hours(start + 24), SIGNER_TIME: hours(start) }, signatureOf(name))
  }
}
