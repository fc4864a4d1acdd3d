// Two people act on the same record.
import { setTimeout as sleep } from 'node:timers/promises'
import { formatDate } from '@/common/tool'
import { account, drawnSignature } from '../server/demo'
import { expect, test } from './phone'
import { addFiles, photos, press, rest, said, sign, stopClock, tap, told, wait } from './user'

const hazards = (word: string) => `/pages/application/hidden-danger-management/hidden-danger-${word}/hidden-danger-${word}`

test('a review that a colleague has given is nobody else\'s, and the list no longer offers it', async ({ phone, server }) => {
  const [me, colleague] = [account(1), account(5)]
  const [{ HIDDEN_ID, HIDDENDESCR }] = (await server.call('app/hidden/list', { DISPOSESTATE: '1' }, me)).varList
  const page = await phone.open(hazards('review'), { as: 1 })
  const row = page.getByRole('button', { name: HIDDENDESCR.slice(0, 10) })
  await tap(row)
  await tap(page.getByRole('radio', { name: '否' }))
  await page.getByLabel('复查驳回原因').fill('孔洞还在')
  await phone.fault('app/hidden/review', 'refuse')
  await press(page, '提 交')
  await said(page, '错误')
  await server.call('app/hidden/review', { HIDDEN_ID, ISPASS: '0', REJECTREASON: '孔洞还在' }, colleague)
  await rest(page)
  await press(page, '提 交')
  await said(page, '隐患已有变化，请查看')
  await page.getByRole('button', { name: '提 交' }).waitFor({ state: 'detached' })
  await press(page, '返回')
  await row.waitFor({ state: 'detached' })
})

test('nobody accepts a rectification that he hasn\'t read', async ({ phone, server }) => {
  const me = account(1)
  const [{ HIDDEN_ID, RECTIFICATIONOR }] = (await server.call('app/hidden/list', { DISPOSESTATE: '3' }, me)).varList
  const page = await phone.open(`${hazards('check')}-detail`, { as: 1, query: { id: HIDDEN_ID } })
  await tap(page.getByRole('radio', { name: '否' }))
  await server.call('app/hidden/check', { HIDDEN_ID, ISQUALIFIED: '0' }, me)
  await server.call('app/hidden/rectify', { HIDDEN_ID, RECTIFYDESCR: '已重新焊接', RECTIFICATIONTIME: '2027-01-01', OTHER: '[]' }, account(Number(RECTIFICATIONOR.slice(-2))))
  await press(page, '提 交')
  await said(page, '隐患已有变化，请查看')
  await said(page, '已重新焊接')
  expect((await server.call('app/hidden/goEdit', { HIDDEN_ID }, me)).pd.STATE).toBe('3')
  await rest(page)
  await press(page, '提 交')
  await said(page, '提交成功')
})

test('photos that travel ahead of an acceptance don\'t reach a hazard that has been judged on another phone', async ({ phone, server }) => {
  const me = account(1)
  const [{ HIDDEN_ID }] = (await server.call('app/hidden/list', { DISPOSESTATE: '3' }, me)).varList
  const page = await phone.open('/pages/works/hidden-danger/hidden-danger-check', { as: 1, query: { id: HIDDEN_ID } })
  await page.getByLabel('验收描述').fill('已恢复')
  await addFiles(page, '验收图片', photos(2))
  await server.call('app/hidden/check', { HIDDEN_ID, ISQUALIFIED: '0' }, me)
  await press(page, '提 交')
  await said(page, '隐患已有变化，请查看')
  expect((await server.call('app/hidden/goEdit', { HIDDEN_ID }, me)).cImgs).toEqual([])
})

