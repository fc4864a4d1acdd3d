// The app's frame on the built app: cold start, sign-in, tabs, notices, and what a bad line does to them.
import type { Page } from 'playwright-core'
import { PASSWORD } from '../server/demo'
import { expect, test } from './phone'

const sentTo = (page: Page, path: string) => {
  const calls: string[] = []
  page.on('request', request => { if (request.url().endsWith(path)) calls.push(request.postData() ?? '') })
  return calls
}

async function fillIn(page: Page, number: string, password: string) {
  await page.getByLabel('手机号码').fill(number)
  await page.getByLabel('密码').fill(password)
  await page.getByRole('checkbox').check()
}
const signInButton = (page: Page) => page.getByRole('button', { name: '登 录' })

test('the checks before a sign-in, one at a time', async ({ phone }) => {
  const page = await phone.open()
  const calls = sentTo(page, 'admin/check')
  const says = async (text: string) => {
    await signInButton(page).click()
    await page.getByRole('alert').filter({ hasText: text }).waitFor()
    await page.waitForTimeout(2000) // the tap guard
  }
  await says('请先阅读并同意《服务协议》和《隐私政策》')
  await page.getByRole('checkbox').check()
  await says('请输入用户名')
  await fillIn(page, '1380000000', '')
  await says('手机号格式不正确')
  await fillIn(page, '13800000002', 'x'.repeat(92))
  await says('手机号或密码过长，无法登录')
  expect(calls).toEqual([])
})

test('on a line that breaks the sign-in says so, and works at the next try; a second tap sends nothing', async ({ phone }) => {
  const page = await phone.open()
  const calls = sentTo(page, 'admin/check')
  await fillIn(page, '13800000002', PASSWORD)
  await phone.fault('admin/check', 'drop')
  await signInButton(page).dblclick()
  await page.getByText('服务器正在升级，请稍后再试。').waitFor()
  await page.waitForTimeout(2000)
  await signInButton(page).click()
  await page.getByText('我的工作').waitFor()
  expect(calls).toHaveLength(2)
  expect(await page.evaluate(() => Object.keys(localStorage).sort())).toEqual(expect.arrayContaining(['USER', 'remember']))
  expect(await page.evaluate(() => localStorage.remember)).not.toContain(PASSWORD)
})

test('after a reload the user is signed in again and stands where the address says', async ({ phone }) => {
  const page = await phone.open('/pages/application/eight-assignments', { as: 1 })
  await page.getByRole('heading', { name: '高危作业' }).waitFor()
  await page.reload()
  await page.getByRole('heading', { name: '高危作业' }).waitFor()
  await page.goBack()
  await page.getByText('我的工作').waitFor()
  await page.goBack()
  await page.getByRole('alertdialog', { name: '是否退出' }).getByRole('button', { name: '退出' }).click()
  await signInButton(page).waitFor()
  expect(await page.evaluate(() => localStorage.USER)).toBeUndefined()
})

test('a newer version, which ends the app, is asked for at home, not above what is typed elsewhere', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  let answer = () => {}
  const late = new Promise<void>(resolve => { answer = resolve })
  await page.route('**/versionmanager/getVersion', async route => {
    await late
    await route.fulfill({ json: { result: 'success', pd: { VERSION: '99' } } })
  })
  await page.reload()
  await page.getByText('我的工作').waitFor()
  await page.evaluate(() => { location.hash = '/pages/my/feedback/feedback' })
  await page.getByRole('heading', { name: '问题反馈' }).waitFor()
  answer()
  await page.waitForTimeout(500)
  expect(await page.getByRole('alertdialog').count()).toBe(0)
  await page.goBack()
  await page.getByRole('alertdialog', { name: '下载更新' }).waitFor()
})

test('an address without a user leads to the sign-in page first', async ({ phone }) => {
  const page = await phone.open('/pages/application/eight-assignments')
  await fillIn(page, '13800000001', PASSWORD)
  await signInButton(page).click()
  await page.getByRole('heading', { name: '高危作业' }).waitFor()
})

test('what has not loaded can be tried again: the table of all pages, and a tab', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  const retry = async () => {
    await page.getByRole('button', { name: '重试' }).waitFor()
    await page.unroute('**/assets/*')
    await page.getByRole('button', { name: '重试' }).click()
  }
  await page.route('**/assets/*', route => (/routes-.*js/.test(route.request().url()) ? route.abort() : route.continue()))
  await page.reload()
  await retry()
  await page.getByRole('navigation').waitFor()
  await page.route('**/assets/*', route => route.abort())
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await retry()
  await page.getByText('手机号：').waitFor()
})

test('a page that breaks while it is drawn says so', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  const body = 'export default { setup() { throw new Error("broken") } }'
  await page.route('**/assets/eight-assignments*.js', route => route.fulfill({ contentType: 'text/javascript', body }))
  await page.getByRole('button', { name: '高危作业' }).click()
  await page.getByText('页面没有打开').waitFor()
})

