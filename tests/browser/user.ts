// What a user does on any page, and what he reads there.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Browser, Locator, Page } from 'playwright-core'
import { PASSWORD } from '../server/demo'

type Text = string | RegExp

/** Taps as a hand does that looks: sooner, a tap wouldn't count on a question, or on what another tap in this place has opened. */
export async function tapByHand(browser: Browser) {
  const page = await browser.newPage()
  const locators = Object.getPrototypeOf(page.locator('body')) as Locator
  await page.close()
  const { tap } = locators
  let last = { x: 0, y: 0, time: 0 }
  locators.tap = async function (this: Locator, options) {
    await this.scrollIntoViewIfNeeded()
    const { x, y, width, height } = (await this.boundingBox())!
    const [across, down] = [x + width / 2, y + height / 2]
    const isNear = Math.hypot(across - last.x, down - last.y) < 80
    const late = await this.evaluate(element => element.closest('[data-since]')?.role)
    await sleep(isNear && late !== undefined ? 500 : late === 'alertdialog' ? 300 : isNear ? Math.max(0, last.time + 450 - Date.now()) : 0)
    await tap.call(this, options)
    last = { x: across, y: down, time: Date.now() }
  }
}

/** Presses a button by its whole name; of several, the one that has opened last. */
export const press = (place: Page | Locator, name: Text) => place.getByRole('button', { name, exact: true }).last().tap()

export const said = (place: Page | Locator, text: Text) => place.getByText(text).filter({ visible: true }).first().waitFor()

/** A button that has worked takes the next tap after 2000 ms. */
export const rest = (page: Page) => page.waitForTimeout(2000)

/** Reads a message, confirms it, and could try again. */
export async function told(page: Page, text: Text) {
  const message = page.getByRole('alertdialog')
  await said(message, text)
  await message.getByRole('button').last().tap()
  await rest(page)
}

/** Opens another page on top. */
export const goTo = (page: Page, route: string) => page.evaluate(route => { location.hash = route }, route)

/** Chooses in the sheets that open from a row of a form, one after the other. */
export async function choose(page: Page, label: Text, ...names: string[]) {
  await page.getByRole('button', { name: label }).tap()
  for (const name of names) await page.getByRole('dialog').getByText(name, { exact: true }).tap()
}

const dot = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64')
interface PickedFile { name: string, mimeType: string, buffer: Buffer }
export const photos = (count: number): PickedFile[] =>
  Array.from({ length: count }, (_, place) => ({ name: `photo${place}.png`, mimeType: 'image/png', buffer: dot }))

export async function addFiles(page: Page, label: string, files: PickedFile[]) {
  const chooser = page.waitForEvent('filechooser')
  await press(page, `添加${label}`)
  const explained = page.getByRole('button', { name: '继续', exact: true })
  await Promise.race([chooser, explained.tap().catch(() => {})])
  await (await chooser).setFiles(files)
}

/** Draws a line through the lower half of the signature pad that is open. */
export async function draw(page: Page) {
  const { x, y, width, height } = (await page.getByLabel('签名区域').boundingBox())!
  await page.mouse.move(x + width * 0.2, y + height * 0.8)
  await page.mouse.down()
  await page.mouse.move(x + width * 0.8, y + height * 0.8, { steps: 5 })
  await page.mouse.up()
}

export async function drawSignature(page: Page) {
  await draw(page)
  await press(page, '完成')
  await page.getByRole('button', { name: '完成' }).waitFor({ state: 'hidden' })
}

export async function sign(page: Page) {
  await press(page, /手写签字$/)
  await drawSignature(page)
}

export async function fillSignIn(page: Page, number: string, password = PASSWORD) {
  await page.getByLabel('手机号码').fill(number)
  await page.getByLabel('密码').fill(password)
  await page.getByRole('checkbox').check()
}
