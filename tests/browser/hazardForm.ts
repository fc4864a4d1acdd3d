// Fills in a hazard report as a user does.
import type { Page } from 'playwright-core'

const dot = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64')
interface PickedFile { name: string, mimeType: string, buffer: Buffer }
export const photos = (count: number): PickedFile[] =>
  Array.from({ length: count }, (_, place) => ({ name: `photo${place}.png`, mimeType: 'image/png', buffer: dot }))

export async function add(page: Page, label: string, files: PickedFile[]) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: `添加${label}` }).tap()
  const explained = page.getByRole('button', { name: '继续', exact: true })
  await Promise.race([chooser, explained.tap().catch(() => {})])
  await (await chooser).setFiles(files)
}

export async function choose(page: Page, label: string, ...names: string[]) {
  await page.getByRole('button', { name: label }).tap()
  for (const name of names) await page.getByRole('dialog').getByText(name, { exact: true }).tap()
}

/** A general hazard with one photo, to be rectified by tomorrow. */
export async function fillReport(page: Page, description: string) {
  await add(page, '隐患照片', photos(1))
  await page.getByLabel('隐患描述').fill(description)
  await page.getByLabel('隐患部位').fill('加氢反应单元')
  await choose(page, '隐患级别', '一般隐患')
  await choose(page, '隐患类型', '设备设施')
  await choose(page, '整改责任部门', '澄湾精细化工', '沈博文')
  await choose(page, '整改期限', '确定')
}
