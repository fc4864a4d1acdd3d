/*
 * Drives the patrol, safety meeting and notice pages on a phone while chosen requests are made to
 * fail, then asks the server what was really stored. The page and the direct server calls both use
 * demo account 2, so they look at the same user's data. A fault has to be set before the tap whose
 * request it is meant to hit, and the same button is then tapped again as a user would. The
 * closing checks read server records, because a success message alone can't show that a repeated
 * send was stored once.
 */
import type { Page } from 'playwright-core'
import { account } from '../server/demo'
import { add, choose, photos } from './hazardForm'
import { drawSignature, expect, test } from './phone'

const me = account(2)
const rest = (page: Page) => page.waitForTimeout(2000) // the tap guard
/**
 * Waits for the text before touching the dialog, and rests afterwards so that the caller may tap
 * at once. The dialog must have a single button, since a Playwright tap fails when its locator
 * matches several.
 */
async function told(page: Page, text: string) {
  await page.getByText(text).waitFor()
  await page.getByRole('alertdialog').getByRole('button').tap()
  await rest(page)
}

test('a patrol arrives once with its pictures in order, though its answer gets lost', async ({ phone, server }) => {
  const page = await phone.open('/pages/application/speEquip/index', { as: 2 })
  const submit = () => page.getByRole('button', { name: '提交' }).tap()
  await page.getByRole('button', { name: '每旬' }).tap()
  await page.getByText('液氨管道 LA-3').waitFor()
  await page.getByRole('button', { name: '立即巡检' }).first().tap()

  await page.getByLabel('巡检人').fill('陈大勇')
  await choose(page, '巡检时间', '确定')
  await page.getByLabel('巡检内容').fill('法兰、支架\n压力表')
  await page.getByRole('radio', { name: '是' }).tap()
  await add(page, '故障照片', photos(2))
  await add(page, '巡检图片', photos(1))
  // The pictures taken after the repair are still missing, so this tap must end in the request for
  // them.
  await submit()
  await page.getByText('请上传故障处理后照片').waitFor()
  await add(page, '故障处理后照片', photos(1))
  await rest(page)
  // Nothing lifts this fault: the next submit fails on it, and the one after that goes through.
  await phone.fault('app/specialequipmentaqxj/add', 'lose')
  await submit()
  await page.getByText('错误').waitFor()
  await rest(page)
  await submit()
  await page.getByText('提交成功').waitFor()
  await page.getByText('液氨管道 LA-3').waitFor()
  // The equipment's name can appear before its mark is renewed, so the count is polled and not
  // read once.
  await expect.poll(() => page.getByText('未检查').count()).toBe(0)

  const { varList } = await server.call('app/specialequipmentaqxj/list?showCount=100&currentPage=1', {}, me)
  const { SPECIALEQUIPMENT_ID } = varList.find(({ EQUIPMENTNAME }: { EQUIPMENTNAME: string }) => EQUIPMENTNAME === '液氨管道 LA-3')
  const patrols = (await server.call('app/specialequipmentaqxj/listByEquipment', { SPECIALEQUIPMENT_ID, IS_CHECKED: '0' }, me)).varList
  expect(patrols).toHaveLength(2)
  const patrol = await server.call('app/specialequipmentaqxj/goEdit', { SPECIALEQUIPMENTAQXJ_ID: patrols[0].SPECIALEQUIPMENTAQXJ_ID }, me)
  // Two, one and one are the numbers added above for each kind, so a picture that is lost or sent
  // twice shows here.
  expect([patrol.faultImgs, patrol.handleImgs, patrol.inspectionImgs].map(images => images.length)).toEqual([2, 1, 1])
})

test('attendance, a reply and a feedback count once and whole, whatever the line does', async ({ phone, server }) => {
  const page = await phone.open('/pages/application/safety', { as: 2 })
  // Names match by substring and a tap needs a single match, hence the last one.
  const tap = (name: string) => page.getByRole('button', { name }).last().tap()
  const sign = async () => {
    await tap('手写签字')
    await drawSignature(page)
  }

  await page.getByRole('button', { name: '1 安全例会' }).tap()
  await page.getByText('甲醇罐区泄漏处置专题例会').tap()
  await page.getByText('今日 18:00 前更换垫片和螺栓').waitFor()
  await tap('提交')
  await page.getByText('请上传签字图片').waitFor()
  await sign()
  await rest(page)
  await phone.fault('app/safetymeeting/edit', 'lose')
  await tap('提交')
  await page.getByText('上传出错: 上传失败').waitFor()
  await rest(page)
  // No new signature is drawn before this second try, so the page must have kept the first.
  await tap('提交')
  await page.getByText('全部上传成功').waitFor()
  await page.getByPlaceholder('请输入会议标题关键字').waitFor()
  expect(await server.call('app/safetymeeting/countCheck', {}, me)).toMatchObject({ count: 0 })

  await tap('返回')
  await page.getByRole('button', { name: '3 安全通知' }).tap()
  await page.getByText('雷雨大风橙色预警').tap()
  await page.getByLabel('回复内容').fill('已停工，4 人撤离')
  await phone.fault('app/trafficNotice/edit', 'lose')
  await tap('确定')
  await told(page, '网络连接失败')
  await tap('确定')
  await page.getByText('回复成功').waitFor()
  await page.getByPlaceholder('请输入安全通知关键字').waitFor()
  await expect.poll(() => page.getByLabel('未读').count()).toBe(2)
  const { pd } = await server.call('app/trafficNotice/goEdit', { NOTIFICATION_ID: 'safety-notice-storm' }, me)
  expect(pd).toMatchObject({ TYPE: '1', REPLYCONTENT: '已停工，4 人撤离' })

  // A changed hash moves on inside the running app without loading the page again.
  await page.evaluate(route => { location.hash = route }, '/pages/application/safetymeeting/index')
  await tap('立即反馈')
  await page.getByLabel('反馈意见').fill('照明不足')
  await sign()
  await phone.fault('app/safetyMeeting/confirm', 'refuse')
  // Both faults are set at once but strike in turn. The first submit is refused at confirm, the
  // second gets past it and loses the upload, which leaves 1 file open, and the third finishes the
  // job.
  await phone.fault('app/safetyMeeting/upload', 'lose')
  await tap('提交')
  await page.getByText('服务器拒绝了这次操作').waitFor()
  await rest(page)
  await tap('提交')
  await told(page, '内容已保存，还有 1 个文件没有上传')
  await tap('提交')
  await page.getByText('保存成功').waitFor()
  await page.getByRole('tab', { name: '已反馈' }).tap()
  // nth counts from 0, so this waits for a fourth entry.
  await page.getByRole('button', { name: '查看' }).nth(3).waitFor()
})
