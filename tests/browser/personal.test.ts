import { account, PASSWORD } from '../server/demo'
import { expect, test } from './phone'
import { addFiles, goTo, photos, press, rest, said, tap, told } from './user'

test('a request for leave is made once though its answer gets lost, and decided by its approver', async ({ phone, server }) => {
  const list = '/pages/my/offduty/offduty-list'
  const DESCR = '带老人复查 & 取药'
  const page = await phone.open(list, { as: 3 })

  await press(page, '申请')
  await page.getByPlaceholder('请输入离岗原因').fill(DESCR)
  await press(page, '提交')
  await said(page, '请选择审批人')
  await press(page, /^审批人/)
  await press(page, '王建平')
  await phone.fault('app/offduty/add', 'lose')
  await rest(page)
  await press(page, '提交')
  await press(page, '确定')
  await told(page, '网络连接失败')
  await press(page, '提交')
  await press(page, '确定')
  await said(page, '离岗管理')
  const mine = async () => (await server.call('app/offduty/list', { TYPE: 'edit' }, account(3))).varList.filter((leave: { DESCR: string }) => leave.DESCR === DESCR)
  expect(await mine()).toMatchObject([{ REVIEW_STATUS: '0' }])

  const leader = await phone.open(list, { as: 4 })
  await tap(leader.getByRole('button', { name: '审批', exact: true }).first())
  await tap(leader.getByRole('radio', { name: '通过' }))
  await leader.getByPlaceholder('请输入审批意见').fill('同意')
  await phone.fault('app/offduty/review', 'refuse')
  await press(leader, '提交')
  await press(leader, '确定')
  await said(leader, '系统错误')
  await rest(leader)
  await press(leader, '提交')
  await press(leader, '确定')
  await said(leader, '信息保存成功')
  expect(await mine()).toMatchObject([{ REVIEW_STATUS: '1', REVIEW_DESC: '同意', OPERATOR: account(4).USER_ID }])
})

test('a leave is approved as it was read, and a lost decision is not taken for another one', async ({ phone, server }) => {
  const [DESCR, day, later] = ['参加消防培训', '2031-03-01', '2031-04-30']
  const request = { DESCR, STARTTIME: day, ENDTIME: day, REVIEW_USER_ID: account(11).USER_ID }
  await server.call('app/offduty/add', request, account(15))
  const stored = async () => (await server.call('app/offduty/list', { TYPE: 'edit' }, account(15))).varList.find((leave: { DESCR: string }) => leave.DESCR === DESCR)
  const { OFFDUTY_ID } = await stored()

  const page = await phone.open('/pages/my/offduty/offduty-list', { as: 11 })
  const row = page.getByRole('article').filter({ hasText: '丁伟' })
  const decide = async (result: string) => {
    await press(row, '审批')
    await tap(page.getByRole('radio', { name: result }))
    await page.getByPlaceholder('请输入审批意见').fill(result)
    await press(page, '提交')
    await press(page, '确定')
  }
  await row.getByText(`${day} 至 ${day}`).waitFor()
  await server.call('app/offduty/edit', { OFFDUTY_ID, ...request, ENDTIME: later }, account(15))
  await decide('通过')
  await said(page, '离岗申请已有变化，请查看')
  await row.getByText(`${day} 至 ${later}`).waitFor()
  expect(await stored()).toMatchObject({ REVIEW_STATUS: '0' })

  await rest(page)
  await phone.fault('app/offduty/review', 'lose')
  await decide('通过')
  await said(page, '网络连接失败')
  await press(page, '确定')
  await page.goBack()
  await said(page, '可能已经生效')
  await press(page, '离开')
  await said(row, '审批通过')
  expect(await row.getByRole('button', { name: '审批', exact: true }).count()).toBe(0)
})

test('a layer that submits stays until there is an answer, too', async ({ phone }) => {
  const page = await phone.open('/pages/my/offduty/offduty-list', { as: 4 })
  const opinion = await phone.hold('app/offduty/review')
  await tap(page.getByRole('button', { name: '审批', exact: true }).first())
  await tap(page.getByRole('radio', { name: '通过' }))
  await page.getByPlaceholder('请输入审批意见').fill('同意')
  await press(page, '提交')
  await press(page, '确定')
  await opinion.come()
  await page.goBack()
  await said(page, '正在提交，请稍候')
  expect(await page.getByPlaceholder('请输入审批意见').inputValue()).toBe('同意')
  await opinion.letGo()
  await said(page, '信息保存成功')
})

test('feedback names every picture, and sends none of them twice', async ({ phone }) => {
  const page = await phone.open('/pages/my/feedback/feedback', { as: 2 })
  const sent: string[] = []
  page.on('request', request => { if (request.url().includes('app/feedback/')) sent.push(new URL(request.url()).pathname) })

  await page.getByPlaceholder('请输入标题...').fill('照片方向不对')
  await page.getByPlaceholder('请补充详细问题和意见...').fill('横拍的照片显示成竖的')
  await tap(page.getByRole('radio', { name: '系统错误' }))
  await addFiles(page, '请提供相关问题的截图或照片', photos(2))
  await page.getByRole('button', { name: /^查看/ }).nth(1).waitFor()
  await phone.fault('app/feedback/add', 'refuse')
  await press(page, '提交')
  await said(page, '服务器拒绝了这次操作')
  await rest(page)
  const request = page.waitForRequest('**/app/feedback/add')
  await press(page, '提交')
  const { FEEDBACK_IMG, FEEDBACK_TYPE } = Object.fromEntries(new URLSearchParams((await request).postData()!))
  expect(FEEDBACK_IMG).toMatch(/^;[^;]+\.png;[^;]+\.png$/)
  expect(FEEDBACK_TYPE).toBe('1')
  await said(page, '提交成功')
  expect(sent.filter(path => path.endsWith('upload'))).toHaveLength(2)
})

