import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { people } from '../../server/enterprise/people'
import { account, type Reply } from '../server/demo'
import { fillReport } from './hazardForm'
import { expect, test } from './phone'
import { addFiles, choose, goTo, photos, press, rest, said, tap, told } from './user'

const management = '/pages/application/hidden-danger-management'
const list = (name: string) => `${management}/${name}/${name}`

const row = (page: Page, description: string) => page.getByRole('button', { name: description })

test('a report arrives once and whole, though answers get lost and the line drops between its files', async ({ phone, server }) => {
  const page = await phone.open(list('hidden-danger-add'), { as: 2 })
  await fillReport(page, 'R-201 釜盖法兰渗漏')
  await addFiles(page, '隐患照片', photos(3))
  await addFiles(page, '隐患视频', [{ name: 'leak.mp4', mimeType: 'video/mp4', buffer: readFileSync('server/samples/leak.mp4') }])

  await phone.fault('app/hidden/appAdd', 'lose')
  await press(page, '提交')
  await told(page, '网络连接失败')
  await phone.fault('app/imgfiles/add', 'lose')
  await press(page, '提交')
  await told(page, '还有 5 个文件没有上传')
  await page.getByLabel('隐患部位').fill('加氢反应单元二层')
  await phone.fault('app/imgfiles/add', 'drop')
  await press(page, '提交')
  await told(page, '还有 4 个文件没有上传')
  await press(page, '提交')
  await said(page, '提交成功')

  const { varList } = await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: 'R-201 釜盖' }, account(2))
  expect(varList).toHaveLength(1)
  const { pd, hImgs } = await server.call('app/hidden/goEdit', { HIDDEN_ID: varList[0].HIDDEN_ID }, account(2))
  expect([pd.HIDDENPART, hImgs.length]).toEqual(['加氢反应单元二层', 5])
})

test('the photos of a report arrive though somebody works on it already, and its text can\'t be changed any more', async ({ phone, server }) => {
  const page = await phone.open(list('hidden-danger-add'), { as: 2 })
  await fillReport(page, '釜底阀渗漏')
  await phone.fault('app/imgfiles/add', 'drop')
  await press(page, '提交')
  await told(page, '还有 1 个文件没有上传')
  const { varList: [{ HIDDEN_ID, RECTIFICATIONOR }] } = await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: '釜底阀渗漏' }, account(2))
  const { DEPARTMENT_ID, USER_ID } = account(4)
  await server.call('app/hidden/editRec', { HIDDEN_ID, RECTIFICATIONDEPT: DEPARTMENT_ID, RECTIFICATIONOR: USER_ID }, people.find(person => person.USER_ID === RECTIFICATIONOR))

  await page.getByLabel('隐患部位').fill('加氢反应单元二层')
  await press(page, '提交')
  await said(page.getByRole('alertdialog'), '该隐患已在处理中，不能再修改')
  await press(page, '放弃修改')
  await said(page, '提交成功')
  expect((await server.call('app/hidden/goEdit', { HIDDEN_ID }, account(2))).hImgs).toHaveLength(1)
})

test('a second hazard with the same words stays a second one, though its answer gets lost', async ({ phone, server }) => {
  const page = await phone.open(list('hidden-danger-add'), { as: 3 })
  await fillReport(page, '地面有油')
  await press(page, '提交')
  await said(page, '提交成功')

  await goTo(page, list('hidden-danger-add'))
  await fillReport(page, '地面有油')
  await phone.fault('app/hidden/appAdd', 'lose')
  await press(page, '提交')
  await told(page, '网络连接失败')
  await press(page, '提交')
  await said(page, '提交成功')

  const { varList } = await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: '地面有油' }, account(3))
  const photosOf = async ({ HIDDEN_ID }: Reply) => (await server.call('app/hidden/goEdit', { HIDDEN_ID }, account(3))).hImgs.length
  expect(await Promise.all(varList.map(photosOf))).toEqual([1, 1])
})

