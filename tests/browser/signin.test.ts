import type { Page } from 'playwright-core'
import { account, PASSWORD } from '../server/demo'
import { expect, test } from './phone'

async function signIn(page: Page, number: string, password: string) {
  await page.getByLabel('手机号码').fill(number)
  await page.getByLabel('密码').fill(password)
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '登 录' }).click()
}

test('a refused sign-in keeps what was typed; a right one opens the home screen', async ({ phone }) => {
  const page = await phone.open()
  await signIn(page, '13800000002', 'demo12345')
  await page.getByText('用户名或密码有误').waitFor()
  expect(await page.getByLabel('手机号码').inputValue()).toBe('13800000002')

  await page.waitForTimeout(2000) // the tap guard
  await signIn(page, '13800000002', PASSWORD)
  await page.getByText('我的工作').waitFor()
})

test('signing in by the form cancels the automatic sign-in that still waits', async ({ phone }) => {
  const page = await phone.open('', { as: 2 })
  await page.getByText('我的工作').waitFor()
  const registered: (string | null)[] = []
  page.on('request', request => { if (request.url().endsWith('updatePushCid')) registered.push(new URLSearchParams(request.postData()!).get('USER_ID')) })
  let letGo = () => {}
  const held = new Promise<void>(resolve => { letGo = resolve })
  await page.route('**/app/offduty/isRest', async route => {
    await held
    await route.continue()
  }, { times: 1 })
  await page.route('**/admin/check', async route => {
    const late = page.waitForResponse('**/app/offduty/isRest')
    letGo()
    await late
    await route.continue()
  })
  await page.reload()
  await signIn(page, '13800000001', PASSWORD)
  await page.getByText('我的工作').waitFor()
  expect(registered).toEqual([account(1).USER_ID])
})

test('who is refused gets to no page; on a full phone the next one is let in, and nobody is remembered', async ({ phone }) => {
  const page = await phone.open('', { as: 16 })
  await page.waitForLoadState('networkidle')
  await page.evaluate(() => { location.hash = '/pages/application/eight-assignments' })
  await page.getByRole('button', { name: '登 录' }).waitFor()
  await page.evaluate(() => { Storage.prototype.setItem = () => { throw new DOMException('', 'QuotaExceededError') } })
  await signIn(page, '13800000001', PASSWORD)
  await page.getByRole('heading', { name: '高危作业' }).waitFor()
  expect(await page.evaluate(() => [localStorage.USER, localStorage.remember])).toEqual([undefined, undefined])
})
