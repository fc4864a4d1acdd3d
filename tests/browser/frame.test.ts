// The app's frame on the built app: cold start, sign-in, tabs, notices, and what a bad line does to them.
import type { Page } from 'playwright-core'
import { permitKinds } from '@/components/session/permitKinds'
import { account, PASSWORD } from '../server/demo'
import { expect, test } from './phone'
import { centre, fillSignIn, goTo, press, rest, said, tap, tapOnAndOn, useAnotherApp, wait } from './user'

const sentTo = (page: Page, path: string) => {
  const calls: string[] = []
  page.on('request', request => { if (request.url().endsWith(path)) calls.push(request.postData() ?? '') })
  return calls
}

test('the checks before a sign-in, one at a time', async ({ phone }) => {
  const page = await phone.open()
  const calls = sentTo(page, 'admin/check')
  const says = async (text: string) => {
    await press(page, '登 录')
    await page.getByRole('alert').filter({ hasText: text }).waitFor()
    await rest(page)
  }
  await says('请先阅读并同意《服务协议》和《隐私政策》')
  await tap(page.getByRole('checkbox'))
  await says('请输入用户名')
  await fillSignIn(page, '1380000000', '')
  await says('手机号格式不正确')
  await fillSignIn(page, '13800000002', 'x'.repeat(92))
  await says('手机号或密码过长，无法登录')
  expect(calls).toEqual([])
})

test('on a line that breaks the sign-in says so, and works at the next try; a second tap sends nothing', async ({ phone }) => {
  const page = await phone.open()
  const calls = sentTo(page, 'admin/check')
  await fillSignIn(page, '13800000002')
  await phone.fault('admin/check', 'drop')
  await tapOnAndOn(page, await centre(page.getByRole('button', { name: '登 录' })), [300])
  await said(page, '服务器正在升级，请稍后再试。')
  await rest(page)
  await press(page, '登 录')
  await said(page, '我的工作')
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
  await said(page, '我的工作')
  await page.goBack()
  await press(page.getByRole('alertdialog', { name: '是否退出' }), '退出')
  await page.getByRole('button', { name: '登 录' }).waitFor()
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
  const answered = page.waitForResponse('**/versionmanager/getVersion')
  answer()
  await answered
  await wait(page, 500)
  expect(await page.getByRole('alertdialog').count()).toBe(0)
  await page.goBack()
  await page.getByRole('alertdialog', { name: '下载更新' }).waitFor()
})

test('an address without a user leads to the sign-in page first', async ({ phone }) => {
  const page = await phone.open('/pages/application/eight-assignments')
  await fillSignIn(page, '13800000001')
  await press(page, '登 录')
  await page.getByRole('heading', { name: '高危作业' }).waitFor()
})

test('what has not loaded can be tried again: the table of all pages, and a tab, for which the app starts afresh', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  const retry = async () => {
    await page.getByRole('button', { name: '重试' }).waitFor()
    await page.unroute('**/assets/*')
    await press(page, '重试')
  }
  await page.route('**/assets/*', route => (/routes-.*js/.test(route.request().url()) ? route.abort() : route.continue()))
  await page.reload()
  await retry()
  await page.getByRole('navigation').waitFor()
  await page.route('**/assets/*', route => route.abort())
  await press(page.getByRole('navigation'), '我的')
  await page.getByRole('button', { name: '重试' }).waitFor()
  // Many browsers remember that it was missing.
  const afresh = page.waitForEvent('load')
  await page.route('**/assets/*', route => (/MyTab/.test(route.request().url()) ? route.abort() : route.continue()))
  await press(page, '重试')
  await afresh
  await page.unroute('**/assets/*')
  await press(page.getByRole('navigation'), '我的')
  await said(page, '手机号：')
})

test('a page that breaks while it is drawn says so', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  const body = 'export default { setup() { throw new Error("broken") } }'
  await page.route('**/assets/eight-assignments*.js', route => route.fulfill({ contentType: 'text/javascript', body }))
  await press(page, /高危作业$/)
  await said(page, '页面没有打开')
})

test('a number where a text belongs shuts no page', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await page.route('**/app/aiwarning/goEdit', route => route.fulfill({ json: { result: 'success', pd: { VIDEONAME: 12, TYPE: 3, CREATTIME: 1767225600000 } } }))
  await said(page, '我的工作')
  await goTo(page, '/pages/application/ai-call-the-police/view?AIWARNING_ID=x')
  await said(page, '报警类型：')
})

