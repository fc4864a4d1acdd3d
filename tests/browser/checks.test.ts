import { account } from '../server/demo'
import { fillReport } from './hazardForm'
import { expect, test } from './phone'
import { goTo, press, said, sign, tap, told } from './user'

const checklists = '/pages/application/hidden-trouble-investigation/hidden-trouble-app/hidden-trouble-app'

test('a check arrives once and whole, though an answer gets lost and its signature is refused at first', async ({ phone, server }) => {
  const page = await phone.open(checklists, { as: 14 })
  const name = '配电室 & 电气设备专业排查'
  await tap(page.getByText(name))
  await tap(page.getByText('--配电室'))
  await page.getByText(name).last().waitFor()

  await tap(page.getByRole('radio', { name: '不合格' }).first())
  await fillReport(page, '2 号柜门未锁')
  await phone.fault('app/imgfiles/add', 'drop')
  await press(page, '提交')
  await told(page, '还有 1 个文件没有上传')
  await press(page, '返回')
  await press(page, '离开')
  // Its hazard is on record, though without the photo.
  await page.getByRole('radio', { name: '不合格', checked: true }).waitFor()
  await tap(page.getByRole('radio', { name: '合格', exact: true }).nth(1))
  await tap(page.getByRole('radio', { name: '不涉及' }).nth(2))
  await phone.fault('app/checkrecord/add', 'lose')
  await press(page, '提交')
  await told(page, '网络连接失败')
  await press(page, '提交')

  await said(page, '已全部检查')
  await press(page, '下一步')
  await sign(page)
  await phone.fault('app/checkrecord/finish', 'lose')
  await press(page, '提 交')
  await told(page, '网络连接失败')
  await phone.fault('app/imgfiles/add', 'refuse')
  await press(page, '提 交')
  await told(page, '还有 1 个文件没有上传')
  await press(page, '提 交')
  await said(page, '清单扫描')

  const { varList: [record, ...others] } = await server.call('app/checkrecord/list', { LISTMANAGER_ID: 'checklist-electric' }, account(14))
  expect(others.filter(({ TYPE }: { TYPE: number }) => TYPE === 1)).toEqual([])
  const { varList, qianming } = await server.call('app/checkrecord/goEdit', { CHECKRECORD_ID: record.CHECKRECORD_ID }, account(14))
  expect(varList.map(({ ISNORMAL }: { ISNORMAL: string }) => ISNORMAL)).toEqual(['1', '0', '2'])
  expect(qianming).toHaveLength(1)
})

test('an item fails by its hazard, though no answer has told of it', async ({ phone }) => {
  const page = await phone.open(checklists, { as: 3 })
  await tap(page.getByText('反应釜班组长排查'))
  await tap(page.getByText('--反应釜'))
  await tap(page.getByRole('radio', { name: '不合格' }).first())
  await fillReport(page, '搅拌异响')
  await phone.fault('app/hidden/add', 'lose')
  await press(page, '提交')
  await told(page, '网络连接失败')
  await press(page, '返回')
  await press(page, '离开')
  await page.getByRole('radio', { name: '不合格', checked: true }).waitFor()
})

test('no photo of an item is taken before the others have come', async ({ phone }) => {
  const page = await phone.open(checklists, { as: 3 })
  await tap(page.getByText('反应釜班组长排查'))
  await tap(page.getByText('--反应釜'))
  await tap(page.getByRole('radio', { name: '合格', exact: true }).first())
  const others = await phone.hold('app/imgfiles/listImgs')
  await press(page, '检查照片')
  await others.come()
  expect(await page.getByRole('button', { name: '添加检查照片' }).count()).toBe(0)
  await others.letGo()
  await page.getByRole('button', { name: '添加检查照片' }).waitFor()
})

test('who goes on before the list has been renewed stays in the same check, and ends it with all that he has found', async ({ phone, server }) => {
  const page = await phone.open(checklists, { as: 2 })
  await tap(page.getByText('合成甲班交接班排查'))
  await said(page, '还有 2 个部位未检查')
  await page.route('**/app/listmanager/getRisk', async route => {
    await new Promise(resolve => setTimeout(resolve, 1500))
    await route.continue()
  })
  for (const part of ['--氢气管道', '--控制室']) {
    await tap(page.getByText(part))
    const passed = page.getByRole('radio', { name: '合格', exact: true })
    await passed.first().waitFor()
    for (const item of await passed.all()) await tap(item)
    const sent = page.waitForRequest('**/app/checkrecord/add')
    await press(page, '提交')
    expect(new URLSearchParams((await sent).postData()!).get('CHECKRECORD_ID') !== '').toBe(part === '--控制室')
    await said(page, '风险点（单元）列表')
  }
  await press(page, '下一步')
  await press(page, '添加')
  await fillReport(page, '地面积水')
  await press(page, '提交')
  await said(page, '检查信息')
  await sign(page)
  await press(page, '提 交')
  await said(page, '清单扫描')
  expect((await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: '地面积水' }, account(2))).varList).toMatchObject([{ STATE: '1' }])
})

test('another person\'s checklist stays closed, but its records show results and places', async ({ phone }) => {
  const page = await phone.open(checklists, { as: 1 })
  await tap(page.getByText('合成甲班交接班排查'))
  await said(page, '仅允许检查本人清单')

  await goTo(page, '/pages/application/check-record/record_list?LISTMANAGER_ID=checklist-shift')
  await tap(page.getByText('检查时间：').first())
  await page.getByAltText('检查位置2').waitFor()
  await press(page, '合格')
  await page.getByRole('button', { name: '查看检查照片1' }).waitFor()
})