test('a hazard is rectified by one person and accepted by another, each step once', async ({ phone, server }) => {
  const page = await phone.open(list('hidden-danger-no-change'), { as: 1 })
  await tap(row(page, '安全阀前切断阀'))
  await said(page, '管理人员未确认该隐患')
  await rest(page)
  await tap(row(page, '消防通道堆放物料'))
  await page.getByLabel('整改描述').fill('物料已移走')
  await choose(page, '整改时间', '确定')
  await addFiles(page, '整改后图片', photos(2))
  await phone.fault('app/hidden/rectify', 'lose')
  await press(page, '提 交')
  await told(page, '网络连接失败')
  await phone.fault('app/imgfiles/add', 'refuse')
  await press(page, '提 交')
  await told(page, '还有 2 个文件没有上传')
  await press(page, '提 交')
  await said(page, '提交成功')
  await page.getByRole('heading', { name: '待整改隐患', exact: true }).waitFor()
  await row(page, '消防通道堆放物料').waitFor({ state: 'detached' })

  const acceptor = await phone.open(list('hidden-danger-check'), { as: 2 })
  await tap(row(acceptor, '消防通道堆放物料'))
  await said(acceptor, '物料已移走')
  await acceptor.getByLabel('验收描述').fill('通道畅通')
  await choose(acceptor, '验收时间', '确定')
  await addFiles(acceptor, '验收图片', photos(1))
  await phone.fault('app/hidden/check', 'refuse')
  await press(acceptor, '提 交')
  await said(acceptor, '错误')
  await rest(acceptor)
  // The photo still finds its acceptance.
  await acceptor.route('**/app/hidden/check', async route => {
    await route.fetch()
    await route.fulfill({ json: { result: 'success' } })
  })
  await press(acceptor, '提 交')
  await said(acceptor, '提交成功')

  const { varList: [{ HIDDEN_ID }] } = await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: '消防通道堆放' }, account(1))
  const { pd, rImgs, checkList } = await server.call('app/hidden/goEdit', { HIDDEN_ID }, account(1))
  expect([pd.STATE, rImgs.length, checkList.map(({ cImgs }: Reply) => cImgs.length)]).toEqual(['4', 2, [1]])
})

test('a long list goes on to its last hazard, whatever has been typed meanwhile; what answers another question never stays', async ({ phone }) => {
  const page = await phone.open(list('hidden-danger-record'), { as: 1 })
  const toTheEnd = async () => {
    await row(page, '来源').last().scrollIntoViewIfNeeded()
    return page.getByText('--已经没有更多了--').isVisible()
  }
  await row(page, '来源').first().waitFor()
  await page.getByLabel('请输入关键字').fill('没有这样的隐患')
  await expect.poll(toTheEnd).toBe(true)
  await row(page, '限速标志被树枝遮挡').waitFor()

  await phone.fault('app/hidden/list', 'refuse')
  await press(page, '搜索')
  await said(page, '没有加载成功')
  await press(page, '清除搜索')
  await row(page, '来源').first().waitFor()

  await press(page, '查询')
  await tap(page.getByRole('radio', { name: '已过期' }))
  await press(page, '完成')
  await row(page, '限速标志被树枝遮挡').waitFor({ state: 'detached' })
  await row(page, '氢气瓶未固定').waitFor()
})

test('a gateway that turns the report away is no success; the form leads to what is missing', async ({ phone }) => {
  const page = await phone.open(list('hidden-danger-add'), { as: 4 })
  await addFiles(page, '隐患照片', photos(1))
  await page.getByLabel('隐患描述').fill('护栏松动')
  await press(page, '提交')
  const message = (await page.getByRole('alert').filter({ hasText: '请填隐患部位' }).boundingBox())!
  const lacking = page.locator('.lacking')
  await expect.poll(async () => { const { y, height } = (await lacking.boundingBox())!; return y > 0 && y + height < message.y }).toBe(true)
  await page.getByLabel('隐患部位').fill('二层平台')
  await lacking.waitFor({ state: 'detached' })

  await rest(page)
  await fillReport(page, '护栏松动')
  await page.route('**/app/hidden/appAdd', route => route.fulfill({ json: { code: 401, msg: '登录已过期' } }))
  await press(page, '提交')
  await said(page, '登录已过期')
  expect(await page.getByLabel('隐患描述').inputValue()).toBe('护栏松动')
})

test('who submits stays until his report has arrived; then he may give up its photo', async ({ phone, server }) => {
  const page = await phone.open(list('hidden-danger-add'), { as: 5 })
  await fillReport(page, '卸车鹤管接地夹脱落')
  const report = await phone.hold('app/hidden/appAdd')
  const photo = await phone.hold('app/imgfiles/add')
  await press(page, '提交')
  await report.come()
  await page.goBack()
  await said(page, '正在提交，请稍候')
  await report.letGo()
  await photo.come()
  await page.goBack()
  await told(page, '还有 1 个文件没有上传，离开后不会再上传')
  await said(page, '我的工作')
  expect((await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: '卸车鹤管' }, account(5))).varList).toHaveLength(1)
})

