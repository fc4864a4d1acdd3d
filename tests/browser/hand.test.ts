// What a hand does and a waiting script doesn't: it taps twice, signs while the keyboard still closes, confirms while a wheel
// turns, and chooses again before the answer has come.
import type { Locator, Page } from 'playwright-core'
import { account } from '../server/demo'
import { expect, test } from './phone'
import { centre, choose, draw, goTo, type Place, press, said, stopClock, tap, tapOnAndOn, told, useAnotherApp, wait } from './user'

const hotwork = (word: string) => `/pages/application/hotwork/hotwork-${word}/hotwork-${word}-list`

/** Moves the finger up, and lifts it. */
async function slide(page: Page, { x, y }: Place) {
  const touches = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', way?: number) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints: way === undefined ? [] : [{ x, y: y - way }] })
  await Promise.all([touch('touchStart', 0), ...[40, 80, 120, 160].map(way => touch('touchMove', way)), touch('touchEnd')])
}

/** Moves the list so that the target lies where the second tap would do harm. */
const bring = (target: Locator, y: number) => target.evaluate((element, y) => {
  const { top, height } = element.getBoundingClientRect()
  element.closest<HTMLElement>('.long-list')!.style.transform = `translateY(${y - top - height / 2}px)`
}, y)

/** Makes the page lower, and lets it notice. */
async function raiseKeyboard(page: Page, by: number) {
  const { width, height } = page.viewportSize()!
  const notice = await page.evaluateHandle(() => ({ comes: new Promise<void>(resolve => { visualViewport!.addEventListener('resize', () => resolve(), { once: true }) }) }))
  await page.setViewportSize({ width, height: height - by })
  await notice.evaluate(({ comes }) => comes)
}

/** An iPhone presses the button that the finger has just missed, though it touches what lies beside it. */
const tapJustAbove = (target: Locator) => target.evaluate(button => {
  button.scrollIntoView({ block: 'center' })
  const { x, y, width } = button.getBoundingClientRect()
  const place = { bubbles: true, cancelable: true, clientX: x + width / 2, clientY: y - 12 }
  document.elementFromPoint(place.clientX, place.clientY)!.dispatchEvent(new PointerEvent('pointerdown', { ...place, pointerType: 'touch' }))
  for (const type of ['mousedown', 'click']) button.dispatchEvent(new MouseEvent(type, { ...place, detail: 1 }))
})

/** Whether the line is where it was drawn. */
async function hasInk(page: Page) {
  const signature = page.getByAltText('签名', { exact: true })
  await signature.waitFor()
  return signature.evaluate((picture: HTMLImageElement) => {
    const context = document.createElement('canvas').getContext('2d')!
    context.drawImage(picture, 0, 0, 300, 150)
    return context.getImageData(0, 110, 300, 20).data.some(value => value < 100)
  })
}

