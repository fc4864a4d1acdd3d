/*
 * Tests the permit pages for hot work, confined spaces, electricity, ground breaking and equipment
 * overhaul against a demo server. A test usually asks the server for a permit in the right state,
 * works on it through the page as the same user, and reads the record back. It therefore needs the
 * demo data to hold such a permit for that account. Faults, a shifted clock and changes made
 * behind the page's back bring about the cases in which page and server disagree.
 */
import type { Page } from 'playwright-core'
import { formatDate } from '@/common/tool'
import { account } from '../server/demo'
import { expect, test } from './phone'
import { choose, goTo, press, rest, said, sign, tap, told } from './user'

/**
 * For 'hotwork', 'confirm' and 'list' this gives
 * /pages/application/hotwork/hotwork-confirm/hotwork-confirm-list. The kind is spelled as in the
 * routes, which can differ from the server's paths: break-ground here is breakground there.
 */
const pageOf = (kind: string, word: string, end: string) => `/pages/application/${kind}/${kind}-${word}/${kind}-${word}-${end}`

test('the work leader marks the measures, signs and passes; a refusal and a broken line keep all of it', async ({ phone, server }) => {
  const me = account(1)
  // Asks the server anew at each call, so the same question can be put before the failures, after
  // them and after the pass.
  const waiting = async () => (await server.call('app/hotwork/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList as { CHECK_NO: string }[]
  const [permit] = await waiting()
  const page = await phone.open(pageOf('hotwork', 'confirm', 'list'), { as: 1 })
  await tap(page.getByText(permit!.CHECK_NO))
  await page.getByPlaceholder('请输入意见').fill('同意动火')
  await sign(page)
  const pass = page.getByRole('button', { name: '通 过' })
  // What only he can do is told without a look at the server.
  await page.route('**/app/hotwork/goEdit', route => route.abort())
  // The route above cuts off goEdit, so a page that asked the server first would report a broken
  // line and not the missing mark.
  await tap(pass)
  await said(page, '第1项未勾选')
  await page.unroute('**/app/hotwork/goEdit')
  for (const mark of await page.getByRole('radio', { name: '不涉及' }).all()) await tap(mark)
  await page.getByLabel('乙炔气瓶').press('Enter')
  // Enter has to lead from one gas bottle's field to the next, so the focused input must also be
  // the one labelled 氧气瓶.
  await page.locator('input:focus').and(page.getByLabel('氧气瓶')).waitFor()

  // Each round rests first, because the tap of the round before would otherwise still hold off
  // this one. The fault is set anew each time, as every round needs a different failure.
  for (const [mode, text] of [['refuse', '服务器拒绝了这次操作'], ['drop', '网络连接失败']] as const) {
    await rest(page)
    await phone.fault('app/hotwork/editStatus', mode)
    await tap(pass)
    await said(page, new RegExp(text))
  }
  // Closes the dialog of the broken line, which was the last of the two failures.
  await press(page, '确定')
  expect(await page.getByPlaceholder('请输入意见').inputValue()).toBe('同意动火')
  // Compares every field read at the start, so neither failed try may have changed anything in the
  // permit.
  expect(await waiting()).toContainEqual(expect.objectContaining(permit!))

  await rest(page)
  await tap(pass)
  await said(page, '保存成功')
  await page.getByText(permit!.CHECK_NO).first().waitFor({ state: 'hidden' })
  expect((await waiting()).map(({ CHECK_NO }) => CHECK_NO)).not.toContain(permit!.CHECK_NO)
})

test('a lost answer leaves no second permit, and takes back no decision', async ({ phone, server }) => {
  const me = account(1)
  const lose = async (page: Page, path: string, button: string) => {
    await phone.fault(path, 'lose')
    await press(page, button)
    await told(page, '网络连接失败')
  }
  const mine = async () => (await server.call('app/hotwork/list', { CREATOR: me.USER_ID }, me)).varList.length as number
  // The demo data may already hold permits by this user, so the test counts from here and not from
  // zero.
  const before = await mine()
  const page = await phone.open(pageOf('hotwork', 'apply', 'detail'), { as: 1 })
  await page.getByPlaceholder('请输入作业内容').fill('更换阀门')
  await lose(page, 'app/hotwork/add', '暂存')
  await press(page, '暂存')
  await said(page, '保存成功')
  // The first try was stored despite its lost answer; saving again must find that permit and not
  // add another.
  expect(await mine()).toBe(before + 1)

  // The same words once more are a second permit, though no earlier try reaches the server.
  await goTo(page, pageOf('hotwork', 'apply', 'detail'))
  // Neither of these tries arrives. The last one carries the same words as the permit saved above,
  // and if the page took that one for its own lost try, the count would stay at before + 1.
  for (const content of ['更换', '更换阀门']) {
    await page.getByPlaceholder('请输入作业内容').fill(content)
    await phone.fault('app/hotwork/add', 'drop')
    await press(page, '暂存')
    await told(page, '网络连接失败')
  }
  await press(page, '暂存')
  await expect.poll(mine).toBe(before + 2)

  const [permit] = (await server.call('app/hotwork/list', { AUDIT_USER_ID: me.USER_ID, APPLY_STATUS: '4' }, me)).varList
  await goTo(page, `${pageOf('hotwork', 'audit', 'detail')}?HOTWORK_ID=${permit.HOTWORK_ID}`)
  await sign(page)
  await lose(page, 'app/hotwork/editStatus', '通 过')
  // The pass has already been stored, though the user was told of a broken line. Sending the
  // permit back now must show its new state and leave the pass standing.
  await press(page, '打 回')
  await said(page, '作业票已有变化，请查看')
  await said(page, '动火审批人待审核')
})

test('what an old list still shows can only be read; a stale gas analysis opens nothing, and a new one does at once', async ({ phone, server }) => {
  const me = account(1)
  const [permit] = (await server.call('app/hotwork/list', { LEADER_USER_ID: me.USER_ID, APPLY_STATUS: '2' }, me)).varList
  const page = await phone.open(pageOf('hotwork', 'leader', 'list'), { as: 1 })
  await said(page, permit.CHECK_NO)
  // Changes the permit only after the list has shown it, so that the list on the phone is out of
  // date when it is tapped.
  await server.call('app/hotwork/editStatus', { HOTWORK_ID: permit.HOTWORK_ID, STATUS: '-4' }, me)
  await tap(page.getByText(permit.CHECK_NO))
  await said(page, '所在单位审核打回')
  // Waits for a button that the read-only page does have. Counting straight away could give 0
  // merely because nothing was drawn yet.
  await page.getByRole('button', { name: '返回' }).last().waitFor()
  expect(await page.getByRole('button', { name: '通 过' }).count()).toBe(0)

  await goTo(page, pageOf('hotwork', 'monitor', 'list'))
  await said(page, '班长待验票')
  // 31 minutes are 1,860,000 ms, one minute past the half hour that an analysis stays valid. Only
  // the page's clock is set; the server keeps its own time.
  const later = Date.now() + 31 * 60_000
  await page.clock.setFixedTime(later)
  await tap(page.getByText('班长待验票'))
  await said(page, '气体检测时间已超出半小时，请重新进行气体检测')
  await press(page, '确定')

  const [stale] = (await server.call('app/hotwork/list', { MONITOR_USER_ID: me.USER_ID, APPLY_STATUS: '6' }, me)).varList
  // The time comes from the shifted clock, because an analysis dated by the real one would again
  // look 31 minutes old to the page.
  const ANALYZE_TIME = formatDate(new Date(later), 'yyyy-MM-dd hh:mm')
  await server.call('app/hotwork/gas/save', { HOTWORK_ID: stale.HOTWORK_ID, ANALYZE_TIME, ANALYZE_PLACE: '可燃气体', ANALYZE_RESULT: '0.01%' }, me)
  await rest(page)
  // The list isn't loaded again in between, so the page must ask for the newest analysis at the
  // tap itself.
  await tap(page.getByText('班长待验票'))
  await page.getByRole('button', { name: '通 过' }).waitFor()
  // Who hasn't signed reads that first, however old the analysis is by then.
  await page.clock.setFixedTime(later + 31 * 60_000)
  // The new analysis is 31 minutes old by now and too old as well, so this also fixes the order of
  // the two checks.
  await press(page, '通 过')
  await said(page, '请签字')
})

test('a returned permit goes back into the chain, and a new guardian has not signed yet', async ({ phone, server }) => {
  const me = account(1)
  const [permit] = (await server.call('app/confinedspace/list', { CREATOR: me.USER_ID, APPLY_STATUS: '-4' }, me)).varList
  const page = await phone.open(pageOf('confinedspace', 'apply', 'list'), { as: 1 })
  await tap(page.getByText(permit.CHECK_NO))
  await page.getByAltText('监护人签名').waitFor()
  await press(page, /^监护人单位/)
  await tap(page.getByRole('dialog').getByText('安全环保部', { exact: true }))
  // A new department is chosen but no person. Giving up halfway must still clear the former
  // guardian and his signature, since they belong to the old choice.
  await press(page.getByRole('dialog', { name: '监护人', exact: true }), '取消')
  await page.getByAltText('监护人签名').waitFor({ state: 'hidden' })
  await press(page, '提交')
  await said(page, '请选择监护人')
  // The pattern leaves out the button for the guardian's department, whose name also begins with
  // 监护人.
  await press(page, /^监护人 ?请选择/)
  await press(page, '赵静怡')
  await rest(page)
  await press(page, '提交')
  await said(page, '保存成功')
  const { pd } = await server.call('app/confinedspace/goEdit', { CONFINEDSPACE_ID: permit.CONFINEDSPACE_ID }, me)
  // Only the new guardian's signature is emptied; the one of the person who gave the briefing must
  // be the same as before.
  expect(pd).toMatchObject({ APPLY_STATUS: '1', GUARDIAN_USER_NAME: '赵静怡', GUARDIAN_USER_SIGNER_PATH: '', CONFESS_USER_SIGNER_PATH: permit.CONFESS_USER_SIGNER_PATH })
})

test('the analyst names the gases and is asked for each reading; those who were briefed sign together', async ({ phone, server }) => {
  const me = account(1)
  const [permit] = ((await server.call('app/confinedspace/list', { ACCEPT_CONFESS_USER_ID: me.USER_ID }, me)).varList)
  const page = await phone.open(pageOf('confinedspace', 'gas', 'list'), { as: 1 })
  await tap(page.getByText(permit.CHECK_NO))
  // The name typed here returns as the label of a reading and in the message that asks for it, so
  // the ampersand and the subscript must survive.
  await page.getByPlaceholder('请输入有毒有害气体名称1').fill('一氧化碳 & H₂S')
  await page.getByPlaceholder('请输入合格标准').first().fill('≤20mg/m³')
  await press(page, '气体分析')
  await press(page, '添加')
  await press(page, /^取样分析时间/)
  await press(page, '确定')
  await page.getByPlaceholder('请输入分析部位').fill('人孔')
  await page.getByPlaceholder('请输入氧气含量').fill('20.9%')
  await press(page, '保存')
  await said(page, '请输入一氧化碳 & H₂S')
  // A reading of 0 is a real result and must not be taken for an empty field.
  await page.getByLabel(/^一氧化碳 & H₂S/).fill('0')
  await rest(page)
  await press(page, '保存')
  await said(page, '20.9%')

  await goTo(page, `${pageOf('confinedspace', 'acceptconfess', 'detail')}?CONFINEDSPACE_ID=${permit.CONFINEDSPACE_ID}`)
  await sign(page)
  // Two people sign on one phone, so the second signature must be added to the first and not
  // replace it.
  await sign(page)
  await press(page, '通 过')
  const stored = () => server.call('app/confinedspace/goEdit', { CONFINEDSPACE_ID: permit.CONFINEDSPACE_ID }, me)
  // Polled, because the pass isn't followed by a wait for its message and may still be under way.
  await expect.poll(async () => (await stored()).imgList).toHaveLength(2)
  expect((await stored()).pd.ANALYZE_TIME).toBeTruthy()
})

test('the applicant of a returned permit reads what it came back with, and no empty checklist', async ({ phone, server }) => {
  const me = account(1)
  // The list is searched by number for status -3. The demo data must hold such a permit for each
  // kind asked for, as the result is used without a check.
  const returned = async (kind: string) =>
    ((await server.call(`app/${kind}/list`, { CREATOR: me.USER_ID }, me)).varList as Record<string, string>[]).find(({ APPLY_STATUS }) => Number(APPLY_STATUS) === -3)!
  const page = await phone.open(pageOf('electricity', 'apply', 'detail'), { as: 1, query: { ELECTRICITY_ID: (await returned('electricity')).ELECTRICITY_ID! } })
  await said(page, '上级开关已断电、加锁，并挂安全警示标牌')
  await page.getByRole('button', { name: '分析详情' }).waitFor()

  const other = await phone.open(pageOf('break-ground', 'apply', 'detail'), { as: 1, query: { BREAKGROUND_ID: (await returned('breakground')).BREAKGROUND_ID! } })
  await other.getByRole('button', { name: '提交' }).waitFor()
  // The count doesn't wait for anything, so the submit button above has to be there first to show
  // that the form is drawn.
  expect(await other.getByText('安全防护措施').count()).toBe(0)
})

test('a form leads on: from field to field, from the start of the work to its end, and to the user\'s own department', async ({ phone }) => {
  const page = await phone.open(pageOf('equipment-overhaul', 'apply', 'detail'), { as: 2 })
  const typesIn = (placeholder: string) => page.locator(`[placeholder="${placeholder}"]:focus`).waitFor()
  await page.getByLabel('监护人：').focus()
  // As WebKit tells of the key that ends Chinese input.
  await page.locator(':focus').dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  // The key with code 229 belongs to the input method, so the focus must still be in the
  // guardian's field. Only the plain Enter that follows may lead on.
  await typesIn('请输入监护人')
  await page.keyboard.press('Enter')
  await typesIn('请输入作业内容')
  await page.keyboard.press('Enter')
  await page.locator('textarea:focus').waitFor({ state: 'detached' })

  const nextYear = `${new Date().getFullYear() + 1}`
  // Next year is chosen because the end is then confirmed untouched: it can show that year only if
  // its picker starts from the chosen beginning and not from today.
  await choose(page, '作业开始时间', `${nextYear}年`, '确定')
  await choose(page, '作业结束时间', '确定')
  await said(page.getByRole('button', { name: '作业结束时间' }), nextYear)

  await tap(page.getByRole('button', { name: '检修单位' }))
  // Nothing has been picked in the dialog yet, so it must open at the user's own department by
  // itself.
  await said(page.getByRole('dialog'), '合成甲班')
})

test('each measure is marked by itself, also where two say the same', async ({ phone, server }) => {
  const me = account(1)
  const [{ EQUIPMENTOVERHAUL_ID }] = (await server.call('app/equipmentoverhaul/list', { CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
  const page = await phone.open(pageOf('equipment-overhaul', 'confirm', 'detail'), { as: 1, query: { EQUIPMENTOVERHAUL_ID } })
  // Taking all rows at once doesn't wait for them, so a first radio button must be there before
  // they are collected.
  await page.getByRole('radio', { name: /^涉/ }).first().waitFor()
  const rows = await page.locator('[data-measure]').all()
  // Rows 0, 2, 4 get their first choice and rows 1, 3, 5 their second, so neighbours always
  // differ.
  for (const [place, row] of rows.entries()) await tap(row.getByRole('radio').nth(place % 2))
  await sign(page)
  await press(page, '通 过')
  await said(page, '保存成功')
  const { measuresList } = await server.call('app/equipmentoverhaul/goEdit', { EQUIPMENTOVERHAUL_ID }, me)
  // Four rows would have to give -1, 1, -1, 1. If marks were kept by the wording of a measure, two
  // rows with the same text but different choices would end up alike and break the pattern.
  expect(measuresList.map(({ STATUS }: { STATUS: string }) => STATUS)).toEqual(rows.map((_, place) => (place % 2 ? '1' : '-1')))
})