test('an unknown page says so and leads back', async ({ phone }) => {
  const page = await phone.open('/pages/none', { as: 1 })
  await page.getByRole('heading', { name: '页面不存在' }).waitFor()
  await page.getByRole('button', { name: '返回' }).click()
  await page.getByText('我的工作').waitFor()
})

test('a notice is shown without what its HTML would run, and is marked as read afterwards', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await page.getByRole('navigation').getByRole('button', { name: '通知' }).click()
  await page.getByText('平台维护通知').click()
  const text = page.locator('.rich-text')
  await text.waitFor()
  expect(await text.innerHTML()).not.toMatch(/<script|onerror/i)
  await text.getByRole('img', { name: '平台' }).click()
  await text.waitFor()
  await page.getByRole('button', { name: '返回' }).click()

  await page.getByRole('tab', { name: '企业公告' }).click()
  const receipt = page.locator('article').filter({ hasText: '未读' }).first()
  const title = (await receipt.locator('.notice-title').textContent())!
  await receipt.getByRole('button').first().click()
  await page.getByRole('heading', { name: title }).waitFor()
  await page.getByRole('button', { name: '返回' }).click()
  await page.locator('article').filter({ hasText: title }).getByText('已读').waitFor()
})

test('a page that has been left shows nothing of its late reply, nor its loading indicator', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await page.getByRole('navigation').getByRole('button', { name: '通知' }).click()
  await page.getByText('平台维护通知').waitFor()
  await phone.fault('app/notice/goEdit', 'stall')
  await page.getByText('平台维护通知').click()
  await page.getByRole('status').waitFor()
  await page.getByRole('button', { name: '返回' }).click()
  await page.getByText('平台公告').waitFor()
  // The tabs may show an indicator of their own for a moment; the stalled page's would stay.
  await expect.poll(() => page.getByRole('status').count()).toBe(0)
})

test('a pull-down refresh on a broken line ends and says so', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await page.getByText('排查数据').waitFor()
  // The fault is meant for the refresh, not for what still loads.
  await page.waitForLoadState('networkidle')
  await phone.fault('app/hidden/getDeptIndexData', 'drop')
  const touches = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 100, y }] : [] })
  await touch('touchStart', 150)
  for (let y = 170; y < 400; y += 20) await touch('touchMove', y)
  await touch('touchEnd')
  await page.getByText('刷新失败，请稍后再试').waitFor()
  await expect.poll(() => page.locator('.van-pull-refresh__head').innerText()).toBe('')
})

test.for([['error', '系统异常'], ['drop', '服务器正在升级，请稍后再试。']] as const)(
  'a call that fails (%s) takes the home screen from nobody', async ([mode, text], { phone }) => {
    await phone.fault('app/hidden/getCountByUserId', mode, 2)
    const page = await phone.open('', { as: 1 })
    await page.getByText(text).waitFor()
    await page.waitForTimeout(2500)
    await page.getByRole('button', { name: '高危作业' }).click()
    await page.getByRole('heading', { name: '高危作业' }).waitFor()
    expect(await page.evaluate(() => localStorage.USER)).toBeDefined()
  })

test('a form that has only said what is missing can be left at once', async ({ phone }) => {
  const page = await phone.open('/pages/login/forget/forget-reset', { as: 1 })
  await page.getByRole('button', { name: '提交' }).click()
  await page.getByText('请输入旧密码').waitFor()
  await page.goBack()
  await page.getByText('我的工作').waitFor()
})

test('a refusal stays readable when a silent call fails after it, and the tabs stay', async ({ phone }) => {
  await phone.fault('app/notice/getRedPoint', 'refuse')
  await phone.fault('app/corppromise/ISSIGN_II', 'refuse')
  const page = await phone.open('', { as: 1 })
  await page.getByRole('navigation').waitFor()
  await page.getByText('服务器拒绝了这次操作').waitFor()
})

test('who has an unsigned commitment is sent to sign it; who is off duty checks nothing', async ({ phone }) => {
  const unsigned = await phone.open('', { as: 13 })
  await unsigned.getByText('有未签署的安全承诺，点击确认前往签署').waitFor()
  expect(await unsigned.getByRole('navigation').count()).toBe(0)
  await unsigned.goBack()
  await unsigned.getByRole('alertdialog', { name: '是否退出' }).getByRole('button', { name: '取消' }).click()
  await unsigned.getByRole('dialog', { name: '温馨提示' }).waitFor()
  await unsigned.mouse.click(20, 20)
  expect(await unsigned.getByRole('alertdialog').count()).toBe(0)
  await unsigned.close()

  const page = await phone.open('', { as: 12 })
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await page.getByRole('button', { name: '离岗' }).click()
  await page.getByText('您已经处于离岗状态中').waitFor()
  await page.getByRole('navigation').getByRole('button', { name: '应用' }).click()
  await page.getByRole('button', { name: '隐患排查' }).click()
  await page.getByText('您处于离岗状态，无需检查清单。').waitFor()
})
