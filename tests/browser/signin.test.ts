import { account } from '../server/demo'
import { expect, test } from './phone'
import { fillSignIn, press, rest, said, wait } from './user'

test('a refused sign-in keeps what was typed; a right one opens the home screen', async ({ phone }) => {
  const page = await phone.open()
  await fillSignIn(page, '13800000002', 'demo12345')
  await press(page, '登 录')
  await said(page, '用户名或密码有误')
  expect(await page.getByLabel('手机号码').inputValue()).toBe('13800000002')

  await rest(page)
  await fillSignIn(page, '13800000002')
  await press(page, '登 录')
  await said(page, '我的工作')
})

test('what is new in the app is shown once its text can be read', async ({ phone }) => {
  const page = await phone.open('', { updateNotice: true })
  await page.route('**/findUpdate?*', route => route.fulfill({ json: { code: 200, pd: { UPLOAD_CONTENT: '<p>拍照更清晰</p>' } } }))
  const text = await phone.hold('assets/RichText*.js')
  await fillSignIn(page, '13800000002')
  await press(page, '登 录')
  await text.come()
  await said(page, '我的工作')
  expect(await page.getByRole('dialog').count()).toBe(0)
  await text.letGo()
  await said(page.getByRole('dialog', { name: '更新通知' }), '拍照更清晰')
  await press(page, '我知道了')
})

test('who types into the form isn\'t overtaken by the automatic sign-in that still waits', async ({ phone }) => {
  const page = await phone.open('', { as: 2 })
  await said(page, '我的工作')
  const registered: (string | null)[] = []
  page.on('request', request => { if (request.url().endsWith('updatePushCid')) registered.push(new URLSearchParams(request.postData()!).get('USER_ID')) })
  const automatic = await phone.hold('app/offduty/isRest')
  await page.reload()
  await fillSignIn(page, '13800000001')
  await automatic.letGo()
  await press(page, '登 录')
  await said(page, '我的工作')
  expect(registered).toEqual([account(1).USER_ID])
})

test('who reads the terms while the automatic sign-in waits comes back to the home screen', async ({ phone }) => {
  const page = await phone.open()
  await fillSignIn(page, '13800000002')
  await press(page, '登 录')
  await said(page, '我的工作')
  const automatic = await phone.hold('app/offduty/isRest')
  await page.reload()
  await press(page, '《隐私政策》')
  const terms = page.getByRole('heading', { name: '用户隐私协议' })
  await terms.waitFor()
  await automatic.letGo()
  await wait(page, 300)
  expect(await terms.isVisible()).toBe(true)
  await press(page, '返回')
  await said(page, '我的工作')
})

test('who is refused gets to no page; on a full phone the next one is let in, and nobody is remembered', async ({ phone }) => {
  const page = await phone.open('', { as: 16 })
  await page.waitForLoadState('networkidle')
  await page.evaluate(() => { location.hash = '/pages/application/eight-assignments' })
  await page.getByRole('button', { name: '登 录' }).waitFor()
  await page.evaluate(() => { Storage.prototype.setItem = () => { throw new DOMException('', 'QuotaExceededError') } })
  await fillSignIn(page, '13800000001')
  await press(page, '登 录')
  await page.getByRole('heading', { name: '高危作业' }).waitFor()
  expect(await page.evaluate(() => [localStorage.USER, localStorage.remember])).toEqual([undefined, undefined])
})