test('an unknown page says so and leads back', async ({ phone }) => {
  const page = await phone.open('/pages/none', { as: 1 })
  await page.getByRole('heading', { name: '页面不存在' }).waitFor()
  await press(page, '返回')
  await said(page, '我的工作')
})

test('a notice is shown without what its HTML would run, and is marked as read afterwards', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await press(page.getByRole('navigation'), /通知$/)
  await tap(page.getByText('平台维护通知'))
  const text = page.locator('.rich-text')
  await text.waitFor()
  expect(await text.innerHTML()).not.toMatch(/<script|onerror/i)
  await tap(text.getByRole('img', { name: '平台' }))
  await text.waitFor()
  await press(page, '返回')

  await tap(page.getByRole('tab', { name: '企业公告' }))
  const receipt = page.locator('article').filter({ hasText: '未读' }).first()
  const title = (await receipt.locator('.notice-title').textContent())!
  await tap(receipt.getByRole('button').first())
  await page.getByRole('heading', { name: title }).waitFor()
  await press(page, '返回')
  await page.locator('article').filter({ hasText: title }).getByText('已读').waitFor()
})

test('a notice is found, leads to a page of the app, and the way back to the notice', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await press(page.getByRole('navigation'), /通知$/)
  await tap(page.getByRole('tab', { name: '企业公告' }))
  await page.getByRole('searchbox').fill('特殊作业')
  await page.keyboard.press('Enter')
  // The keyboard closes above what has been found.
  await page.locator('input:focus').waitFor({ state: 'detached' })
  await tap(page.getByText('关于加强高温季节特殊作业管理的通知'))
  await tap(page.getByRole('link', { name: '设备检修作业' }))
  await page.getByRole('heading', { name: '设备检修', exact: true }).waitFor()
  await page.goBack()
  await page.getByRole('heading', { name: '通知详情' }).waitFor()
})

test('a page that has been left shows nothing of its late reply, nor its loading indicator', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await press(page.getByRole('navigation'), /通知$/)
  await said(page, '平台维护通知')
  await phone.fault('app/notice/goEdit', 'stall')
  await tap(page.getByText('平台维护通知'))
  await page.getByRole('status').waitFor()
  await press(page, '返回')
  await said(page, '平台公告')
  // The tabs may show an indicator of their own for a moment; the stalled page's would stay.
  await expect.poll(() => page.getByRole('status').count()).toBe(0)
})

test('a pull-down refresh on a broken line ends and says so', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await said(page, '排查数据')
  await page.route('**/app/hidden/getDeptIndexData', route => route.abort())
  const touches = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 100, y }] : [] })
  await touch('touchStart', 150)
  for (let y = 170; y < 400; y += 20) await touch('touchMove', y)
  await touch('touchEnd')
  await said(page, '刷新失败，请稍后再试')
  await expect.poll(() => page.locator('.van-pull-refresh__head').innerText()).toBe('')
})

test.for([['error', '系统异常'], ['drop', '服务器正在升级，请稍后再试。']] as const)(
  'a call that fails (%s) takes the home screen from nobody', async ([mode, text], { phone }) => {
    await phone.fault('app/hidden/getCountByUserId', mode, 2)
    const page = await phone.open('', { as: 1 })
    await said(page, text)
    await wait(page, 2500)
    await press(page, /高危作业$/)
    await page.getByRole('heading', { name: '高危作业' }).waitFor()
    expect(await page.evaluate(() => localStorage.USER)).toBeDefined()
  })

test('the home screen counts anew for who comes back to it', async ({ phone, server }) => {
  const page = await phone.open('', { as: 4 })
  await press(page, '1 待整改')
  const { varList: [{ HIDDEN_ID }] } = await server.call('app/hidden/list', { DISPOSESTATE: '2' }, account(4))
  const { DEPARTMENT_ID, USER_ID } = account(5)
  await server.call('app/hidden/editRec', { HIDDEN_ID, RECTIFICATIONDEPT: DEPARTMENT_ID, RECTIFICATIONOR: USER_ID }, account(4))
  await press(page, '返回')
  await page.getByRole('button', { name: '0 待整改' }).waitFor()
})

