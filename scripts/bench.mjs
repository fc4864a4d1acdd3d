// npm run bench: measures the built app as a cheap phone on a bad line would run it, and prints each figure beside its bound.
import { once } from 'node:events'
import { spawn } from 'node:child_process'
import { findChromium, needChromium } from './chromium.mjs'
import { build, installPackages, needNode, root, run, Trouble } from './setup.mjs'

const PORT = 8791
const APP = `http://127.0.0.1:${PORT}`
const LIST = '/pages/application/hotwork/hotwork-apply/hotwork-apply-list'
const kilobytes = bytes => `${(bytes / 1024).toFixed(1)} KB`
const milliseconds = time => `${time.toFixed(0)} ms`

/**
 * Resolves at the server's first output on either stream, which has to name the port. An error
 * message arrives the same way and becomes the text of the Trouble. Whoever calls this has to kill
 * the server.
 */
async function startServer() {
  const server = spawn(process.execPath, ['dist/server/main.js'], { cwd: root, env: { ...process.env, PORT: String(PORT) }, stdio: ['ignore', 'pipe', 'pipe'] })
  const [first] = await Promise.race([once(server.stdout, 'data'), once(server.stderr, 'data')])
  if (server.exitCode !== null || !String(first).includes(String(PORT))) throw new Trouble(`The app can't be served: ${first}`)
  return server
}

/**
 * Each phone gets a browser context of its own, so nothing cached or stored by an earlier one
 * makes its figures better. The processor is slowed to a quarter of its speed.
 */
async function openPhone(browser, { slowLine = false } = {}) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true, locale: 'zh-CN' })
  const page = await context.newPage()
  const tools = await context.newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await tools.send('Network.enable')
  if (slowLine) {
    // Throughput counts in bytes per second: a line of 1.6 megabits gives 1.6e6 / 8 = 200,000
    // bytes.
    await tools.send('Network.emulateNetworkConditions', { offline: false, latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 1.6e6 / 8 })
  }
  // The update check gets an empty reply here, so its answer can't differ from run to run.
  await page.route('**/findUpdate?*', route => route.fulfill({ json: {} }))
  return { context, page, tools }
}

async function signIn(page) {
  await page.getByLabel('手机号码').fill('13800000001')
  await page.getByLabel('密码').fill(process.env.DEMO_PASSWORD || 'demo1234')
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '登 录' }).click()
  await page.getByText('我的工作').waitFor()
}

/** Compressed code and styles that arrive until the first two screens stand. The page itself tells when: from here one sees it later. */
async function firstLoads(browser) {
  const { context, page } = await openPhone(browser, { slowLine: true })
  // The script runs before the page's own, and again looks for the button at every change of the
  // document. `??=` keeps the first time at which it stood.
  await page.addInitScript(() => new MutationObserver(() => {
    if (document.querySelector('form button')) window.signInStands ??= performance.now()
  }).observe(document, { subtree: true, childList: true }))
  // Adds up the compressed bodies, without headers, of the scripts and styles that had fully
  // arrived by `until`. The function runs inside the page and can't see variables from here, so
  // the limit is handed over as an argument; `Infinity` counts everything so far.
  const loaded = until => page.evaluate(until => performance.getEntriesByType('resource')
    .filter(({ name, responseEnd }) => /\.(js|css)$/.test(name) && responseEnd <= until)
    .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0), until)
  await page.goto(APP)
  await page.getByRole('button', { name: '登 录' }).waitFor()
  const time = await page.evaluate(() => window.signInStands)
  const toSignIn = { size: await loaded(time), time }
  await signIn(page)
  const toHome = await loaded(Infinity)
  await context.close()
  return { toSignIn, toHome }
}

/** From a tap to the frame in which the next screen is drawn. */
async function tapToDrawn(page) {
  // Five rounds are sorted and the middle one is taken, so up to two disturbed rounds don't move
  // the result: 80, 85, 90, 200 and 400 ms give 90.
  const times = []
  for (let round = 0; round < 5; round += 1) {
    await page.waitForTimeout(400)
    times.push(await page.getByRole('button', { name: '高危作业' }).evaluate(async button => {
      const frame = () => new Promise(requestAnimationFrame)
      const start = performance.now()
      button.click()
      // `offsetParent` is null inside a hidden element, so a title that is in the document but not
      // displayed doesn't end the wait.
      while (![...document.querySelectorAll('h1')].some(title => title.textContent === '高危作业' && title.offsetParent)) await frame()
      // A frame's callback runs before that frame is painted. Only at the next callback has the
      // frame with the title been drawn.
      await frame()
      return performance.now() - start
    }))
    await page.getByRole('button', { name: '返回' }).click()
  }
  return times.sort((a, b) => a - b)[2]
}

