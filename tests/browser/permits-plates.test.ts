// Blind plates from the application to the archive, each step by the person who is named for it, on a line that breaks.
import type { Page } from 'playwright-core'
import { account } from '../server/demo'
import { expect, test } from './phone'
import { addFiles, choose, photos, press, rest, said, sign, tap, told, wait } from './user'

const pageOf = (word: string, end: string) => `/pages/application/blind-board/blind-board-${word}/blind-board-${word}-${end}`

/** Sends; where the line breaks, the user reads so and sends again once the tap guard lets him. */
async function send(page: Page, button: string, breaks = false) {
  await press(page, button)
  // The caller must have set a fault beforehand, or the failure message waited for here doesn't
  // come.
  if (breaks) {
    await told(page, '网络连接失败')
    await press(page, button)
  }
  await said(page, '保存成功')
  // The message can show while the old page is still up, so a caller that went on at once could
  // tap a button that is about to vanish.
  await page.getByRole('button', { name: button, exact: true }).waitFor({ state: 'hidden' })
}

/**
 * The keys are the placeholders by which the fields are found. The ampersand, the line break and
 * the bare 0 are values that careless encoding or a test for emptiness would spoil.
 */
const texts = { 请输入设备管道名称: 'R-102 & 甲苯线', 请输入作业人: '陈大勇', 请输入介质: '甲苯', 请输入温度: '0', 请输入压力: '0.3MPa', 请输入风险辨识结果: '火灾\n中毒' }
/**
 * Each row holds the field's label, the department and the person, in the order in which they are
 * tapped. 赵静怡 stands in three rows and 王建平 in two, which is why one phone signs several steps
 * later on.
 */
const people = [
  ['作业负责人单位', '合成车间', '王建平'],
  ['监护人单位', '安全环保部', '赵静怡'],
  ['安全交底人单位', '安全环保部', '赵静怡'],
  ['接受交底人单位', '安全环保部', '赵静怡'],
  ['所在单位', '合成车间', '王建平'],
  ['验收部门', '安全环保部', '周启明'],
] as const
const plates = [['Q235B', 'DN80', 'MB-1'], ['304', 'DN50', 'MB-2']] as const

async function fillApplication(page: Page) {
  await choose(page, '作业类别', '抽盲板')
  for (const [hint, text] of Object.entries(texts)) await page.getByPlaceholder(hint).fill(text)
  await choose(page, '实际作业开始时间', '确定')
  for (const [unit, department, name] of people) await choose(page, `${unit} 请选择`, department, name)
}

/**
 * Place counts from 0, and the row must already be on the page. The form starts with one row, so
 * only a second plate needs 添加 first.
 */
async function fillPlate(page: Page, place: number) {
  for (const [column, hint] of ['请输入材质', '请输入规格', '请输入编号'].entries()) {
    await page.getByPlaceholder(hint).nth(place).fill(plates[place]![column]!)
  }
}