test('the home screen and the menu of high-risk work show the same numbers, also once a step has been taken', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  let waiting = 2
  await page.route('**/countCheck', route => route.fulfill({ json: { result: 'success', count: { COUNTBACK: waiting, COUNTCONFIRM: null } } }))
  await page.reload()
  await press(page, new RegExp(`^${2 * permitKinds.length}\\s*高危作业$`))
  await page.getByRole('button', { name: /^2\s*动火作业$/ }).waitFor()
  waiting = 1
  await page.goBack()
  await page.getByRole('button', { name: new RegExp(`^${permitKinds.length}\\s*高危作业$`) }).waitFor()
})

test('who comes back from another app finds new rows; without a line he keeps the old ones, hears nothing of it, and finds the new ones later', async ({ phone, server }) => {
  const me = account(1)
  const permits: { HOTWORK_ID: string, CHECK_NO: string, APPLY_STATUS: string }[] =
    (await server.call('app/hotwork/list', { CREATOR: me.USER_ID, APPLY_STATUS: '' }, me)).varList
  const [first, second] = permits.filter(({ APPLY_STATUS }) => Number(APPLY_STATUS) < 1)
  const page = await phone.open('/pages/application/hotwork/hotwork-apply/hotwork-apply-list', { as: 1 })
  const goes = async ({ HOTWORK_ID, CHECK_NO }: typeof permits[number], comesBack: () => Promise<unknown>) => {
    await said(page, CHECK_NO)
    await server.call('app/hotwork/delete', { HOTWORK_ID }, me)
    await comesBack()
    await page.getByText(CHECK_NO).waitFor({ state: 'detached' })
  }
  const comesBackWithoutLine = async (finds: string) => {
    await page.context().setOffline(true)
    await useAnotherApp(page)
    await wait(page, 3000)
    await said(page, finds)
    expect(await page.locator('[role=status], [role=alert], [role=alertdialog]').count()).toBe(0)
    await page.context().setOffline(false)
  }
  await said(page, first!.CHECK_NO)
  await page.getByRole('searchbox').fill('一半')
  await goes(first!, () => useAnotherApp(page))
  await goes(second!, () => comesBackWithoutLine(second!.CHECK_NO))
  expect(await page.getByRole('searchbox').inputValue()).toBe('一半')

  await page.goBack()
  await page.getByRole('navigation').waitFor()
  await expect.poll(() => page.getByRole('status').count()).toBe(0)
  await comesBackWithoutLine('排查数据')
})

test('a form that has only said what is missing can be left at once', async ({ phone }) => {
  const page = await phone.open('/pages/login/forget/forget-reset', { as: 1 })
  await press(page, '提交')
  await said(page, '请输入旧密码')
  await page.goBack()
  await said(page, '我的工作')
})

test('a refusal stays readable when a silent call fails after it, and the tabs stay', async ({ phone }) => {
  await phone.fault('app/notice/getRedPoint', 'refuse')
  await phone.fault('app/corppromise/ISSIGN_II', 'refuse')
  const page = await phone.open('', { as: 1 })
  await page.getByRole('navigation').waitFor()
  await said(page, '服务器拒绝了这次操作')
})

test('who has an unsigned commitment is sent to sign it; who is off duty checks nothing', async ({ phone }) => {
  const unsigned = await phone.open('', { as: 13 })
  await said(unsigned, '有未签署的安全承诺，点击确认前往签署')
  expect(await unsigned.getByRole('navigation').count()).toBe(0)
  await unsigned.goBack()
  await press(unsigned.getByRole('alertdialog', { name: '是否退出' }), '取消')
  await unsigned.getByRole('dialog', { name: '温馨提示' }).waitFor()
  await unsigned.touchscreen.tap(20, 20)
  expect(await unsigned.getByRole('alertdialog').count()).toBe(0)
  await unsigned.close()

  const page = await phone.open('', { as: 12 })
  await press(page.getByRole('navigation'), '我的')
  await press(page, '离岗')
  await said(page, '您已经处于离岗状态中')
  await press(page.getByRole('navigation'), '应用')
  await press(page, '隐患排查')
  await said(page, '您处于离岗状态，无需检查清单。')
})
