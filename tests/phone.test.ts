// The phone services in a real browser, and the packaged app with a stand-in for the phone behind its bridge.
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { build } from 'vite'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import { findChromium } from '../scripts/chromium.mjs'
import { framed } from '../src/components/media/framed'
import { fillReport } from './browser/hazardForm'
import { press, said, tap, told, wait } from './browser/user'
import { playPhone } from './phone/bridge'
import { account, PASSWORD, startServer } from './server/demo'

// Starting a browser, loading the app and long waits need far more than the default time.
vi.setConfig({ testTimeout: 180_000 })

const outDir = mkdtempSync(join(tmpdir(), 'valdro-phone-'))
/**
 * The address that is built into the app. It need not exist, as the phone's bridge sends such
 * calls to the local server.
 */
const PLANT = 'https://plant.example'
let server: Awaited<ReturnType<typeof startServer>>
let browser: Browser

beforeAll(async () => {
  // Has to come before the build, which takes these values into the bundle.
  vi.stubEnv('APP_BASE_PATH', PLANT)
  vi.stubEnv('APP_PUSH', '1')
  // One build serves all tests: the app itself and a bare page that offers the phone services as
  // `window.services`.
  await build({ mode: 'demo', logLevel: 'error', build: { outDir, rollupOptions: { input: ['index.html', 'tests/phone/page.html'] } } })
  const executablePath = await findChromium()
  // The first switch gives the browser a made-up camera, the second grants access to it without a
  // question.
  browser = await chromium.launch({ executablePath, args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'] })
}, 120_000)

// Each test gets a server of its own over the same build, so faults and reports from one don't
// reach the next.
beforeEach(async () => { server = await startServer(outDir) })
afterEach(async () => {
  // The pages go first, so that none is still talking to the server when it closes.
  await Promise.all(browser.contexts().map(context => context.close()))
  await server.close()
})

afterAll(async () => {
  await browser.close()
  rmSync(outDir, { recursive: true, force: true })
})

async function open(options: BrowserContextOptions = {}, prepare?: (page: Page) => Promise<unknown>): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, ...options })
  page.setDefaultTimeout(30_000)
  // Installed before the page loads, so that its timers run on a clock that a test can move
  // forward.
  await page.clock.install()
  // Runs before the page is opened, because scripts that are added to a page only take effect at
  // the next load.
  await prepare?.(page)
  await page.goto(`${server.url}/tests/phone/page.html`)
  await page.waitForFunction(() => 'services' in window)
  return page
}

/** A photo of a phone that was held upright: stored lying, with a mark that says so. Its upper half is red. */
async function uprightPhoto(page: Page): Promise<Buffer> {
  // Bytes leave the page as a plain array of numbers, since `evaluate` can't hand over a blob. The
  // left half is red, and a quarter turn clockwise brings it to the top.
  const lying = Buffer.from(await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(4000, 3000)
    const context = canvas.getContext('2d')!
    context.fillStyle = '#00f'
    context.fillRect(0, 0, 4000, 3000)
    context.fillStyle = '#f00'
    context.fillRect(0, 0, 2000, 3000)
    const photo = await canvas.convertToBlob({ type: 'image/jpeg' })
    return [...new Uint8Array(await photo.arrayBuffer())]
  }))
  const turned = Buffer.from('ffe1002245786966000049492a0008000000010012010300010000000600000000000000', 'hex')
  // The mark goes in right behind the two bytes that open every JPEG, ahead of all other parts.
  return Buffer.concat([lying.subarray(0, 2), turned, lying.subarray(2)])
}