test('a permit for two plates is applied for once, signed by everybody and archived, though answers get lost', async ({ phone, server }) => {
  const me = account(14)
  const page = await phone.open(pageOf('apply', 'list'), { as: 14 })
  await press(page, '申请')
  await fillApplication(page)
  // An older phone doesn't tell that its chooser was cancelled.
  const cancelled = page.waitForEvent('filechooser')
  // The wait for the chooser starts before this tap, as the event could otherwise pass unheard.
  await press(page, '添加盲板抽堵位置图')
  await press(page, '继续')
  await cancelled
  await wait(page, 500)
  await addFiles(page, '盲板抽堵位置图', photos(1))
  await page.getByRole('button', { name: '查看盲板抽堵位置图' }).waitFor()
  await sign(page)
  await press(page, '添加')
  await fillPlate(page, 0)
  await fillPlate(page, 1)
  // Only the first plate is made incomplete, so the message has to name item 1 although the second
  // is in order.
  await page.getByPlaceholder('请输入编号').first().fill('')
  await press(page, '提交')
  await said(page, '第1项,盲板抽堵信息未填写完全')
  await page.getByPlaceholder('请输入编号').first().fill(plates[0][2])
  await rest(page)
  await phone.fault('app/blindboard/add', 'lose')
  await send(page, '提交', true)

  const { varList } = await server.call('app/blindboard/list', { CREATOR: me.USER_ID }, me)
  // The first send was stored although its answer was lost, so a second record here would come
  // from the repeated one.
  expect(varList).toHaveLength(1)
  const [{ CHECK_NO, BLINDBOARD_ID }] = varList
  const stored = () => server.call('app/blindboard/goEdit', { BLINDBOARD_ID }, me)

  const hub = (as: number) => phone.open('/pages/application/blind-board/home', { as })
  // Expects the phone to be on the home page with the tiles, so whoever signs several steps has to
  // go back between them.
  const open = async (other: Page, tile: RegExp) => {
    await press(other, tile)
    await tap(other.getByText(CHECK_NO))
    await sign(other)
  }

  const guardian = await hub(5)
  for (const [tile, button] of [[/监护人/, '确 定'], [/安全交底人/, '通 过'], [/接受交底人/, '通 过']] as const) {
    await open(guardian, tile)
    await send(guardian, button)
    await press(guardian, '返回')
  }

  const leader = await hub(4)
  await open(leader, /作业负责人/)
  await leader.getByRole('cell', { name: 'MB-2' }).waitFor()
  const picture = leader.getByRole('button', { name: '查看盲板抽堵位置图' }).locator('img')
  // decode rejects when the image can't be loaded, so a broken picture fails here even though its
  // button is shown.
  expect(await picture.evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth))).toBeGreaterThan(0)
  // No measure may be marked in advance; the leader has to decide on each.
  expect(await leader.getByRole('radio', { checked: true }).count()).toBe(0)
  for (const mark of await leader.getByRole('radio', { name: '不涉及' }).all()) await tap(mark)
  await phone.fault('app/blindboard/editStatus', 'drop')
  await send(leader, '通 过', true)
  // Two sends must move the permit by a single step, because the same leader still has to sign for
  // 所在单位 below.
  expect((await stored()).pd.APPLY_STATUS).toBe('4')
  await press(leader, '返回')
  await open(leader, /所在单位/)
  await send(leader, '通 过')

  const acceptor = await hub(1)
  await open(acceptor, /完工验收/)
  await send(acceptor, '通 过')

  const { pd, boardList, imgList1 } = await stored()
  expect(pd).toMatchObject({ APPLY_STATUS: '6', CREATOR: me.USER_ID, TEMPERATURE: '0' })
  // Compares by position, so each stored plate must hold just material, size and number, in the
  // order of the columns in plates.
  expect(boardList.map(Object.values)).toEqual(plates)
  expect(imgList1).toHaveLength(1)
})

test('a permit that comes back while its answer is lost is shown so; what has arrived keeps its picture', async ({ phone, server }) => {
  const me = account(13)
  const page = await phone.open(pageOf('apply', 'detail'), { as: 13 })
  await fillApplication(page)
  await addFiles(page, '盲板抽堵位置图', photos(1))
  await sign(page)
  await fillPlate(page, 0)
  const mine = async () => (await server.call('app/blindboard/list', { CREATOR: me.USER_ID }, me)).varList

  const asked: (string | null)[] = []
  // Notes the status that each list request of the page asks for. It listens to the page only, and
  // starts before the submit so that the first search is caught too.
  page.on('request', request => { if (request.url().includes('blindboard/list')) asked.push(new URLSearchParams(request.postData()!).get('APPLY_STATUS')) })
  await phone.fault('app/blindboard/add', 'lose')
  await press(page, '提交')
  // The dialog is left open on purpose: the permit is sent back on the server before the user
  // confirms and tries again.
  await said(page, /网络连接失败/)
  const [{ BLINDBOARD_ID }] = await mine()
  await server.call('app/blindboard/editStatus', { BLINDBOARD_ID, STATUS: '-2' }, account(4))
  await press(page, '确定')
  await rest(page)
  await press(page, '提交')
  await said(page, '作业票已有变化，请查看')
  await said(page, '作业负责人审核打回')
  // The page first looks for its lost permit under status '1'. It has meanwhile been returned with
  // '-2', so that search finds nothing and a second one asks without a status.
  expect(asked, 'all that he has ever made is asked for only once it is missed').toEqual(['1', ''])

  await rest(page)
  await phone.fault('app/blindboard/edit', 'garble')
  await press(page, '提交')
  await told(page, '服务器的回复无法识别')
  // The unreadable answer belonged to an edit that did take effect, so the picture is exchanged
  // here only on the page.
  await press(page, '删除盲板抽堵位置图')
  await press(page, '确定')
  await addFiles(page, '盲板抽堵位置图', photos(1))
  await page.getByRole('button', { name: '查看盲板抽堵位置图' }).waitFor()
  await rest(page)
  await press(page, '提交')
  await said(page, '上一次提交已经生效，之后修改的内容没有保存')
  const [permit, ...more] = await mine()
  // The edit put the returned permit back to '1', and the further submit made no second permit
  // beside it.
  expect([permit.APPLY_STATUS, more.length]).toEqual(['1', 0])
  // The stored permit still points to its first picture, so removing that on the page must not
  // have deleted the file.
  expect((await fetch(`${server.url}/FennoryFile${permit.BOARD_PATH}`)).status).toBe(200)
})
