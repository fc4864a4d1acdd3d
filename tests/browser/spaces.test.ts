import type { Page } from 'playwright-core'
import { account, type Reply } from '../server/demo'
import { drawSignature, expect, test } from './phone'

const at = (path: string) => `/pages/application/${path}`
const tap = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).locator('visible=true').last().tap()
const said = (page: Page, text: string | RegExp) => page.getByText(text).first().waitFor()
/** The tap guard lets the next tap through after 2000 ms. */
const rest = (page: Page) => page.waitForTimeout(2000)

async function told(page: Page, text: string | RegExp) {
  await page.getByRole('alertdialog').getByText(text).waitFor()
  await page.getByRole('alertdialog').getByRole('button').last().tap()
  await rest(page)
}

async function choose(page: Page, label: string, name: string) {
  await tap(page, new RegExp(`^${label}`))
  await page.getByRole('dialog', { name: label }).getByRole('button', { name, exact: true }).tap()
}

async function pickTime(page: Page, label: string) {
  await tap(page, new RegExp(`^${label}`))
  await page.getByRole('dialog', { name: label }).getByRole('button', { name: '确定' }).tap()
}

async function sign(page: Page) {
  await tap(page, /手写签字$/)
  await drawSignature(page)
}

test('an approval goes through four hands; lost answers and refused signatures leave it whole and single', async ({ phone, server }) => {
  const find = async (): Promise<Reply[]> =>
    (await server.call('app/limitspaceapprove/list', { PRINCIPAL: 'x', PAGEFLAG: '1', KEYWORDS: 'SX-9' }, account(3))).varList

  const leader = await phone.open(at('limit-space-approve/limit-space-approve-list'), { as: 3 })
  await tap(leader, '申请')
  for (const [label, text] of [['申请审批编号', 'SX-9'], ['作业单位', '合成车间'], ['作业内容', '清釜'], ['可能存在风险及有害因素', '甲苯'], ['作业人员', '陈大勇'], ['其他人员', '无']] as const) {
    await leader.getByLabel(label, { exact: true }).fill(text)
  }
  await choose(leader, '受限空间名称', 'R-102 反应釜')
  await pickTime(leader, '作业开始时间')
  await pickTime(leader, '作业结束时间')
  for (const measure of await leader.getByRole('checkbox').all()) await measure.tap()
  await choose(leader, '检测人员', '李国强')
  await choose(leader, '监护人员', '何志远')
  await choose(leader, '现场作业负责人', '王建平')
  await choose(leader, '审批负责人', '孙立诚')
  await tap(leader, '提交')
  await said(leader, '请选择检测人员')
  await choose(leader, '检测人员', '何志远')
  await rest(leader)
  await phone.fault('app/limitspaceapprove/add', 'lose')
  await tap(leader, '取消')
  await told(leader, '网络连接失败')
  await phone.fault('app/limitspaceapprove/edit', 'lose')
  await tap(leader, '提交')
  await told(leader, '网络连接失败')
  await tap(leader, '提交')
  await said(leader, '提交成功')
  await said(leader, 'SX-9 R-102 反应釜')
  await tap(leader, '筛选')
  await leader.getByRole('dialog', { name: '审核状态' }).getByRole('button', { name: '已审批' }).tap()
  await leader.getByText('SX-9').waitFor({ state: 'detached' })
  await tap(leader, '取消筛选：已审批')
  await said(leader, 'SX-9 R-102 反应釜')
  const [{ LIMITSPACEAPPROVE_ID = '', STATUS } = {}, ...more] = await find()
  expect([STATUS, more]).toEqual(['2', []])
  const read = () => server.call('app/limitspaceapprove/goEdit', { LIMITSPACEAPPROVE_ID }, account(1))

  const supervisor = await phone.open(at('limit-space-affirm/limit-space-affirm-list'), { as: 4 })
  await supervisor.getByText('SX-9').tap()
  await supervisor.getByRole('radio', { name: '符合', exact: true }).tap()
  await tap(supervisor, '提交')
  await said(supervisor, '请上传手写签名')
  await sign(supervisor)
  await rest(supervisor)
  await phone.fault('app/limitspaceapprove/editStatus', 'lose')
  await tap(supervisor, '提交')
  await told(supervisor, '网络连接失败')
  await phone.fault('app/imgfiles/add', 'refuse')
  await tap(supervisor, '提交')
  await told(supervisor, '内容已保存，签名还没有上传')
  await tap(supervisor, '提交')
  await said(supervisor, '保存成功')
  expect(await read()).toMatchObject({ pd: { STATUS: '3', SITEOPINION: '1' }, qrImgs: [{}] })

  // Who leaves without his signature still finds the place for it.
  const approver = await phone.open(at('limit-space-check/limit-space-check-list'), { as: 6 })
  await approver.getByText('SX-9').tap()
  await approver.getByRole('button', { name: '查看现场作业负责人签字照片1' }).waitFor()
  await approver.getByRole('radio', { name: '批准', exact: true }).tap()
  await sign(approver)
  await phone.fault('app/imgfiles/add', 'drop')
  await tap(approver, '提交')
  await told(approver, '签名还没有上传')
  await tap(approver, '返回')
  await approver.getByRole('alertdialog').getByRole('button', { name: '离开' }).tap()
  await said(approver, '暂无数据')
  await approver.evaluate(route => { location.hash = route }, `${at('limit-space-check/limit-space-check-detail')}?LIMITSPACEAPPROVE_ID=${LIMITSPACEAPPROVE_ID}`)
  await sign(approver)
  await tap(approver, '提交')
  await said(approver, '保存成功')
  expect(await read()).toMatchObject({ pd: { STATUS: '4', APPROVEROPINION: '1' }, shImgs: [{}] })

  const inspector = await phone.open(at('gas-detection/gas-detection-list'), { as: 9 })
  await inspector.getByText('SX-9').tap()
  await sign(inspector)
  await pickTime(inspector, '检测时间')
  await tap(inspector, '新增作业前检测')
  await inspector.getByLabel('检测位置').fill('釜底')
  await pickTime(inspector, '检测时间')
  for (const reading of await inspector.getByRole('group').getByRole('textbox').all()) await reading.fill('0')
  await inspector.getByRole('radio', { name: '不合格' }).tap()
  await phone.fault('app/gasdetection/add', 'lose')
  await tap(inspector, '提交')
  await told(inspector, '网络连接失败')
  await tap(inspector, '提交')
  await inspector.getByRole('button', { name: '釜底 不合格' }).waitFor()
  await rest(inspector)
  await tap(inspector, '归档')
  await inspector.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await said(inspector, '保存成功')
  expect(await read()).toMatchObject({ pd: { STATUS: '5' }, jcImgs: [{}] })
  expect((await server.call('app/gasdetection/listAllBycondition', { LIMITSPACEAPPROVE_ID }, account(9))).varList).toMatchObject([{ LOCATION: '釜底', TYPE: '1' }])
})