test('a reply that was given on another phone isn\'t taken for the one that got lost here', async ({ phone, server }) => {
  const notice = { NOTIFICATION_ID: 'safety-notice-storm' }
  const page = await phone.open('/pages/application/securitynotice/info', { as: 7, query: { id: notice.NOTIFICATION_ID, type: '1' } })
  // The fault is meant for the reply, not for the mark that the notice has been read.
  await expect.poll(async () => (await server.call('app/trafficNotice/goEdit', notice, account(7))).pd).toMatchObject({ TYPE: '1' })
  await page.getByLabel('回复内容').fill('已停工，4 人撤离')
  await phone.fault('app/trafficNotice/edit', 'drop')
  await press(page, '确定')
  await told(page, '网络连接失败')
  await server.call('app/trafficNotice/edit', { ...notice, REPLYCONTENT: '已停工' }, account(7))
  await press(page, '确定')
  await said(page, '您已回复过该通知')
})

test('nobody signs a permit in a version that he hasn\'t read', async ({ phone, server }) => {
  const path = 'app/hotwork'
  const me = account(1)
  const [{ HOTWORK_ID, CHECK_NO }] = (await server.call(`${path}/jhlist`, { GUARDIAN_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
    .filter((row: { GUARDIAN_USER_SIGNER_TIME: string }) => !row.GUARDIAN_USER_SIGNER_TIME)
  const stored = async () => (await server.call(`${path}/goEdit`, { HOTWORK_ID }, me)).pd
  const page = await phone.open('/pages/application/hotwork/hotwork-guardian/hotwork-guardian-list', { as: 1 })
  await tap(page.getByText(CHECK_NO))
  await sign(page)

  const before = await stored()
  const person = (role: string) => account(Number((before[role] as string).replace(/\D/g, '')))
  await server.call(`${path}/editStatus`, { HOTWORK_ID, STATUS: '-2' }, person('CONFIRM_USER_ID'))
  await server.call(`${path}/edit`, { ...before, WORK_PLACE: '甲醇储罐旁', APPLY_STATUS: '1' }, person('CREATOR'))
  // A look that takes longer than the button rests leaves him no less time to read.
  await page.route(`**/${path}/goEdit`, async route => {
    await wait(page, 2500)
    await stopClock(page)
    await route.continue()
  }, { times: 1 })
  await press(page, '确 定')
  await said(page, '作业票已有变化，请查看')
  await said(page, '甲醇储罐旁')
  await page.getByRole('button', { name: '确 定' }).evaluate((button: HTMLElement) => button.click())
  await sleep(500)
  expect((await stored()).GUARDIAN_USER_SIGNER_TIME).toBeFalsy()
  await page.clock.resume()
  await rest(page)
  await press(page, '确 定')
  await said(page, '保存成功')
  expect((await stored()).GUARDIAN_USER_SIGNER_TIME).toBeTruthy()
})

test('what others sign while the work leader writes is taken over; an analysis deleted meanwhile stops him', async ({ phone, server }) => {
  const path = 'app/hotwork'
  const me = account(1)
  const permits = (await server.call(`${path}/list`, { ANALYZE_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList as Record<string, string>[]
  const open = async (as: number, { HOTWORK_ID }: Record<string, string>) => {
    const page = await phone.open('/pages/application/hotwork/hotwork-confirm/hotwork-confirm-detail', { as, query: { HOTWORK_ID: HOTWORK_ID! } })
    await sign(page)
    for (const mark of await page.getByRole('radio', { name: '不涉及' }).all()) await tap(mark)
    return page
  }

  const unsigned = permits.find(row => !row.CONFESS_USER_SIGNER_TIME)!
  const leader = await open(3, unsigned)
  await server.call(`${path}/gas/save`, { HOTWORK_ID: unsigned.HOTWORK_ID!, ANALYZE_TIME: formatDate(new Date(), 'yyyy-MM-dd hh:mm'), ANALYZE_PLACE: '甲醇', ANALYZE_RESULT: '0' }, me)
  for (const call of ['editGuardian', 'editConfess', 'editAcceptconfess']) await server.call(`${path}/${call}`, { HOTWORK_ID: unsigned.HOTWORK_ID! }, me, drawnSignature)
  await press(leader, '通 过')
  await said(leader, '保存成功')

  const analysed = permits.find(row => row.CONFIRM_USER_ID === me.USER_ID)!
  const page = await open(1, analysed)
  const [record] = (await server.call(`${path}/gas/list`, { HOTWORK_ID: analysed.HOTWORK_ID! }, me)).varList
  await server.call(`${path}/gas/delete`, { HOTWORKGAS_ID: record.HOTWORKGAS_ID }, me)
  await press(page, '通 过')
  await said(page, '请进行气体检测后在审核')
  // What he has drawn and marked stays.
  await press(page, '确定')
  await sleep(500)
  expect(await page.getByAltText('签名', { exact: true }).count()).toBe(1)
  expect((await server.call(`${path}/goEdit`, { HOTWORK_ID: analysed.HOTWORK_ID! }, me)).pd.APPLY_STATUS).toBe('1')
})

test('a permit that was decided on another phone shows the marks on record, not those made here', async ({ phone, server }) => {
  const me = account(1)
  const [{ HIGHWORK_ID }] = (await server.call('app/highwork/list', { CONSTRUCTION_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
  const page = await phone.open('/pages/application/high-work/high-work-confirm/high-work-confirm-detail', { as: 1, query: { HIGHWORK_ID } })
  await tap(page.getByRole('radio', { name: '不涉及' }).first())
  await server.call('app/highwork/editStatus', { HIGHWORK_ID, STATUS: '-2' }, me)
  await press(page, '打 回')
  await said(page, '作业票已有变化，请查看')
  expect(await page.getByText('不涉及').count()).toBe(0)
  // What can't be sent any more is no reason to ask.
  await tap(page.getByRole('button', { name: '返回' }).first())
  await said(page, '我的工作')
})

test('a permit that was submitted on another phone is no form any more', async ({ phone, server }) => {
  const me = account(1)
  const returned = (await server.call('app/hotwork/list', { CREATOR: me.USER_ID, APPLY_STATUS: '-2' }, me)).varList[0]
  const page = await phone.open('/pages/application/hotwork/hotwork-apply/hotwork-apply-detail', { as: 1, query: { HOTWORK_ID: returned.HOTWORK_ID } })
  await page.getByLabel('动火方式').fill('气割')
  await server.call('app/hotwork/edit', { ...returned, APPLY_STATUS: '1' }, me)
  await press(page, '暂存')
  await said(page, '作业票已有变化，请查看')
  await said(page, '作业负责人待审核')
  expect(await page.getByRole('button', { name: '暂存' }).count()).toBe(0)
})

test('what is signed while the applicant corrects his permit goes with his corrections', async ({ phone, server }) => {
  const path = 'app/breakground'
  const person = (id: string) => account(Number(id.slice(-2)))
  const [draft] = (await server.call(`${path}/list`, { CREATOR: account(1).USER_ID, APPLY_STATUS: '0' }, account(1))).varList
  const { BREAKGROUND_ID } = draft
  expect((await server.call(`${path}/edit`, { ...draft, APPLY_STATUS: '1' }, account(1), drawnSignature)).result).toBe('success')
  await server.call(`${path}/editStatus`, { BREAKGROUND_ID, STATUS: '-2' }, person(draft.CONSTRUCTION_USER_ID))
  const page = await phone.open('/pages/application/break-ground/break-ground-apply/break-ground-apply-detail', { as: 1, query: { BREAKGROUND_ID } })
  await page.getByPlaceholder('请输入动土内容').fill('人工开挖')

  const briefs = person(draft.CONFESS_USER_ID)
  expect((await server.call(`${path}/editConfess`, { BREAKGROUND_ID }, briefs, drawnSignature)).result).toBe('success')
  const stored = async () => (await server.call(`${path}/goEdit`, { BREAKGROUND_ID }, briefs)).pd
  const { CONFESS_USER_SIGNER_TIME } = await stored()

  const saved = page.waitForRequest(`**/${path}/edit`)
  await press(page, '暂存')
  expect(new URLSearchParams((await saved).postData()!).get('CONFESS_USER_SIGNER_TIME')).toBe(CONFESS_USER_SIGNER_TIME)
  await said(page, '保存成功')
  expect(await stored()).toMatchObject({ APPLY_STATUS: '0', WORK_CONTENT: '人工开挖', CONFESS_USER_SIGNER_TIME: expect.stringContaining(':') })
})