test('photos come upright, small enough for a slow line, no more than asked for, and without those that can\'t be read', async () => {
  const page = await open()
  const photo = { name: 'IMG 1.JPEG', mimeType: 'image/jpeg', buffer: await uprightPhoto(page) }
  // The wait starts before the click or call that opens the chooser; otherwise the event could be
  // over before anyone listens.
  const chooser = page.waitForEvent('filechooser')
  // Not awaited here, because it ends only after the files have been set further down.
  const picked = page.evaluate(async () => {
    const pictures = await window.services.pickPictures(3)
    return Promise.all(pictures.map(async ({ filePath, name }) => {
      const picture = await createImageBitmap(await fetch(filePath).then(local => local.blob()))
      const context = new OffscreenCanvas(1, 1).getContext('2d')!
      // Shifts the picture so that the single pixel shows the point at half its width and a
      // quarter of its height, in the middle of the upper half. JPEG colours are not exact, hence
      // 200 and not 255.
      context.drawImage(picture, -picture.width / 2, -picture.height / 4)
      const [red = 0] = context.getImageData(0, 0, 1, 1).data
      return { name, width: picture.width, height: picture.height, redAbove: red > 200 }
    }))
  })
  // Four files for three places. The fourth is cut first and the broken one dropped afterwards, so
  // two are left. The other way round there would be three.
  await (await chooser).setFiles([photo, { ...photo, name: 'broken.jpg', buffer: Buffer.from('no picture') }, photo, photo])
  // Upright the photo is 3000 by 4000; scaled so that the long side is 1920, the short one becomes
  // 1440. The name takes the ending `.jpg`.
  const upright = { name: 'IMG 1.jpg', width: 1440, height: 1920, redAbove: true }
  expect(await picked).toEqual([upright, upright])
})

test('a file that holds no video is refused, whatever its name', async () => {
  const page = await open()
  const pick = async (name: string, buffer: Buffer) => {
    const chooser = page.waitForEvent('filechooser')
    const picked = page.evaluate(async () => (await window.services.pickVideo())?.name)
    // Both files claim to be video/mp4 by name and type, so only their content can tell them
    // apart.
    await (await chooser).setFiles({ name, mimeType: 'video/mp4', buffer })
    return picked
  }
  expect(await pick('leak.mp4', readFileSync('server/samples/leak.mp4'))).toBe('leak.mp4')
  expect(await pick('notes.mp4', Buffer.from('no video'))).toBeUndefined()
})

test('a code is read from a picture; leaving the scanner answers nothing', async () => {
  const page = await open()
  const writer = readFileSync('node_modules/zxing-wasm/dist/writer/zxing_writer.wasm')
  // Hands the writer its WebAssembly from disk, so it has no need to fetch it. This must happen
  // before the first code is written.
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(writer).buffer } })
  // Chinese characters, a space and a percent sign show that the text comes back as it was,
  // neither cut nor decoded.
  const { image } = await writeBarcode('用户 7_%face', { format: 'QRCode', scale: 8 })
  const scanned = page.evaluate(() => window.services.scan())
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选择' }).click()
  await (await chooser).setFiles({ name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(await image!.arrayBuffer()) })
  expect(await scanned).toBe('用户 7_%face')

  // A second scan on the same page, which also shows that the first one has left nothing in the
  // way.
  const left = page.evaluate(() => window.services.scan())
  await page.getByRole('button', { name: '返回' }).click()
  expect(await left).toBeUndefined()
})

test('the face camera takes one picture after another, and rests while its page is covered', async () => {
  const page = await open()
  const seen = await page.evaluate(async () => {
    const camera = window.services.showFaceCamera()
    const video = document.querySelector('video')!
    // Reads the picture back through its address, which proves that the address really leads to an
    // image.
    const take = async () => (await fetch((await camera.take()).filePath).then(local => local.blob())).type
    const pictures = [await take(), await take()]
    const [track] = (video.srcObject as MediaStream).getTracks()
    window.services.page.visible = false
    // One frame gives the page time to react to the change before the track is looked at.
    await new Promise(requestAnimationFrame)
    // 'ended' means that the camera was really let go, not just hidden. The third picture shows
    // that it starts again by itself.
    const covered = track!.readyState
    window.services.page.visible = true
    await new Promise(requestAnimationFrame)
    return { pictures: [...pictures, await take()], covered }
  })
  expect(seen).toEqual({ pictures: ['image/jpeg', 'image/jpeg', 'image/jpeg'], covered: 'ended' })
})

test('a face camera that may not be used says so', async () => {
  // Replaces the camera call before any script of the page runs, with the error that a browser
  // gives when access is denied.
  const page = await open({}, page => page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  }))
  expect(await page.evaluate(() => window.services.showFaceCamera().take().catch(() => 'refused'))).toBe('refused')
  await page.getByRole('alert').getByText('无法打开相机').waitFor()
})

