import type { Page } from 'playwright-core'
import { account } from '../server/demo'
import { expect, test } from './phone'
import { drawSignature, goTo, press, rest, said, tap, wait } from './user'

const area = '/pages/application/onlinexxks'
const taskRow = (page: Page, name: string) => page.locator('.fact-card').filter({ hasText: name })

test('a task is signed before it is studied; a refused signature opens nothing', async ({ phone }) => {
  const page = await phone.open(`${area}/my-tasks`, { as: 2 })
  const sign = async () => {
    await press(taskRow(page, '新员工车间级安全教育'), '立即学习')
    await drawSignature(page)
  }
  await phone.fault('app/stagestudentrelation/sign', 'refuse')
  await sign()
  await said(page, '服务器拒绝了这次操作')
  await rest(page)
  await sign()
  await press(page, '同意并继续')
  await page.getByRole('heading', { name: '学习详细' }).waitFor()
})

test('once the face is known, a film goes on where it was; it can\'t be led ahead, and its end counts once though the answer gets lost', async ({ phone, server }) => {
  const task = async () => (await server.call('app/stagestudentrelation/getMyTask', { STAGESTUDENTRELATION_ID: 'relation-1' }, account(2))).pd
  const film = { STUDYTASK_ID: 'task-1', CURRICULUM_ID: 'course-1', VIDEOCOURSEWARE_ID: 'film-1' }
  await server.call('app/coursestudyvideorecord/save', { ...film, RESOURCETIME: '54.6', IS_END: '0' }, account(2))
  const page = await phone.open(`${area}/my-study`, { as: 2, query: { STAGESTUDENTRELATION_ID: 'relation-1' } })
  await page.context().grantPermissions(['camera'])
  // The fault is meant for the end of the film, not for one of its positions.
  await page.route('**/coursestudyvideorecord/save', (route, request) => (request.postData()!.includes('IS_END=0') ? route.fulfill({ json: { result: 'success' } }) : route.continue()))
  await press(page, '同意并继续')
  await press(page, '播放视频')
  await said(page, '未检测到人脸')
  await page.getByRole('heading', { name: '学习详细' }).waitFor()
  const position = () => page.locator('video').evaluate((film: HTMLVideoElement) => film.currentTime)
  await expect.poll(position).toBeGreaterThan(54.2)
  await page.locator('video').evaluate((film: HTMLVideoElement) => { film.currentTime = 59.5 })
  await expect.poll(position).toBeLessThan(58)

  await phone.fault('app/coursestudyvideorecord/save', 'lose')
  await said(page, '(已学习)')
  // Whether it has been counted is looked up by itself, also when the user has gone.
  const look = page.waitForRequest('**/getMyTask')
  await press(page, '返回')
  await said(page, '任务状态：')
  await (await look).response()
  await page.waitForTimeout(300)
  expect((await task()).VIDEOLIST[0]).toMatchObject({ PLAYCOUNT: 1, RESOURCETIME: '0' })
})

test('an end that is refused or comes late takes nothing from the film, and what the server can\'t take holds up nothing else', async ({ phone, server }) => {
  const relation = { STAGESTUDENTRELATION_ID: 'relation-1' }
  const task = async () => (await server.call('app/stagestudentrelation/getMyTask', relation, account(5))).pd
  const film = { CURRICULUM_ID: 'course-1', VIDEOCOURSEWARE_ID: 'film-1' }
  await server.call('app/coursestudyvideorecord/save', { ...film, STUDYTASK_ID: 'task-1', RESOURCETIME: '55', IS_END: '0' }, account(5))
  const known = { CURRENTCOURSEWAREID: 'film-1', CURRICULUM_ID: 'course-1', COURSEWAREFILES: 'film-leak', PLAYTIME: '55' }
  const page = await phone.open('', { as: 5 })
  await page.route('**/coursestudyvideorecord/save', (route, request) => (request.postData()!.includes('IS_END=0') ? route.fulfill({ status: 500 }) : route.continue()))
  await phone.fault('app/coursestudyvideorecord/save', 'refuse')
  await page.evaluate(address => { location.hash = address }, `${area}/my-study?${new URLSearchParams({ ...relation, ...known })}`)
  await said(page, '学习记录没有提交成功')
  await said(page, '(已学习)')
  expect((await task()).VIDEOLIST[0]).toMatchObject({ PLAYCOUNT: 0, RESOURCETIME: '55' })
  // Who gives up and plays on comes to the end again a second later.
  await phone.fault('app/coursestudyvideorecord/save', 'refuse')
  await press(page, '放弃')
  await press(page, '播放')
  await said(page, '学习记录没有提交成功')

  await phone.fault('app/coursestudyvideorecord/save', 'drop')
  await press(page, '重新提交')
  await tap(page.getByRole('tab', { name: '资料课件' }))
  await press(page, '甲醇罐区泄漏综合应急演练方案')
  await said(page, '(已学习)')
  expect((await task()).DATALIST[0]).toMatchObject({ PLAYCOUNT: 1 })
  await press(page, '返回')
  await press(taskRow(page, '危险化学品操作岗位季度培训'), '立即学习')
  await press(page, '同意并继续')
  await said(page, '(已学习)')
  expect((await task()).VIDEOLIST[0]).toMatchObject({ PLAYCOUNT: 1 })
})