test.for([[80], [250], [300, 300]])('taps that follow after %j ms press nothing that the first has opened', async (gaps, { phone, server }) => {
  const me = account(1)
  const list = async (fields: Record<string, string>) => (await server.call('app/hotwork/list', fields, me)).varList.length as number
  const mine = await list({ CREATOR: me.USER_ID })
  const waiting = await list({ CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' })

  const page = await phone.open(hotwork('apply'), { as: 1 })
  const remove = page.getByRole('button', { name: '删除' }).first()
  await remove.waitFor()
  await bring(remove, 460)
  const question = page.getByRole('alertdialog')
  await tapOnAndOn(page, await centre(remove), gaps, () => question.waitFor())
  const { y } = await centre(question.getByRole('button', { name: '确定' }))
  expect(Math.abs(y - 460), 'the question opens under the finger').toBeLessThan(25)
  await tap(question.getByRole('button', { name: '取消' }))

  await goTo(page, hotwork('confirm'))
  const row = page.getByText('待审核').first()
  await row.waitFor()
  await bring(row, 808)
  await tapOnAndOn(page, { x: 100, y: 808 }, gaps, () => page.getByRole('button', { name: '打 回' }).tap({ trial: true }))

  await tap(page.getByRole('button', { name: /手写签字$/ }))
  await draw(page)
  await tapOnAndOn(page, await centre(page.getByRole('button', { name: '完成' })), gaps)
  expect(await hasInk(page)).toBe(true)
  expect([await list({ CREATOR: me.USER_ID }), await list({ CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' })]).toEqual([mine, waiting])
})

test('what the thumb has seen for a moment opens, and the way back counts each time', async ({ phone }) => {
  const page = await phone.open('/pages/application/eight-assignments', { as: 1 })
  const menu = page.getByRole('heading', { name: '高危作业' })
  await menu.waitFor()
  await goTo(page, '/pages/application/hotwork/home')
  const tile = page.getByRole('button', { name: /作业负责人/ }).first()
  await tile.waitFor()
  const place = await centre(tile)
  await page.touchscreen.tap(place.x, place.y)
  const row = page.getByText('待审核').first()
  await row.waitFor()
  await bring(row, place.y)
  await wait(page, 360)
  await page.touchscreen.tap(100, place.y)
  await page.getByRole('button', { name: '打 回' }).waitFor()
  await wait(page, 360)
  await tapOnAndOn(page, await centre(page.getByRole('button', { name: '返回' }).last()), [260, 260])
  await menu.waitFor()
})

test('a tile takes the tap though its number has only just come', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await press(page, /高危作业$/)
  const numbers = await phone.hold('app/highwork/countCheck')
  const hub = page.getByRole('heading', { name: '高处作业', exact: true })
  const { x, y } = await centre(page.getByRole('button', { name: /高处作业$/ }))
  // There, the hub has a tile too.
  await tapOnAndOn(page, { x, y: y + 30 }, [50], async () => {
    await hub.waitFor()
    await wait(page, 600)
    await numbers.letGo()
    await said(page, /^\d+$/)
  })
  await hub.waitFor({ state: 'hidden' })
})

test('an impatient tap on a slow line presses nothing that has only just come', async ({ phone, server }) => {
  const me = account(1)
  const waiting = async () => (await server.call('app/hotwork/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList.length as number
  const before = await waiting()
  const page = await phone.open(hotwork('confirm'), { as: 1 })
  const row = page.getByText('待审核').first()
  await row.waitFor()
  await bring(row, 808)
  await page.route('**/app/hotwork/goEdit', async route => {
    await wait(page, 1000)
    await route.continue()
  }, { times: 1 })
  await tapOnAndOn(page, { x: 100, y: 808 }, [20], () => page.getByRole('button', { name: '打 回' }).tap({ trial: true }))
  await press(page, /手写签字$/)
  expect(await waiting()).toBe(before)
})

test.for(['between two taps', 'while the finger is down', 'far from the last tap'])('a button that the keyboard lifts under the thumb %s is not pressed', async (when, { phone, server }) => {
  const me = account(1)
  const [{ HOTWORK_ID }] = (await server.call('app/hotwork/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
  const page = await phone.open('/pages/application/hotwork/hotwork-confirm/hotwork-confirm-detail', { as: 1, query: { HOTWORK_ID } })
  const opinion = page.getByPlaceholder('请输入意见')
  await opinion.evaluate(field => field.scrollIntoView({ block: 'center' }))
  const { x, y: foot } = await centre(page.getByRole('button', { name: '打 回' }))
  const { y } = await centre(opinion)
  const lift = () => raiseKeyboard(page, Math.round(foot - y))
  if (when === 'between two taps') {
    await tapOnAndOn(page, { x, y }, [130], async () => {
      await wait(page, 120)
      await lift()
    })
  } else if (when === 'far from the last tap') {
    await stopClock(page)
    await lift()
    await page.touchscreen.tap(x, y)
    await page.clock.resume()
  } else {
    const touches = await page.context().newCDPSession(page)
    await touches.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] })
    await lift()
    await touches.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  await press(page, /手写签字$/)
  expect((await server.call('app/hotwork/goEdit', { HOTWORK_ID }, me)).pd.APPLY_STATUS).toBe('1')
})

test('a tap that just misses a button on an iPhone presses it, but nothing that the keyboard has just moved', async ({ phone, server }) => {
  const me = account(1)
  const [{ HOTWORK_ID }] = (await server.call('app/hotwork/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
  const page = await phone.open('/pages/application/hotwork/hotwork-confirm/hotwork-confirm-detail', { as: 1, query: { HOTWORK_ID } })
  const sendBack = page.getByRole('button', { name: '打 回' })
  await sendBack.tap({ trial: true })
  await stopClock(page)
  await raiseKeyboard(page, 300)
  await tapJustAbove(sendBack)
  await page.clock.resume()
  await tapJustAbove(page.getByRole('button', { name: /手写签字$/ }))
  await page.getByLabel('签名区域').waitFor()
  expect((await server.call('app/hotwork/goEdit', { HOTWORK_ID }, me)).pd.APPLY_STATUS).toBe('1')
})

test('下一步 takes the first tap where 提交 has just been', async ({ phone }) => {
  const page = await phone.open('/pages/application/hidden-trouble-investigation/hidden-trouble-app/hidden-trouble-app', { as: 14 })
  await tap(page.getByText('配电室 & 电气设备专业排查'))
  await tap(page.getByText('--配电室'))
  const passed = page.getByRole('radio', { name: '合格', exact: true })
  await passed.first().waitFor()
  for (const item of await passed.all()) await tap(item)
  await tapOnAndOn(page, await centre(page.getByRole('button', { name: '提交' })), [380], async () => {
    await said(page, '提交成功')
    await wait(page, 1500)
    await page.getByRole('button', { name: '下一步' }).waitFor()
  })
  await page.getByRole('button', { name: /手写签字$/ }).waitFor()
})

test('another row that is tapped while the first one opens presses nothing on it', async ({ phone, server }) => {
  const me = account(1)
  const waiting = async () => (await server.call('app/hotwork/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList.length as number
  const before = await waiting()
  const page = await phone.open(hotwork('confirm'), { as: 1 })
  // The moment in which nobody can have read the permit lasts until the second tap, however busy the machine is.
  const animations = await page.context().newCDPSession(page)
  await animations.send('Animation.enable')
  await animations.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await page.getByText('待审核').first().tap()
  const { x, y } = await centre(page.getByRole('button', { name: '打 回' }))
  await page.touchscreen.tap(x, y)
  await animations.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await press(page, /手写签字$/)
  expect(await waiting()).toBe(before)
})

test('a row that has slid under the thumb takes no tap until it can be read', async ({ phone, server }) => {
  const me = account(1)
  const [first] = (await server.call('app/hotwork/list', { CREATOR: me.USER_ID, APPLY_STATUS: '0' }, me)).varList
  const page = await phone.open(hotwork('apply'), { as: 1 })
  await said(page, first.CHECK_NO)
  await server.call('app/hotwork/delete', { HOTWORK_ID: first.HOTWORK_ID }, me)
  const takesTap = page.evaluate(gone => new Promise<boolean>(resolve => {
    const list = document.querySelector('.long-list')!
    const { x, y } = list.getBoundingClientRect()
    new MutationObserver(() => {
      if (!list.textContent!.includes(gone)) resolve(list.contains(document.elementFromPoint(x + 20, y + 20)))
    }).observe(list, { subtree: true, childList: true, characterData: true })
  }), first.CHECK_NO)
  await useAnotherApp(page)
  expect(await takesTap).toBe(false)
  await tap(page.locator('.long-list-row').first())
  await page.getByRole('heading', { name: '动火安全作业申请' }).waitFor()
})

test('a second tap takes out nothing more', async ({ phone }) => {
  const page = await phone.open('/pages/application/blind-board/blind-board-apply/blind-board-apply-detail', { as: 1 })
  for (const count of [2, 3, 4]) {
    await tap(page.getByRole('button', { name: '添加', exact: true }))
    await said(page, `第${count}项`)
  }
  const remove = page.getByRole('button', { name: '删除' }).first()
  // It takes a tap once it can have been seen.
  await remove.tap({ trial: true })
  await tapOnAndOn(page, await centre(remove), [200])
  await press(page, '添加')
  await expect.poll(() => page.getByText(/^第\d项/).count()).toBe(4)
})

test('who has just typed signs on the whole pad', async ({ phone, server }) => {
  const me = account(1)
  const [permit] = (await server.call('app/hotwork/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
  const page = await phone.open('/pages/application/hotwork/hotwork-confirm/hotwork-confirm-detail', { as: 1, query: { HOTWORK_ID: permit.HOTWORK_ID } })
  const open = page.getByRole('button', { name: /手写签字$/ })
  await open.waitFor()
  const screen = page.viewportSize()!
  await page.setViewportSize({ ...screen, height: screen.height / 2 })
  await tap(open)
  await page.getByLabel('签名区域').waitFor()
  await page.setViewportSize(screen)
  await draw(page)
  await tap(page.getByRole('button', { name: '完成' }))
  expect(await hasInk(page)).toBe(true)
})

test.for(['before', 'after'])('a thumb that rests on the pad %s the finger has begun leaves it the pen', async (order, { phone, server }) => {
  const me = account(1)
  const [{ HOTWORK_ID }] = (await server.call('app/hotwork/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
  const page = await phone.open('/pages/application/hotwork/hotwork-confirm/hotwork-confirm-detail', { as: 1, query: { HOTWORK_ID } })
  await tap(page.getByRole('button', { name: /手写签字$/ }))
  const { x, y, width, height } = (await page.getByLabel('签名区域').boundingBox())!
  const touches = await page.context().newCDPSession(page)
  const thumb = { id: 1, x: x + width * 0.9, y: y + height * 0.2 }
  const finger = (way: number) => ({ id: 2, x: x + width * way, y: y + height * 0.8 })
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: (typeof thumb)[]) => touches.send('Input.dispatchTouchEvent', { type, touchPoints })

  if (order === 'before') await touch('touchStart', thumb)
  await touch('touchStart', ...(order === 'before' ? [thumb] : []), finger(0.1))
  if (order === 'after') await touch('touchStart', thumb, finger(0.1))
  for (const way of [0.2, 0.3, 0.4, 0.5, 0.6]) await touch('touchMove', { ...thumb, y: thumb.y + way * 5 }, finger(way))
  await touch('touchEnd')
  await tap(page.getByRole('button', { name: '完成' }))
  expect(await hasInk(page)).toBe(true)
})

test('where a call for more has failed, a pull at the end of the list asks again, and a tap doesn\'t', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  const asked: (string | null)[] = []
  await page.route('**/app/hidden/list', route => {
    asked.push(new URLSearchParams(route.request().postData()!).get('currentPage'))
    return asked.length === 2 ? route.abort() : route.continue()
  })
  await said(page, '我的工作')
  await goTo(page, '/pages/application/hidden-danger-management/hidden-danger-record/hidden-danger-record')
  await told(page, '网络连接失败')
  const end = page.getByText('上拉加载更多')
  await tap(end)
  await wait(page, 300)
  expect(asked).toEqual(['1', '2'])
  await slide(page, await centre(end))
  await expect.poll(() => asked[2]).toBe('2')
})

test('a selector whose rows come late opens over nothing else, and opens at the next tap', async ({ phone }) => {
  const page = await phone.open('/pages/application/hotwork/hotwork-apply/hotwork-apply-detail', { as: 1 })
  const rows = await phone.hold('app/eightwork/list')
  const others = page.getByRole('button', { name: '选择其它' }).first()
  await tap(others)
  await tap(page.getByRole('button', { name: /^动火作业级别/ }))
  await page.getByRole('dialog', { name: '动火作业级别' }).waitFor()
  await rows.letGo()
  await wait(page, 300)
  expect(await page.getByRole('dialog').count()).toBe(1)
  await press(page, '取消')
  await tap(others)
  await press(page, '关闭')
})

test('a list that comes late takes no tap before it can be read, and interrupts nobody who has gone on to type', async ({ phone }) => {
  const page = await phone.open('/pages/application/hidden-danger-management/hidden-danger-add/hidden-danger-add', { as: 2 })
  const people = await phone.hold('app/sys/listUser*')
  await choose(page, /^整改责任部门/, '安全环保部')
  await people.come()
  await stopClock(page)
  await people.letGo()
  const name = page.getByRole('dialog').getByText('赵静怡')
  await name.waitFor()
  await wait(page, 50)
  const { x, y } = await centre(name)
  await page.touchscreen.tap(x, y)
  expect(await page.getByRole('button', { name: /^整改责任人/ }).innerText()).toContain('请选择')
  await page.clock.resume()
  await tap(name)
  await page.getByRole('button', { name: /^整改责任人 *赵静怡/ }).waitFor()

  const latePeople = await phone.hold('app/sys/listUser*')
  await choose(page, /^整改责任部门/, '安全环保部')
  await tap(page.getByLabel('隐患描述'))
  await latePeople.letGo()
  await wait(page, 500)
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('a time that the wheel still turns to is taken', async ({ phone }) => {
  const page = await phone.open('/pages/application/hotwork/hotwork-apply/hotwork-apply-detail', { as: 1 })
  const row = page.getByRole('button', { name: /^作业开始时间/ })
  await tap(row)
  const sheet = page.getByRole('dialog', { name: '作业开始时间' })
  await slide(page, await centre(sheet.locator('.van-picker-column').nth(3)))
  await tap(sheet.getByRole('button', { name: '确定' }))
  await expect.poll(() => row.innerText()).toContain(' 23:')
})

test('a late answer puts nobody of another department into the list', async ({ phone }) => {
  const page = await phone.open('/pages/application/hotwork/hotwork-apply/hotwork-apply-detail', { as: 1 })
  const held: (() => Promise<void>)[] = []
  await page.route('**/app/sys/listUser*', route => { held.push(() => route.continue()) })
  for (const department of ['安全环保部', '生产技术部']) {
    await tap(page.getByRole('button', { name: /^分析单位(?!负责人)/ }))
    await tap(page.getByRole('dialog').getByText(department, { exact: true }))
  }
  await expect.poll(() => held.length).toBe(2)
  await held[1]!()
  const people = page.getByRole('dialog')
  await said(people, '孙立诚')
  const late = page.waitForResponse('**/app/sys/listUser*')
  await held[0]!()
  await late
  await wait(page, 500)
  expect(await people.getByText('赵静怡').count()).toBe(0)
  await said(people, '孙立诚')
})
