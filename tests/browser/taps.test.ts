// Real touch, as quick as a thumb that taps twice.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Locator, Page } from 'playwright-core'
import { account } from '../server/demo'
import { expect, test } from './phone'

const hotwork = (word: string) => `/pages/application/hotwork/hotwork-${word}/hotwork-${word}-list`

/** Taps again where the first tap went, whatever stands there by then. */
async function tapTwice(page: Page, { x, y }: { x: number, y: number }, gap: number) {
  const touches = await page.context().newCDPSession(page)
  const tap = () => Promise.all([
    touches.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] }),
    touches.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ])
  const first = tap()
  await sleep(gap)
  await Promise.all([first, tap()])
}

async function centre(target: Locator) {
  const { x, y, width, height } = (await target.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** Moves the list so that the target lies where the second tap would do harm. */
const bring = (target: Locator, y: number) => target.evaluate((element, y) => {
  const { top, height } = element.getBoundingClientRect()
  element.closest<HTMLElement>('.long-list')!.style.transform = `translateY(${y - top - height / 2}px)`
}, y)

test.for([80, 250])('a second tap after %i ms presses nothing that the first has opened', async (gap, { phone, server }) => {
  const me = account(1)
  const list = async (fields: Record<string, string>) => (await server.call('app/hotwork/list', fields, me)).varList.length as number
  const mine = await list({ CREATOR: me.USER_ID })
  const waiting = await list({ CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' })

  const page = await phone.open(hotwork('apply'), { as: 1 })
  const remove = page.getByRole('button', { name: '删除' }).first()
  await remove.waitFor()
  await bring(remove, 460)
  await tapTwice(page, await centre(remove), gap)
  const question = page.getByRole('alertdialog')
  await question.waitFor()
  const { y } = await centre(question.getByRole('button', { name: '确定' }))
  expect(Math.abs(y - 460), 'the question opens under the finger').toBeLessThan(25)
  await question.getByRole('button', { name: '取消' }).click()

  await page.evaluate(route => { location.hash = route }, hotwork('confirm'))
  const row = page.getByText('待审核').first()
  await row.waitFor()
  await bring(row, 808)
  await tapTwice(page, { x: 100, y: 808 }, gap)
  await page.getByRole('button', { name: '打 回' }).waitFor()

  await page.getByRole('button', { name: /手写签字$/ }).click()
  const pad = await centre(page.getByLabel('签名区域'))
  await page.mouse.move(pad.x - 80, pad.y)
  await page.mouse.down()
  await page.mouse.move(pad.x + 80, pad.y + 30, { steps: 5 })
  await page.mouse.up()
  await tapTwice(page, await centre(page.getByRole('button', { name: '完成' })), gap)
  const signature = page.getByAltText('签名', { exact: true })
  await signature.waitFor()
  const inked = await signature.evaluate(async (picture: HTMLImageElement) => {
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d')!
    context.drawImage(picture, 0, 0, 300, 150)
    return context.getImageData(0, 0, 300, 150).data.some(value => value < 100)
  })
  expect(inked).toBe(true)
  expect([await list({ CREATOR: me.USER_ID }), await list({ CONFIRM_USER_ID: me.USER_ID, APPLY_STATUS: '1' })]).toEqual([mine, waiting])
})

test('a time that the wheel still turns to is taken', async ({ phone }) => {
  const page = await phone.open('/pages/application/hotwork/hotwork-apply/hotwork-apply-detail', { as: 1 })
  const row = page.getByRole('button', { name: /^作业开始时间/ })
  await row.click()
  const sheet = page.getByRole('dialog', { name: '作业开始时间' })
  const { x, y } = await centre(sheet.locator('.van-picker-column').nth(3))
  const touches = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', way?: number) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints: way === undefined ? [] : [{ x, y: y - way }] })
  await Promise.all([touch('touchStart', 0), ...[40, 80, 120, 160].map(way => touch('touchMove', way)), touch('touchEnd')])
  await sheet.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => row.innerText()).toContain(' 23:')
})
