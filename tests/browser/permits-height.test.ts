/*
 * Takes one permit for work at height through its steps, with a separate phone for each signer's
 * page. The permit is created directly on the server, and its HIGHWORK_ID then leads every page to
 * the same record. The steps must run in this order, since each one builds on what the step before
 * has stored. The end state is read back from the server.
 */
import { account } from '../server/demo'
import { expect, test } from './phone'
import { press, said, sign, tap, told } from './user'

const routeOf = (word: string, end: string) => `/pages/application/high-work/high-work-${word}/high-work-${word}-${end}`

test('from the application to the archive, past a department that the level leaves out, and over a broken line', async ({ phone, server }) => {
  const applicant = account(14)
  // Each role becomes a field, so AUDIT: 5 is sent as AUDIT_USER_ID with the id of account 5. The
  // numbers must agree with the accounts that open the pages below.
  const people = { CONSTRUCTION: 3, AUDIT: 5, GUARDIAN: 9, CONFESS: 9, ACCEPT_CONFESS: 9, ACCEPT: 7 }
  await server.call('app/highwork/add', {
    WORK_PLACE: '火炬塔架', PROJECT_MANAGER: '高磊', WORK_HIGH: '4.5', WORK_LEVEL: '2', WORK_CONTENT: '更换航标灯', HAZARD_IDENTIFICATION: '高处坠落',
    WORK_START_DATE: '2026-01-01 08:00', WORK_END_DATE: '2026-01-01 12:00', APPLY_STATUS: '0',
    ...Object.fromEntries(Object.entries(people).map(([role, number]) => [`${role}_USER_ID`, account(number).USER_ID])),
  }, applicant)
  const [{ HIGHWORK_ID }] = (await server.call('app/highwork/list', { CREATOR: applicant.USER_ID }, applicant)).varList
  const open = (as: number, word: string) => phone.open(routeOf(word, 'detail'), { as, query: { HIGHWORK_ID } })

  const form = await open(14, 'apply')
  await press(form, /^高处作业级别/)
  await press(form, 'I级高处作业')
  await press(form, '提交')
  await said(form, '保存成功')

  for (const word of ['guardian', 'confess', 'acceptconfess']) {
    const site = await open(9, word)
    await sign(site)
    await press(site, '确 定')
    await said(site, '保存成功')
  }

  const leader = await open(3, 'confirm')
  await leader.getByPlaceholder('请输入其他安全措施...').fill('塔下设警戒区')
  await sign(leader)
  for (const mark of await leader.getByRole('radio', { name: '不涉及' }).all()) await tap(mark)
  await press(leader, '通 过')
  await said(leader, '保存成功')

  const acceptance = await open(7, 'accept')
  // The acceptor must see the measure that the work leader typed in.
  await said(acceptance, '塔下设警戒区')
  await sign(acceptance)
  await phone.fault('app/highwork/editAcceptStatus', 'lose')
  await press(acceptance, '通 过')
  await told(acceptance, '网络连接失败')
  await press(acceptance, '通 过')
  await said(acceptance, '保存成功')
  const { pd, imgList1 } = await server.call('app/highwork/goEdit', { HIGHWORK_ID }, applicant)
  // Account 5 was named as auditor at creation and never opens a page, yet the permit gets through
  // and the field ends up empty.
  expect(pd).toMatchObject({ APPLY_STATUS: '6', AUDIT_USER_ID: '', CREATOR: applicant.USER_ID })
  expect(imgList1).toHaveLength(1)
})
