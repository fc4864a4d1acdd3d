// The daily sign-in log and the icon badge, each time the app comes to the front or goes to the back.
import { formatDate, type User } from './common/tool'
import { clearBadge } from './kit/phone/badge'
import { read, write } from './kit/phone/storage'
import { post, Unanswered } from './kit/request'

const today = () => formatDate(new Date(), 'yyyy-MM-dd')

async function setLog() {
  const user = await read<Partial<User & { DEPARTMENT: string }>>('USER')
  if (!user?.USER_ID || await read('previousSetLogDate') === today()) return
  const { CORPINFO_ID, USER_ID, DEPARTMENT_ID, NAME, DEPARTMENT_NAME: DEPARTMENT } = user
  const fields = { CORPINFO_ID, USER_ID, DEPARTMENT_ID, NAME, DEPARTMENT, SOURCE: 2 }
  await post('fhlog/add', fields, { identity: false, refused: '', undelivered: '', writes: true }).catch((error: unknown) => {
    // Whatever the server answers, the log has arrived.
    if (error instanceof Unanswered) throw error
  })
  await write('previousSetLogDate', today())
}

export async function toTheFront() {
  void clearBadge()
  await setLog()
}

export async function toTheBack() {
  if (await read('previousSetLogDate')) await write('previousSetLogDate', today())
}
