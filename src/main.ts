// Start-up, and what runs each time the app comes to the front or goes to the back.
import { type Component, createApp } from 'vue'
import './common/distinctPush'
import './styles/base.css'
import './styles/controls.css'
import { loginSession, noMultipleClicks, type TapGuard } from './common/tool'
import { toTheBack, toTheFront } from './daily'
import { startPages } from './kit/address'
import PageStack from './kit/PageStack.vue'
import { pressBack } from './kit/leaving'
import { comeBack, openPages, restartAt } from './kit/pages'
import { onBackKey } from './kit/phone/backKey'
import { privacyConsent } from './kit/phone/consent'
import { canQuit, platform, quitApp, statusBarHeight } from './kit/phone/device'
import { lockPortrait } from './kit/phone/orientation'
import { NotDone } from './kit/request'
import { mayGo } from './kit/work'
import { guardTaps } from './kit/taps'

const ENTRY = '/pages/login/home'
const withoutUser = new Set([ENTRY, '/pages/login/forget/forget', '/pages/my/agreement/agreement', '/pages/my/privacy/privacy'])

/** The table of all pages travels apart, so that the sign-in page doesn't wait for it. */
const table = () => import('./routes')

async function load(route: string): Promise<Component | undefined> {
  if (route === ENTRY) return (await import('./pages/login/home.vue')).default
  return (await table()).pageAt(route)
}

async function layOut() {
  const statusBar = await statusBarHeight()
  const { style } = document.documentElement
  style.setProperty('--status-bar', `${statusBar}px`)
  style.setProperty('--custom-bar', `${statusBar + (platform === 'android' ? 50 : 45)}px`)
}

async function quit() {
  if (!canQuit) restartAt(ENTRY)
  else if (await mayGo()) await quitApp()
}

const app = createApp(PageStack)

// Each page has a tap guard of its own. While the guarded work goes on, the back key asks before it leaves, or has to wait.
const guards = new WeakMap<object, TapGuard>()
app.config.globalProperties.$noMultipleClicks = async (handler, ...given) => {
  const page = openPages.at(-1)
  if (!page) return
  const guard = guards.get(page) ?? { noClick: true }
  guards.set(page, guard)
  await noMultipleClicks(guard, async () => {
    try {
      await page.keepBusy(() => handler(...given))
    } catch (error) {
      if (error instanceof NotDone && error.readFor) await new Promise(resolve => setTimeout(resolve, error.readFor))
      throw error
    } finally {
      // A page that has opened another can't be tapped; when it is shown again, it takes the first tap.
      if (!page.visible) guard.noClick = true
    }
  })
}

// The user has already been told of a call that didn't succeed.
const report = (error: unknown) => { if (!(error instanceof NotDone)) console.error(error) }
app.config.errorHandler = report
addEventListener('unhandledrejection', event => { if (event.reason instanceof NotDone) event.preventDefault() })

startPages({ entry: ENTRY, home: '/pages/index/index', load, mayOpen: route => withoutUser.has(route) || loginSession(), quit })
guardTaps()
void layOut()
void lockPortrait()
void onBackKey(pressBack)
// A phone often wakes before its line does.
const renewPage = () => { if (!document.hidden && navigator.onLine) comeBack() }
document.addEventListener('visibilitychange', () => (document.hidden ? toTheBack() : toTheFront()))
document.addEventListener('visibilitychange', renewPage)
addEventListener('online', renewPage)
void toTheFront()
app.mount('#app')
void privacyConsent()

// The start screen stays until the entry page has been drawn.
const closeStart = () => requestAnimationFrame(() => document.getElementById('start')?.remove())
void load(ENTRY).finally(closeStart).then(table).catch(() => { /* whoever needs it loads it again */ })

declare module 'vue' {
  interface ComponentCustomProperties {
    /** The tap guard: runs the handler once, however often its button is tapped. */
    $noMultipleClicks: <A extends unknown[]>(handler: (...given: A) => unknown, ...given: A) => Promise<void>
  }
}