test('a position fits the maps that it is shown on', async () => {
  const page = await open({ geolocation: { longitude: 116.397, latitude: 39.908 }, permissions: ['geolocation'] })
  // Three points: the position as the service answers it, the same for Baidu's map, and that one
  // turned back.
  const [here, baidu, back] = await page.evaluate(async () => {
    const { fromBaidu, position, toBaidu } = window.services
    const point = await position()
    return [point, toBaidu(point), fromBaidu(toBaidu(point))]
  })
  // The browser was given 116.397, yet the service answers 116.40324: it has already shifted the
  // point to fit the map. `toBaidu` shifts it further, and four digits allow a difference of
  // 0.00005 degrees.
  expect(here!.longitude).toBeCloseTo(116.40324, 4)
  expect(here!.latitude).toBeCloseTo(39.9094, 4)
  expect(baidu!.longitude).toBeCloseTo(116.40962, 4)
  expect(back!.latitude).toBeCloseTo(here!.latitude, 4)
  // A new page without the permission: the service has to fail rather than answer some default
  // place.
  await expect((await open()).evaluate(() => window.services.position())).rejects.toThrow()
})

/** The packaged app with a user who has just signed in. */
async function packagedApp(system: 'android' | 'ios'): Promise<Page> {
  const page = await browser.newPage({
    viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, geolocation: { longitude: 118.78, latitude: 32.06 }, permissions: ['geolocation'],
  })
  page.setDefaultTimeout(30_000)
  await page.clock.install()
  // The bridge has to be in place before the app loads. Calls to the plant's address are turned to
  // the local server here.
  await playPhone(page, system, (address, call) => fetch(address.replace(PLANT, server.url), call))
  await page.goto(server.url)
  // On Android the app asks for consent before the login appears; on iOS there is no such question
  // to wait for.
  if (system === 'android') await tap(page.getByRole('button', { name: '同意', exact: true }))
  await page.getByLabel('手机号码').fill(account(2).USERNAME)
  await page.getByLabel('密码').fill(PASSWORD)
  await page.getByRole('checkbox').check()
  await tap(page.getByRole('button', { name: '登 录' }))
  // Waits for the home screen, so callers start with a user who is fully signed in.
  await page.getByText('我的工作').waitFor()
  return page
}

test('the first start on an iPhone asks once, for all notifications', async () => {
  const page = await browser.newPage()
  // The list grows while the page runs, so it is read again and again below. The exact comparison
  // allows one question and no other.
  const questions = await playPhone(page, 'ios', fetch)
  await page.goto(server.url)
  await vi.waitFor(() => expect(questions).toEqual(['notifications']), 30_000)
})

test.each(['android', 'ios'] as const)('the packaged app knows its user at the next start, with a push service or without: %s', async system => {
  const page = await packagedApp(system)
  await page.reload()
  await page.getByText('我的工作').waitFor()
})

test('a picture in a notice comes from the server, also where the notice leaves out its name', async () => {
  const page = await packagedApp('ios')
  await tap(page.getByRole('navigation').getByRole('button', { name: '通知' }))
  await tap(page.getByRole('tab', { name: '企业公告' }))
  await tap(page.getByText('关于加强高温季节特殊作业管理的通知'))
  // The packaged app is not loaded from the plant, so an address without the server in front would
  // lead nowhere.
  expect(await page.getByRole('img', { name: '厂区疏散路线图' }).getAttribute('src')).toMatch(`${PLANT}/`)
})

test.each(['android', 'ios'] as const)('the packaged app reports a hazard with its photo, once though the answer gets lost: %s', async system => {
  const page = await packagedApp(system)
  await page.evaluate(() => { location.hash = '/pages/application/hidden-danger-management/hidden-danger-add/hidden-danger-add' })
  // Starts waiting for the button before the form is filled, since the question turns up during
  // `fillReport` and would hold it up. On iOS this is just `false`, and awaiting it does nothing.
  const fromAlbum = system === 'android' && tap(page.getByRole('button', { name: '从相册选择' }))
  await fillReport(page, `${system}: 阀门渗漏`)
  await fromAlbum
  // The server takes the report in, but its answer never arrives, so the app can't know that it
  // went through.
  await server.call('demo/fault', { path: 'app/hidden/appAdd', mode: 'lose' })
  await press(page, '提交')
  await told(page, '网络连接失败')
  // The user sends the same report again. The server must recognise it, or the list below would
  // hold two.
  await press(page, '提交')
  await said(page, '提交成功')
  const { varList } = await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: `${system}: 阀门渗漏` }, account(2))
  expect(varList).toHaveLength(1)
  // The photo must not be doubled by the second attempt either.
  const { hImgs } = await server.call('app/hidden/goEdit', { HIDDEN_ID: varList[0].HIDDEN_ID }, account(2))
  expect(hImgs).toHaveLength(1)
})