test('a film that plays again before its end is accepted stays at its end, from where it is sent anew', async ({ phone, server }) => {
  const film = { CURRENTCOURSEWAREID: 'film-1', CURRICULUM_ID: 'course-1', COURSEWAREFILES: 'film-leak', STAGESTUDENTRELATION_ID: 'relation-1' }
  const page = await phone.open('', { as: 8 })
  const path = '**/coursestudyvideorecord/save'
  let refuse = () => {}
  await page.route(path, (route, request) => {
    if (request.postData()!.includes('IS_END=0')) return route.continue()
    refuse = () => void route.fulfill({ json: { result: 'error' } })
  })
  await goTo(page, `${area}/my-study?${new URLSearchParams({ ...film, PLAYTIME: '57' })}`)
  await said(page, '(已学习)')
  await press(page, '播放')
  await said(page, '00:01')
  refuse()
  await press(page, '放弃')
  await said(page, '已学100%')
  await rest(page)
  const left = page.waitForRequest(path)
  await press(page, '返回')
  const RESOURCETIME = new URLSearchParams((await left).postData()!).get('RESOURCETIME')!
  expect(Number(RESOURCETIME)).toBeGreaterThan(59)

  await page.unroute(path)
  await (await left).response()
  await goTo(page, `${area}/my-study?${new URLSearchParams({ ...film, PLAYTIME: RESOURCETIME })}`)
  const first = async () => (await server.call('app/stagestudentrelation/getMyTask', film, account(8))).pd.VIDEOLIST[0]
  await expect.poll(first, { timeout: 10_000 }).toMatchObject({ PLAYCOUNT: 1, RESOURCETIME: '0' })
})

test('who goes to the exam while the end of his last film is on its way is let in', async ({ phone, server }) => {
  const relation = { STAGESTUDENTRELATION_ID: 'relation-1' }
  const { pd } = await server.call('app/stagestudentrelation/getMyTask', relation, account(3))
  for (const { COURSEWAREID: VIDEOCOURSEWARE_ID, CURRICULUMID: CURRICULUM_ID } of [...pd.VIDEOLIST.slice(1), ...pd.DATALIST]) {
    await server.call('app/coursestudyvideorecord/save', { STUDYTASK_ID: pd.STUDYTASK_ID, CURRICULUM_ID, VIDEOCOURSEWARE_ID, RESOURCETIME: '0', IS_END: '1' }, account(3))
  }
  const page = await phone.open('', { as: 3 })
  await page.route('**/coursestudyvideorecord/save', async route => {
    await new Promise(resolve => setTimeout(resolve, 1500))
    await route.continue()
  })
  const film = { CURRENTCOURSEWAREID: 'film-1', CURRICULUM_ID: 'course-1', COURSEWAREFILES: 'film-leak', PLAYTIME: '57' }
  const end = page.waitForRequest(request => Boolean(request.postData()?.includes('IS_END=1')))
  await goTo(page, `${area}/my-study?${new URLSearchParams({ ...relation, ...film })}`)
  await end
  await press(page, '课程考试')
  await said(page, '确定要进行考试吗？')
})

test('who leaves while the way to the exam waits for the end of a film hears no more of it', async ({ phone }) => {
  const page = await phone.open('', { as: 9 })
  let answer = () => {}
  await page.route('**/coursestudyvideorecord/save', (route, request) => {
    if (request.postData()!.includes('IS_END=0')) return route.continue()
    answer = () => void route.continue()
  })
  const end = page.waitForRequest(request => Boolean(request.postData()?.includes('IS_END=1')))
  await goTo(page, `${area}/my-study?STAGESTUDENTRELATION_ID=relation-1&CURRENTCOURSEWAREID=film-1&CURRICULUM_ID=course-1&COURSEWAREFILES=film-leak&PLAYTIME=57`)
  await end
  await press(page, '课程考试')
  await press(page, '返回')
  await press(page, '离开')
  await page.getByRole('heading', { name: '学习详细' }).waitFor({ state: 'hidden' })
  const answered = page.waitForResponse('**/coursestudyvideorecord/save')
  answer()
  await answered
  await wait(page, 300)
  expect(await page.getByText('请完成所有课件学习').count()).toBe(0)
})

