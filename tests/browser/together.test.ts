// Two people act on the same record, and the other one is faster.
import type { Page } from 'playwright-core'
import { account } from '../server/demo'
import { drawSignature, expect, test } from './phone'

const said = (page: Page, text: string) => page.getByText(text).first().waitFor()
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
/** The tap guard lets the next tap through after 2000 ms. */
const rest = (page: Page) => page.waitForTimeout(2000)

test('a refused review stays refused, and the list no longer offers it', async ({ phone, server }) => {
  const [me, colleague] = [account(1), account(5)]
  const [{ HIDDEN_ID, HIDDENDESCR }] = (await server.call('app/hidden/list', { DISPOSESTATE: '1' }, me)).varList
  const page = await phone.open('/pages/application/hidden-danger-management/hidden-danger-review/hidden-danger-review', { as: 1 })
  const row = page.getByRole('button', { name: HIDDENDESCR.slice(0, 10) })
  await row.click()
  await page.getByRole('radio', { name: '否' }).click()
  await page.getByLabel('复查驳回原因').fill('孔洞还在')
  await server.call('app/hidden/review', { HIDDEN_ID, ISPASS: '0', REJECTREASON: '没有照片' }, colleague)
  for (let tries = 0; tries < 2; tries += 1) {
    await press(page, '提 交')
    await said(page, '错误')
    await rest(page)
  }
  expect(await page.getByText('提交成功').count()).toBe(0)
  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '离开' }).click()
  await row.waitFor({ state: 'detached' })

  await page.evaluate(route => { location.hash = route }, `/pages/application/hidden-danger-management/hidden-danger-review/hidden-danger-review-detail?id=${HIDDEN_ID}`)
  await said(page, '隐患已有变化，请查看')
  expect(await page.getByRole('button', { name: '提 交' }).count()).toBe(0)
})

test('nobody signs a permit in a version that he hasn\'t read; what others sign meanwhile stands in nobody\'s way', async ({ phone, server }) => {
  const path = 'app/hotwork'
  const me = account(1)
  const [{ HOTWORK_ID, CHECK_NO }] = (await server.call(`${path}/jhlist`, { GUARDIAN_USER_ID: me.USER_ID, APPLY_STATUS: '1' }, me)).varList
    .filter((row: { GUARDIAN_USER_SIGNER_TIME: string }) => !row.GUARDIAN_USER_SIGNER_TIME)
  const stored = async () => (await server.call(`${path}/goEdit`, { HOTWORK_ID }, me)).pd
  const page = await phone.open('/pages/application/hotwork/hotwork-guardian/hotwork-guardian-list', { as: 1 })
  await page.getByText(CHECK_NO).click()
  await press(page, '手写签字')
  await drawSignature(page)

  const before = await stored()
  const person = (role: string) => account(Number((before[role] as string).replace(/\D/g, '')))
  await server.call(`${path}/editStatus`, { HOTWORK_ID, STATUS: '-2' }, person('CONFIRM_USER_ID'))
  await server.call(`${path}/edit`, { ...before, WORK_PLACE: '甲醇储罐旁', APPLY_STATUS: '1' }, person('CREATOR'))
  await press(page, '确 定')
  await said(page, '作业票已有变化，请查看')
  await said(page, '甲醇储罐旁')
  expect((await stored()).GUARDIAN_USER_SIGNER_TIME).toBeFalsy()
  await rest(page)
  await press(page, '确 定')
  await said(page, '保存成功')
  expect((await stored()).GUARDIAN_USER_SIGNER_TIME).toBeTruthy()
})