test('an old page decides nothing more, and shows what has become of the approval', async ({ phone, server }) => {
  const me = account(1)
  const page = await phone.open(at('limit-space-check/limit-space-check-list'), { as: 1 })
  await page.getByText('SXSP-004').tap()
  await page.getByRole('radio', { name: '批准', exact: true }).tap()
  await sign(page)
  const [{ LIMITSPACEAPPROVE_ID }] = (await server.call('app/limitspaceapprove/list', { APPROVER: me.USER_ID, PAGEFLAG: '2', STATUS: '3' }, me)).varList
  await server.call('app/limitspaceapprove/editStatus', { LIMITSPACEAPPROVE_ID, APPROVEROPINION: '0', APPROVERTIME: '2026-05-01', STATUS: '6' }, me)
  await tap(page, '提交')
  await said(page, '审批已有变化，请查看')
  await said(page, '不批准')
  expect(await page.getByRole('button', { name: '提交' }).count()).toBe(0)
})

test('the register takes a space once, and lets only its informant change it', async ({ phone, server }) => {
  const page = await phone.open(at('limit-space/limit-space-list'), { as: 1 })
  await page.getByText('V-201 甲醇储罐').tap()
  await said(page, '甲醇罐区，容积 500 m³')
  expect(await page.getByRole('button', { name: '编辑' }).count()).toBe(0)
  await tap(page, '返回')

  await tap(page, '新增')
  for (const [label, text] of [['受限空间编号', 'SX-09'], ['受限空间名称', '事故水池'], ['位置及范围', '厂区北侧'], ['主要危险及有害因素', '硫化氢'], ['本受限空间最多作业人数', '1.5人'], ['备注', '无']] as const) {
    await page.getByLabel(label, { exact: true }).fill(text)
  }
  await said(page, '请输入正整数')
  await page.getByLabel('本受限空间最多作业人数').fill('5')
  await choose(page, '受限空间类型', '地下受限空间')
  await choose(page, '风险等级', '较大风险')
  await choose(page, '主要负责人', '林秀兰')
  await phone.fault('app/limitspace/add', 'lose')
  await tap(page, '提交')
  await told(page, '网络连接失败')
  await tap(page, '提交')
  await said(page, '提交成功')
  await page.getByText('SX-09 事故水池').tap()
  await tap(page, '编辑')
  await page.getByRole('radio', { name: '否' }).tap()
  await tap(page, '提交')
  await said(page, '提交成功')
  const { varList } = await server.call('app/limitspace/list', { KEYWORDS: 'SX-09' }, account(1))
  expect(varList).toMatchObject([{ NAME: '事故水池', MAXPERSON: '5', HASINSTRUCTOR: '0', RISKGRADENAME: '较大风险', PRINCIPALNAME: '林秀兰' }])
})