test('on an iPhone each swipe from the edge leads back, however soon it follows another', async () => {
  const page = await packagedApp('ios')
  // Opens two pages on top of the home screen, one for each swipe.
  for (const [route, title] of [['application/eight-assignments', '高危作业'], ['application/hotwork/home', '动火作业']]) {
    await page.evaluate(to => { location.hash = to }, `/pages/${route}`)
    await page.getByRole('heading', { name: title, exact: true }).waitFor()
  }
  // Playwright's own touchscreen can only tap, so the swipe is sent through the browser's
  // debugging protocol.
  const touches = await page.context().newCDPSession(page)
  // Without a position the list of touch points is empty, which is what the end of a touch needs.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...ways: number[]) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints: ways.map(x => ({ x, y: 400 })) })
  for (let swipe = 0; swipe < 2; swipe += 1) {
    // The swipe starts 5 pixels from the left edge. The four events are sent in order without
    // waiting for each answer, as a quick finger would.
    await Promise.all([touch('touchStart', 5), touch('touchMove', 60), touch('touchMove', 160), touch('touchEnd')])
    // Short on purpose: the second swipe should come while the app may still be busy with the
    // first.
    await page.waitForTimeout(150)
  }
  await page.getByText('我的工作').waitFor()
})

test('without any answer the home screen closes the app, but no page that has been opened since', async () => {
  const page = await packagedApp('android')
  const tab = (name: string) => tap(page.getByRole('navigation').getByRole('button', { name }))
  await tab('应用')
  // Leaves the home screen's call without an answer, so that the app gives up there.
  await server.call('demo/fault', { path: 'app/hidden/getHiddenByCorp', mode: 'drop', times: '4' })
  await tab('首页')
  await page.getByText('服务器正在升级，请稍后再试。').waitFor()
  await tap(page.getByRole('button', { name: '高危作业' }))
  // Time passes while another page is open. A closing that was planned on the home screen must not
  // hit this page.
  await wait(page, 2500)
  await tap(page.getByRole('button', { name: '返回' }))
  await tab('应用')
  await tab('首页')
  // Back on the home screen the app does close, which shows here as an empty page.
  await page.waitForURL('about:blank')
})

test('a build for a real server stops without a key of its own', async () => {
  vi.stubEnv('APP_PUBLIC_KEY', '')
  // This build is not in demo mode. It writes nothing to disk, and if it did succeed, the text
  // would make the failed expectation easy to read.
  const built = build({ logLevel: 'silent', build: { write: false } }).then(() => 'without a key')
  await expect(built).rejects.toThrow('APP_PUBLIC_KEY')
})

