// What a browser test stands on: a phone with the built app, and a demo server, both of its own for each test.
//
//   import { test } from './phone'
//   import { press, said } from './user'
//
//   test('a refused report stays on the screen', async ({ phone }) => {
//     const page = await phone.open('/pages/index/index', { as: 2 })   // signed in as 13800000002
//     await phone.fault('app/hidden/appAdd', 'refuse')
//     await press(page, '提交')
//     await said(page, '服务器拒绝了这次操作')
//   })
import { chromium, type Page, type Route } from 'playwright-core'
import { expect, inject, test as base } from 'vitest'
import type { FaultMode } from '../../server/http/faults'
import { userRecord } from '../../server/frame/signin'
import { account, startServer } from '../server/demo'

export { expect }

interface Opening {
  /** Who is signed in, by the end of his mobile number; nobody if left out. */
  as?: number
  query?: Record<string, string>
  /** Shows the update notice, which otherwise stays away. */
  updateNotice?: boolean
}

export const test = base
  .extend('server', async ({}, { onCleanup }) => {
    const server = await startServer(inject('app'))
    onCleanup(server.close)
    return server
  })
  .extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
    const browser = await chromium.connect(inject('browser'))
    onCleanup(() => browser.close())
    return browser
  })
  .extend('phone', async ({ server, browser }, { onCleanup }) => {
    const context = await browser.newContext({
      baseURL: server.url, viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, locale: 'zh-CN',
      geolocation: { latitude: 32.06, longitude: 118.78 }, permissions: ['geolocation'],
      // A script taps what still moves, and misses it.
      reducedMotion: 'reduce',
    })
    context.setDefaultTimeout(30_000)
    // The page's own clock: how long a thumb waits is a matter of the test, not of the machine.
    await context.clock.install()
    // A test never reaches another server, whatever addresses the app was built with.
    await context.route(({ origin }) => origin !== server.url, route => route.abort())
    const crashes: Error[] = []
    context.on('weberror', crash => crashes.push(crash.error()))
    onCleanup(async () => {
      await context.close()
      expect(crashes, 'errors that the app left uncaught').toEqual([])
    })

    return {
      /** Opens the app at a page. */
      async open(route = '', { as, query = {}, updateNotice = false }: Opening = {}): Promise<Page> {
        if (!updateNotice) await context.route('**/findUpdate?*', route => route.fulfill({ json: { result: 'success' } }))
        if (as) await context.addInitScript(user => { if (location.host) localStorage.setItem('USER', user) }, JSON.stringify(userRecord(account(as))))
        const page = await context.newPage()
        const search = new URLSearchParams(query).toString()
        await page.goto(`/${route && `#${route}`}${search && `?${search}`}`)
        return page
      },
      /** Spoils the next calls of a path: the server refuses, stalls, breaks the line before it acts (drop) or after (lose), or answers with an error page. */
      fault: (path: string, mode: FaultMode, times = 1) => server.call('demo/fault', { path, mode, times: String(times) }),
      /** Holds back the calls of a path, as a slow line does. `letGo` waits until one has come, sends all of them on, and ends with their answers. */
      async hold(path: string) {
        const held: Route[] = []
        const keep = (call: Route) => void held.push(call)
        await context.route(`**/${path}`, keep)
        const come = () => expect.poll(() => held.length).toBeGreaterThan(0)
        const letGo = async () => {
          await come()
          await context.unroute(`**/${path}`, keep)
          await Promise.all(held.map(async call => {
            await call.continue()
            await call.request().response()
          }))
        }
        return { come, letGo }
      },
    }
  })