test('a questionnaire leads to what is open, and its answers count though the reply gets lost', async ({ phone, server }) => {
  const page = await phone.open('/pages/questionnaire/questionnaire', { as: 1, query: { SURVEY_ID: 'survey-1' } })
  await tap(page.getByRole('radio', { name: '一至两次' }))
  await press(page, '提交')
  await said(page, '请填写第2题')
  for (const name of ['设备操作规程', '事故案例分析', '应急演练']) await tap(page.getByRole('checkbox', { name }))
  await tap(page.getByRole('checkbox', { name: '应急演练' }))
  await tap(page.getByRole('radio', { name: '1.清楚' }))
  await page.getByPlaceholder('请输入答案').fill(' ')
  await rest(page)
  await phone.fault('app/surveyanswer/submit', 'lose')
  // The next survey is open already.
  await page.route('**/app/survey/goEdit', route => route.fulfill({ json: { result: 'success', pd: { SURVEY_ID: 'survey-2' } } }))
  const request = page.waitForRequest('**/app/surveyanswer/submit')
  await press(page, '提交')
  const questions = JSON.parse(new URLSearchParams((await request).postData()!).get('questions')!) as { ANSWER: string }[]
  expect(questions.map(({ ANSWER }) => ANSWER)).toEqual(['1-2', '2-1,2-4', '1-1', ' '])
  await told(page, '网络连接失败')
  await press(page, '提交')
  await page.getByRole('button', { name: '首页' }).waitFor()
  expect((await server.call('app/survey/goEdit', {}, account(1))).pd.SURVEY_ID).toBe('')
})

test('a survey without questions can be sent, or it would never be done; one that hasn\'t loaded can\'t', async ({ phone }) => {
  const page = await phone.open('', { as: 1 })
  let reply = {}
  await page.route('**/app/survey/getQuestions', route => route.fulfill({ json: reply }))
  await page.route('**/app/surveyanswer/submit', route => route.fulfill({ json: { result: 'success' } }))
  await goTo(page, '/pages/questionnaire/questionnaire?SURVEY_ID=survey-2')
  await said(page, '没有加载成功')
  expect(await page.getByRole('button', { name: '提交' }).count()).toBe(0)
  reply = { result: 'success', pd: { TITLE: '班组调查' }, questions: [] }
  await press(page, '重试')
  const request = page.waitForRequest('**/app/surveyanswer/submit')
  await press(page, '提交')
  expect(new URLSearchParams((await request).postData()!).get('questions')).toBe('[]')
  await page.getByRole('button', { name: '首页' }).waitFor()
})

test('a survey that is over is not taken for an answered one', async ({ phone }) => {
  const page = await phone.open('/pages/questionnaire/questionnaire', { as: 3, query: { SURVEY_ID: 'survey-1' } })
  for (const name of ['一至两次', '1.清楚']) await tap(page.getByRole('radio', { name }))
  await tap(page.getByRole('checkbox').first())
  await page.getByPlaceholder('请输入答案').fill('没有')
  for (let attempt = 0; attempt < 2; attempt++) {
    await press(page, '提交')
    await said(page, '您已提交过这份问卷')
    await page.getByText('您已提交过这份问卷').waitFor({ state: 'hidden' })
  }
})

test('of two new passwords the one that a lost try has set counts, and the user is told', async ({ phone, server }) => {
  const page = await phone.open('/pages/login/forget/forget-reset', { as: 6 })
  const choose = async (password: string) => {
    for (const name of ['新密码', '确认新密码']) await page.getByLabel(name, { exact: true }).fill(password)
    await press(page, '提交')
  }
  await page.getByLabel('旧密码').fill(PASSWORD)
  await phone.fault('app/user/editUserPwd', 'lose')
  await choose('first-one')
  await told(page, '网络连接失败')
  await choose('second-one')
  await said(page, '上一次提交已经生效，之后修改的内容没有保存')
  const { USERNAME } = account(6)
  expect(await server.call('app/user/editUserPwd', { USERNAME, PASSWORD: 'first-one', NOWPASSWORD: PASSWORD }, account(6))).toMatchObject({ result: 'success' })
})

test('the left button signs out: the phone forgets the user but not whom to greet', async ({ phone }) => {
  const page = await phone.open('/pages/my/set/set', { as: 2 })
  await page.evaluate(() => localStorage.setItem('remember', '{"username":"13800000002"}'))
  const question = page.getByRole('button', { name: '退出当前账户' })
  await tap(question)
  await press(page, '取消')
  await tap(question)
  const unregistered = page.waitForRequest(request => request.url().endsWith('updatePushCid') && request.postData() === 'USER_ID=user-02&PUSH_CID=')
  await press(page, '确认')
  await unregistered
  await page.getByRole('button', { name: '登 录' }).waitFor()
  expect(await page.getByPlaceholder('请输入手机号...').inputValue()).toBe('13800000002')
  expect(await page.evaluate(() => localStorage.getItem('USER'))).toBeNull()
})