// The addresses under which the packaged app runs on iOS and on Android.
test.each(['capacitor://localhost/', 'https://localhost/'])('who has the app at %s can read what he agrees to', app => {
  expect(framed('/static/agreement.html', app)?.src).toBe(`${app}static/agreement.html`)
  // Reads the frame rule from the page as it was built, up to the next semicolon or quote. It
  // needs the build from `beforeAll`.
  const [, sources] = /frame-src ([^;"]+)/.exec(readFileSync(join(outDir, 'index.html'), 'utf8'))!
  // `protocol` keeps its colon, as in 'capacitor:', which is also how the rule names a scheme.
  expect(sources!.split(' ')).toContain(new URL(app).protocol)
})

test.each(['a browser', 'the packaged app'])('%s opens a document, but not one that is missing', async where => {
  // The documents lie on the local server already, so the bridge can use `fetch` without changing
  // the address.
  const page = await open({}, async page => { if (where !== 'a browser') await playPhone(page, 'android', fetch) })
  // Turns success and failure into true and false, so that both can be compared in one list.
  const opens = (path: string) => page.evaluate(
    address => window.services.openDocument(address, '规程.pdf').then(() => true, () => false), server.url + path,
  )
  expect([await opens('/static/logo.svg'), await opens('/missing.pdf')]).toEqual([true, false])
})

test.each(['a browser', 'the packaged app'])('%s fetches a stored file byte for byte, but not one that is missing', async where => {
  const page = await open({}, async page => { if (where !== 'a browser') await playPhone(page, 'ios', fetch) })
  // The bytes are spread into an array to get out of the page, then compared with the file on
  // disk. A failure arrives as a text and can't be mistaken for an empty file.
  const fetched = (path: string) => page.evaluate(address => window.services.download(address).then(file => [...file], () => 'failed'), server.url + path)
  expect([await fetched('/static/logo.svg'), await fetched('/missing.pdf')]).toEqual([[...readFileSync('public/static/logo.svg')], 'failed'])
})

test('a phone whose web view is too old says so', async () => {
  const page = await browser.newPage()
  // Takes away one newer array method before the app's scripts run, as if the web view had never
  // known it.
  await page.addInitScript(() => { Reflect.deleteProperty(Array.prototype, 'at') })
  await page.goto(server.url)
  await page.getByText('版本过低').waitFor()
})

test('the packaged app sends a video in parts that make up the whole form', async () => {
  let form = new FormData()
  const page = await open({}, page => playPhone(page, 'android', async (_address, call) => {
    // Plays the network behind the bridge: the call's body and headers become a response, so the
    // standard parser puts the form together again. A part that is missing or a wrong boundary
    // would make it fail.
    form = await new Response(call.body, call).formData()
    return Response.json({ result: 'success' }, { headers: { Date: 'Tue, 01 Jul 2025 08:00:00 GMT' } })
  }))
  const reply = await page.evaluate(async () => {
    const body = new FormData()
    body.append('TYPE', '3')
    // The bytes count up to 250 and start again. As 251 is prime, a part that is lost or swapped
    // breaks the pattern unless its length is a multiple of 251. The quotes and Chinese characters
    // in the name have to survive the form's headers.
    body.append('FFILE', new File([new Uint8Array(1_500_000).map((_, place) => place % 251)], '现场"1".mp4', { type: 'video/mp4' }))
    const answer = await window.services.send('https://plant.example/app/imgfiles/add', { body })
    return [answer.headers.get('Date'), await answer.json()]
  })
  // The Date header must come through the bridge together with the body.
  expect(reply).toEqual(['Tue, 01 Jul 2025 08:00:00 GMT', { result: 'success' }])
  const video = form.get('FFILE') as File
  expect([form.get('TYPE'), video.name, video.type]).toEqual(['3', '现场"1".mp4', 'video/mp4'])
  expect(new Uint8Array(await video.arrayBuffer()).every((byte, place) => byte === place % 251)).toBe(true)
})

test('a long answer may take its time while it comes, and ends once nothing more does', async () => {
  // Port 0 lets the system choose a free one; the address is read later, when the page calls.
  const slow = createServer().listen(0, '127.0.0.1')
  // Lets the page call a server that its own content policy does not list.
  const page = await open({ bypassCSP: true })
  const asks = async () => {
    // Listens before the page calls, so the request can't be missed.
    const asked = once(slow, 'request') as Promise<[unknown, ServerResponse]>
    const answer = page.evaluate(address => window.services.send(address, { body: '' }).then(reply => reply.text()).catch(() => 'nothing'),
      `http://127.0.0.1:${(slow.address() as AddressInfo).port}`)
    const [, response] = await asked
    // The page comes from another port and may read the answer only with this header.
    response.setHeader('Access-Control-Allow-Origin', '*')
    const comes = async (part: string) => {
      response.write(part)
      // Real time for the part to reach the page. Only then does the page's clock jump 50 seconds,
      // so the part counts as arrived before the silence.
      await new Promise(resolve => setTimeout(resolve, 300))
      await page.clock.fastForward(50_000)
    }
    // Three times 50 seconds make 150 in all, but no single pause is longer than 50.
    for (const part of ['a', 'b', 'c']) await comes(part)
    // The answer is wrapped in an object because returning the promise itself would make `await
    // asks()` wait for the end of the call.
    return { answer, response }
  }
  const whole = await asks()
  whole.response.end('d')
  expect(await whole.answer).toBe('abcd')
  const broken = await asks()
  // The last part was followed by 50 seconds of silence; these 11 make it 61, and the call gives
  // up. The limit thus lies between the two.
  await page.clock.fastForward(11_000)
  expect(await broken.answer).toBe('nothing')
  // The second answer was never ended, so its connection has to be cut before the server can
  // close.
  slow.closeAllConnections()
  slow.close()
})