/** From a list's reply to its rows on the screen. */
async function listDrawn(page, rows) {
  const times = []
  for (let round = 0; round < 5; round += 1) {
    // Takes away the handler of the round before, so that handlers with other row counts don't
    // pile up.
    await page.unroute('**/app/hotwork/list?*')
    await page.route('**/app/hotwork/list?*', async route => {
      const reply = await (await route.fetch()).json()
      // Repeats the server's rows until there are enough. With 3 rows in the reply, place 4 shows
      // row 1 again, but under the id `row-4`, so that ids stay unique.
      const varList = Array.from({ length: rows }, (_, place) => ({ ...reply.varList[place % reply.varList.length], HOTWORK_ID: `row-${place}` }))
      await route.fulfill({ json: { ...reply, varList } })
    })
    // The clock starts when the page parses a reply that holds `varList`, which leaves the time on
    // the line out of the figure. Changing the hash doesn't reload the page, so this has to stand
    // before the list is opened.
    await page.evaluate(() => {
      const parse = JSON.parse
      JSON.parse = text => {
        const parsed = parse(text)
        if (parsed?.varList) window.replied = performance.now()
        return parsed
      }
    })
    await page.evaluate(to => { location.hash = to }, LIST)
    times.push(await page.evaluate(async () => {
      const frame = () => new Promise(requestAnimationFrame)
      while (!document.querySelector('.long-list-row > *')) await frame()
      await frame()
      return performance.now() - window.replied
    }))
    // The last round leaves the list open: `longestFrame` scrolls it, and the caller goes back by
    // itself.
    if (round < 4) await page.getByRole('button', { name: '返回' }).click()
  }
  return times.sort((a, b) => a - b)[2]
}

/** The longest frame while the list is scrolled from end to end, as fast as a hard flick; 0 when none took over 50 ms. */
const longestFrame = page => page.evaluate(async () => {
  const list = document.querySelector('.long-list').closest('.page-content')
  const frame = () => new Promise(requestAnimationFrame)
  async function scroll(step) {
    let longest = 0
    // The browser reports such an entry only for frames over 50 ms, which is why 0 means that
    // there was none.
    const watcher = new PerformanceObserver(frames => { longest = Math.max(longest, ...frames.getEntries().map(({ duration }) => duration)) })
    watcher.observe({ type: 'long-animation-frame' })
    // Ends after 20 frames in a row without movement. A single still frame isn't enough, since the
    // list may still be adding rows and grow further.
    for (let still = 0; still < 20;) {
      const place = list.scrollTop
      list.scrollTop += step
      await frame()
      still = list.scrollTop === place ? still + 1 : 0
    }
    watcher.disconnect()
    return longest
  }
  const down = await scroll(400)
  // With 2,000 rows the last index is 1999. If the number of rows asked for below changes, this
  // has to change with it.
  if (!list.querySelector('[data-index="1999"]')) throw new Error('the list did not come to its end')
  // A hiccup of the computer's own hits one way, a slow list both.
  return Math.min(down, await scroll(-400))
})

/**
 * Opens the two screens in turn, the list at every odd count, and goes back after each one.
 * Garbage is collected before the reading, so that the figure shows what is still held and not
 * what merely waits to be freed.
 */
async function memoryAfter(page, tools, screens) {
  for (let count = 0; count < screens; count += 1) {
    await page.evaluate(to => { location.hash = to }, count % 2 ? LIST : '/pages/application/eight-assignments')
    await page.getByRole('button', { name: '返回' }).click()
  }
  await page.waitForTimeout(1000)
  for (let round = 0; round < 3; round += 1) await tools.send('HeapProfiler.collectGarbage')
  return (await tools.send('Runtime.getHeapUsage')).usedSize
}

await run(async () => {
  needNode()
  await installPackages()
  await needChromium()
  await build()
  const server = await startServer()
  const { chromium } = await import('playwright-core')
  const browser = await chromium.launch({ executablePath: await findChromium() })
  try {
    const { toSignIn, toHome } = await firstLoads(browser)
    // A second phone on a fast line, since the figures from here on are about drawing and memory.
    const { page, tools } = await openPhone(browser)
    await page.goto(APP)
    await signIn(page)
    const tap = await tapToDrawn(page)
    const few = await listDrawn(page, 20)
    await page.getByRole('button', { name: '返回' }).click()
    const many = await listDrawn(page, 2000)
    const frame = await longestFrame(page)
    await page.getByRole('button', { name: '返回' }).click()
    // Without the made-up replies, the memory rounds get the list as the server sends it.
    await page.unrouteAll()
    // The first ten screens load what is loaded only once, so that it stands in both readings. If
    // 20 MB then become 21 MB, the result is 5.0% more.
    const before = await memoryAfter(page, tools, 10)
    const after = await memoryAfter(page, tools, 100)

    const figures = [
      ['code and styles until the sign-in screen can be used', kilobytes(toSignIn.size), 'at most 50 KB'],
      ['code and styles until the home screen is drawn', kilobytes(toHome), 'at most 170 KB'],
      ['from tap to drawn', milliseconds(tap), 'at most 100 ms'],
      ['a list of 2,000 rows against one of 20, from reply to drawn', `${milliseconds(many)} against ${milliseconds(few)}`, 'at most twice as long'],
      ['longest frame while scrolling that list from end to end', frame ? milliseconds(frame) : 'below 50 ms', 'at most 50 ms'],
      ['memory after opening and closing a hundred screens', `${(after / before * 100 - 100).toFixed(1)}% more`, 'at most 10%'],
    ]
    // The bounds are only printed. Nothing compares them with the figures, so a slow app doesn't
    // make the command fail.
    for (const [what, measured, bound] of figures) console.log(`${what}: ${measured} (${bound})`)
    console.log(`the sign-in screen stood after ${milliseconds(toSignIn.time)} on a slow line`)
  } finally {
    // Both have to end even when a measurement throws, or the server would go on holding the port.
    await browser.close()
    server.kill()
  }
})