test('who opens a film again while its end is still on its way sees it from the start: the end counts once', async ({ phone }) => {
  const relation = 'STAGESTUDENTRELATION_ID=relation-1'
  const page = await phone.open('', { as: 9 })
  let answer = () => {}
  await page.route('**/coursestudyvideorecord/save', (route, request) => {
    if (request.postData()!.includes('IS_END=0')) return route.continue()
    answer = () => void route.continue()
  })
  await goTo(page, `${area}/my-study?${relation}&CURRENTCOURSEWAREID=film-1&CURRICULUM_ID=course-1&COURSEWAREFILES=film-leak&PLAYTIME=57`)
  await said(page, '(已学习)')
  await press(page, '返回')
  await goTo(page, `${area}/my-study?${relation}`)
  await press(page, '同意并继续')
  await press(page, '播放视频')
  await said(page, '加载中...')
  await page.waitForTimeout(500)
  answer()
  await page.waitForURL(/PLAYTIME=0&/)
})

test('a phone that is a day ahead doesn\'t end an exam before it begins', async ({ phone }) => {
  const page = await phone.open('', { as: 6 })
  const told: string[] = []
  page.on('request', request => { if (/update\w+State$/.test(request.url())) told.push(request.url()) })
  await page.addInitScript(() => {
    const now = Date.now
    Date.now = () => now() + 86_400_000
  })
  await page.goto(`/?#${area}/my-stage`)
  const exam = page.locator('.fact-card').filter({ hasText: '安全生产月知识竞赛' })
  await said(exam, '未开始')
  await said(exam, /^0[56]分钟\d\d秒$/)
  expect(told.filter(address => address.endsWith('updateStudentState'))).toEqual([])
})

test('an exam ends on time though the phone slept, closes the open question, and sends one sheet', async ({ phone, server }) => {
  const page = await phone.open(`${area}/my-tasks`, { as: 4 })
  await press(taskRow(page, '应急疏散知识考核'), '立即学习')
  await press(page, '同意并继续')
  await press(page, '课程考试')
  await press(page, '确定')
  await tap(page.getByRole('radio', { name: 'B.报警' }))
  for (const letter of ['C.防静电', 'A.正压']) await tap(page.getByRole('checkbox', { name: letter }))
  const isReloadedUnasked = () => page.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })))
  expect(await isReloadedUnasked()).toBe(false)
  await press(page, '提交')
  await said(page, '试卷试题第3,4,5题还没有作答，确定要提交试卷吗？')

  await page.evaluate(() => {
    const now = Date.now
    Date.now = () => now() + 60_000
  })
  await said(page, '计时时间已到提交试卷！')
  expect(await page.getByRole('alertdialog').count()).toBe(1)
  let sheets = 0
  page.on('request', request => { sheets += Number(request.url().endsWith('stageexam/submit')) })
  // What the server keeps of a sheet may lack its questions.
  await page.route('**/stageexam/findResult', async route => {
    const { pd } = await (await route.fetch()).json() as { pd: object }
    await route.fulfill({ json: { pd: { ...pd, QUESTIONLIST: '' } } })
  })
  const staysAfter = async (text: string) => {
    await press(page, '返回')
    await said(page, text)
    await press(page, '取消')
    await rest(page)
    await press(page, '提交')
    await press(page, '确定')
  }
  await phone.fault('app/stageexam/submit', 'refuse')
  await phone.fault('app/stageexam/submit', 'lose')
  await press(page, '确定')
  await said(page, '服务器拒绝了这次操作')
  await staysAfter('试卷还没有提交成功')
  await said(page, '网络连接失败')
  await press(page, '确定')
  await staysAfter('可能已经提交')
  await said(page, '本次考试成绩40分')
  expect(sheets).toBe(2)
  const { pd } = await server.call('app/stagestudentrelation/getMyTask', { STAGESTUDENTRELATION_ID: 'relation-7' }, account(4))
  expect(pd).toMatchObject({ ksCount: 1, STAGEEXAMSCORE: '40' })
})
