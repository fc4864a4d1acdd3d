// What a user does on any page, and what he reads there.
import type { Locator, Page } from 'playwright-core'
import { PASSWORD } from '../server/demo'

type Text = string | RegExp

/** Lets time go by for the page, however busy the machine is. */
export const wait = (page: Page, ms: number) => page.context().clock.runFor(ms)

/** Taps what the user has had time to see: what has only just come takes no tap, nor what he has only just touched. */
export async function tap(target: Locator) {
  await target.tap({ trial: true })
  await wait(target.page(), 600)
  await target.tap()
}

export interface Place { x: number, y: number }
export async function centre(target: Locator): Promise<Place> {
  const { x, y, width, height } = (await target.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** From here on time goes by for the page in `wait` alone, until `clock.resume`. */
export const stopClock = async (page: Page) => page.clock.pauseAt(await page.evaluate(() => Date.now()) + 5000)

/** Taps, and after each gap again where the first tap went, whatever stands there by then. Before the second, what the first has led to happens. */
export async function tapOnAndOn(page: Page, { x, y }: Place, gaps: readonly number[], happens?: () => Promise<unknown>) {
  await stopClock(page)
  await page.touchscreen.tap(x, y)
  await happens?.()
  for (const gap of gaps) {
    await wait(page, gap)
    // The page's clock doesn't move what CSS animates.
    await page.evaluate(gap => document.getAnimations().forEach(animation => { animation.currentTime = Number(animation.currentTime) + gap }), gap)
    await page.touchscreen.tap(x, y)
  }
  await page.clock.resume()
}

/** Presses a button by its whole name; of several, the one that has opened last. */
export const press = (place: Page | Locator, name: Text) => tap(place.getByRole('button', { name, exact: true }).last())

export const said = (place: Page | Locator, text: Text) => place.getByText(text).filter({ visible: true }).first().waitFor()

/** A button that has worked takes the next tap after 2000 ms. */
export const rest = (page: Page) => wait(page, 2000)

/** Reads a message, confirms it, and could try again. */
export async function told(page: Page, text: Text) {
  const message = page.getByRole('alertdialog')
  await said(message, text)
  await tap(message.getByRole('button').last())
  await rest(page)
}

/** Opens another page on top. */
export const goTo = (page: Page, route: string) => page.evaluate(route => { location.hash = route }, route)

/** Opens another app, and comes back. */
export const useAnotherApp = (page: Page) => page.evaluate(() => {
  for (const hidden of [true, false]) {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }
})

/** Chooses in the sheets that open from a row of a form, one after the other. */
export async function choose(page: Page, label: Text, ...names: string[]) {
  await tap(page.getByRole('button', { name: label }))
  for (const name of names) await tap(page.getByRole('dialog').getByText(name, { exact: true }))
}

const dot = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64')
interface PickedFile { name: string, mimeType: string, buffer: Buffer }
export const photos = (count: number): PickedFile[] =>
  Array.from({ length: count }, (_, place) => ({ name: `photo${place}.png`, mimeType: 'image/png', buffer: dot }))

export async function addFiles(page: Page, label: string, files: PickedFile[]) {
  const chooser = page.waitForEvent('filechooser')
  await press(page, `添加${label}`)
  const explained = page.getByRole('button', { name: '继续', exact: true })
  if (await Promise.race([chooser.then(() => false), explained.waitFor().then(() => true, () => false)])) await tap(explained)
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
  const agreed = page.getByRole('checkbox')
  if (!await agreed.isChecked()) await tap(agreed)
}
