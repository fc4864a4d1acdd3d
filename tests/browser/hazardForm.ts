// Fills in a hazard report as a user does.
import type { Page } from 'playwright-core'
import { addFiles, choose, photos } from './user'

/** A general hazard with one photo, to be rectified by tomorrow. */
export async function fillReport(page: Page, description: string) {
  await addFiles(page, '隐患照片', photos(1))
  await page.getByLabel('隐患描述').fill(description)
  await page.getByLabel('隐患部位').fill('加氢反应单元')
  await choose(page, '隐患级别', '一般隐患')
  await choose(page, '隐患类型', '设备设施')
  await choose(page, '整改责任部门', '澄湾精细化工', '沈博文')
  await choose(page, '整改期限', '确定')
}
