// What every page uses: the settings, the signed-in user, dates as text, and the guards for sign-in and double taps.
import { reactive } from 'vue'
import { version } from '@/../package.json'

export * from './settings'

/** The signed-in user, as the sign-in call answers. */
export interface User {
  USER_ID: string
  CORPINFO_ID: string
  DEPARTMENT_ID: string
  DEPARTMENT_NAME: string
  NAME: string
  /** The mobile number. */
  USERNAME: string
  ISMAIN?: string
  ISSUPERVISE?: string
  ISLEADER?: string
  PROVINCE?: string
  ISREST?: string
}

/** The sign-in store: the only state that pages share. It lives as long as the app runs. */
export const store = reactive({
  corpinfoId: '',
  loginUserId: '',
  loginUser: undefined as User | undefined,
  deptId: '',
  /** "1" while the user is off duty. */
  isRest: '' as string | undefined,
  /** The menus that the server grants; each permit kind is known by its folder. */
  premission: {} as Partial<Record<string, true>>,
  /** How many steps wait for the user in each kind of permit, by its folder. */
  pendingSteps: {} as Partial<Record<string, number>>,
  /** The installed version. */
  version,
  /** Whether the update notice has been read in this run. */
  updateInfo: false,
})

export function setUser(sent: User) {
  // Records name him by text.
  const user = { ...sent, USER_ID: String(sent.USER_ID ?? '') }
  store.loginUserId = user.USER_ID
  store.corpinfoId = user.CORPINFO_ID
  store.deptId = user.DEPARTMENT_ID
  store.loginUser = user
}

/** What was granted and counted goes with the user: the next one on this phone must not find his menus. */
export function clearUser() {
  store.loginUserId = store.corpinfoId = store.deptId = store.isRest = ''
  store.loginUser = undefined
  store.premission = {}
  store.pendingSteps = {}
}

/** The sign-in guard: without a signed-in user no page opens but those of the sign-in. */
export const loginSession = () => Boolean(store.corpinfoId && store.loginUserId && store.loginUser)

/** Writes a date by a pattern of yyyy, MM, dd, hh, mm and ss; only the first run of each letter is replaced. */
export function formatDate(date: Date | undefined, pattern: string): string {
  if (!date || Number.isNaN(date.getTime())) return ''
  const parts: [RegExp, number][] = [
    [/M+/, date.getMonth() + 1], [/d+/, date.getDate()], [/h+/, date.getHours()], [/m+/, date.getMinutes()], [/s+/, date.getSeconds()],
  ]
  const year = pattern.replace(/y{1,4}/, letters => String(date.getFullYear()).slice(-letters.length))
  return parts.reduce((text, [letters, value]) =>
    text.replace(letters, run => (run.length === 1 ? String(value) : String(value).padStart(2, '0'))), year)
}

const extension = (name = '') => (name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '')
export const isImage = (name?: string) => ['png', 'jpg', 'jpeg', 'gif', 'bmp', 'webp', 'svg'].includes(extension(name))
export const isVideo = (name?: string) => extension(name) === 'mp4'

export interface TapGuard { noClick: boolean }

/**
 * The tap guard: runs the handler and lets no second tap through for 2000 ms, nor while the handler still works.
 */
export async function noMultipleClicks<A extends unknown[]>(guard: TapGuard, handler: (...given: A) => unknown, ...given: A): Promise<void> {
  if (!guard.noClick) return console.debug('请稍后点击')
  guard.noClick = false
  const rested = new Promise(resolve => setTimeout(resolve, 2000))
  try {
    await handler(...given)
  } finally {
    void rested.then(() => { guard.noClick = true })
  }
}
