import type { Page } from 'playwright-core'
import { PASSWORD } from '../server/demo'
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
