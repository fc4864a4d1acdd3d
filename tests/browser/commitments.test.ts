import { account } from '../server/demo'
import { expect, test } from './phone'
import { press, rest, said, sign, tap, told } from './user'

test('a workshop\'s commitment says what was answered, and stands there once, though it was refused and its answer got lost', async ({ phone, server }) => {
  const page = await phone.open('/pages/application/commitment-workshop/commitment-workshop-list', { as: 5 })
  await press(page, '承诺')
  await sign(page)
  const counts = await page.locator('textarea[inputmode=numeric]').all()
  for (const [place, count] of counts.entries()) await count.fill(`${place + 1}处`)
  const answers = await page.getByRole('radiogroup').all()
  for (const [place, answer] of answers.entries()) await tap(answer.getByRole('radio').nth(place % 2))
  await page.getByLabel('仓库是否按照国家标准').fill('分区分类储存')
  await press(page, '提 交')
  await said(page, '请选择承诺时间')
  for (const end of ['今日', '至']) {
    await tap(page.getByRole('button', { name: new RegExp(`^${end}`) }))
    await press(page, '确定')
  }

  await rest(page)
  await phone.fault('app/commitmentworkshop/add', 'refuse')
  await press(page, '提 交')
  await said(page, '服务器拒绝了这次操作')
  await rest(page)
  await phone.fault('app/commitmentworkshop/add', 'lose')
  await press(page, '提 交')
  await told(page, '网络连接失败')
  await press(page, '提 交')
  await said(page, '保存成功')

  const call = (action: string, fields = {}) => server.call(`app/commitmentworkshop/${action}`, fields, account(1))
  const { varList } = await call('list', { KEYWORDS: '赵静怡' })
  expect(varList).toHaveLength(2)
  const { pd } = await call('goEdit', varList[0])
  expect(pd).toMatchObject(Object.fromEntries([
    ...counts.map((_, place) => [`INPUT${place + 1}`, String(place + 1)]), ...answers.map((_, place) => [`RADIO${place + 1}`, place % 2 ? '1' : '-1']), ['INPUT19', '分区分类储存'],
  ]))

  // The list comes anew, with one more.
  await page.getByRole('button', { name: '风险研判报告及安全承诺公告-' }).nth(2).waitFor()
  await tap(page.getByText('风险研判报告及安全承诺公告-安全环保部').first())
  await said(page, '【安全环保部】车间')
  await page.getByRole('button', { name: '查看签名' }).waitFor()
})

test('who has letters to sign signs one after the other; the one to whom they are made sees which he has read', async ({ phone }) => {
  const page = await phone.open('', { as: 13 })
  const toSign = () => tap(page.getByRole('dialog', { name: '温馨提示' }).getByRole('button'))
  await phone.fault('app/corppromise/promise_II', 'drop')
  await toSign()
  await press(page, '重试')
  await said(page, '安全生产承诺书')
  await press(page, '提 交')
  await said(page, '请签字')
  await sign(page)
  await rest(page)
  await phone.fault('app/corppromise/editpeople_II', 'lose')
  await press(page, '提 交')
  await told(page, '网络连接失败')
  await press(page, '提 交')
  await toSign()
  await said(page, '安全生产责任状')
  await sign(page)
  await press(page, '提 交')
  await page.getByRole('navigation').waitFor()

  const reader = await phone.open('/pages/my/promise/promise', { as: 1 })
  const letter = reader.getByRole('button', { name: '谢文静' })
  await letter.getByLabel('未读').waitFor()
  await tap(letter)
  await reader.getByRole('button', { name: '查看签名' }).waitFor()
  await press(reader, '返回')
  await letter.getByLabel('未读').waitFor({ state: 'detached' })
  await letter.waitFor()
})