test('a second try that first looks for the first one says so, and takes no change meanwhile', async ({ phone }) => {
  const page = await phone.open(list('hidden-danger-add'), { as: 5 })
  await fillReport(page, '阀门手轮缺失')
  await phone.fault('app/hidden/appAdd', 'lose')
  await press(page, '提交')
  await told(page, '网络连接失败')
  const look = await phone.hold('app/hidden/list')
  await press(page, '提交')
  await look.come()
  await said(page, '请稍候')
  await page.keyboard.type('x')
  await expect(page.getByLabel('隐患描述').tap({ timeout: 1000 })).rejects.toThrow('intercepts pointer events')
  expect(await page.getByLabel('隐患描述').inputValue()).toBe('阀门手轮缺失')
  await look.letGo()
  await said(page, '提交成功')
})

test('what was typed stands there again after the phone has ended the app, until the form is left', async ({ phone }) => {
  const form = list('hidden-danger-add')
  const ended = await phone.open(form, { as: 4 })
  await ended.getByLabel('隐患描述').fill('消火栓漏水')
  await choose(ended, '隐患级别', '一般隐患')
  await ended.close()

  const page = await phone.open(form)
  await told(page, '照片和签名需要重新添加')
  expect(await page.getByLabel('隐患描述').inputValue()).toBe('消火栓漏水')
  await page.getByRole('button', { name: /隐患级别.*一般隐患/ }).waitFor()
  await press(page, '返回')
  await told(page, '填写的内容还没有提交')
  await goTo(page, form)
  expect(await page.getByLabel('隐患描述').inputValue()).toBe('')
})

test.for([
  ['app/hidden/appAdd', '请先查看记录，以免重复提交', '消火栓漏水'],
  ['app/imgfiles/add', '已经保存，但照片可能没有上传完', ''],
] as const)('whose phone ends the app while a report waits for %s reads what has become of it', async ([call, message, text], { phone }) => {
  const form = list('hidden-danger-add')
  const ended = await phone.open(form, { as: 4 })
  await fillReport(ended, '消火栓漏水')
  const held = await phone.hold(call)
  await press(ended, '提交')
  await held.come()
  await ended.close()

  const page = await phone.open(form)
  await told(page, message)
  expect(await page.getByLabel('隐患描述').inputValue()).toBe(text)
})

test('a list that has been read to its end rests, and shows what others have reported meanwhile', async ({ phone }) => {
  const hazards = Array.from({ length: 10 }, (_, place) => ({ HIDDEN_ID: `${place}`, HIDDENDESCR: `隐患${place}` }))
  let requests = 0
  const page = await phone.open('', { as: 1 })
  await page.route('**/app/hidden/list', route => {
    requests += 1
    const varList = new URLSearchParams(route.request().postData()!).get('currentPage') === '1' ? [...hazards] : []
    // Each new one comes in at the top, where the later pages don't look.
    if (requests === 1) hazards.unshift({ HIDDEN_ID: 'new', HIDDENDESCR: '新报的' })
    return route.fulfill({ json: { result: 'success', page: { totalResult: 12 }, varList } })
  })
  await said(page, '我的工作')
  await goTo(page, list('hidden-danger-record'))
  await row(page, '隐患0').waitFor()
  await row(page, '隐患9').scrollIntoViewIfNeeded()
  await row(page, '新报的').waitFor()
  await page.waitForTimeout(1000)
  expect(requests).toBeLessThan(8)
})

test('a list that can\'t be renewed after a save is renewed once the line is back, however far it has been read', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  await page.route('**/app/hidden/list', route => route.continue({ postData: route.request().postData()!.replace('showCount=10', 'showCount=1') }))
  await said(page, '我的工作')
  await goTo(page, list('hidden-danger-check'))
  await said(page, '--已经没有更多了--')
  await tap(row(page, '通道内堆放空桶'))
  await tap(page.getByRole('radio', { name: '否' }))
  await phone.fault('app/hidden/list', 'drop')
  await press(page, '提 交')
  await told(page, '网络连接失败')
  await row(page, '通道内堆放空桶').waitFor()
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await row(page, '通道内堆放空桶').waitFor({ state: 'detached' })
})

test('an empty list may be sent as an empty text', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  for (const [call, name] of [['hidden/list', 'varList'], ['sys/listUser', 'userList']]) {
    await page.route(new RegExp(`/app/${call}$`), route => route.fulfill({ json: { result: 'success', [name!]: '' } }))
  }
  await page.getByText('我的工作').waitFor()
  await page.evaluate(route => { location.hash = route }, list('hidden-danger-record'))
  await page.getByText('暂无数据').waitFor()

  await page.evaluate(route => { location.hash = route }, list('hidden-danger-add'))
  await tap(page.getByRole('button', { name: '整改责任部门' }))
  await tap(page.getByRole('button', { name: '合成车间', exact: true }))
  await page.getByText('请先选择有人员的部门').waitFor()
})
