// A thumb often taps twice, or just as the screen changes, and hits what its owner hasn't seen yet. So, where it tapped last:
//
// 1. A quick second tap counts only for the very button that took the first: a calendar's months, the next question.
// 2. What has only just come takes no tap for a moment.
// 3. What can't be taken back says `data-final`, and waits until the thumb has rested. As long as nobody can have read it, it
//    takes no tap from anywhere: see `taps.css`. A button in such a part that harms nothing says `data-final="no"`.
import './taps.css'

const SECOND_TAP_MS = 250
const NEW_MS = 250
const REST_MS = 500
const NEAR_PX = 40
/** What is written or turned takes every touch. */
const HANDLED = 'canvas, .van-picker-column'

/** The last touch that counted; none where a finger scrolls or a mouse clicks. */
let last: { x: number, y: number, time: number, button: Element } | undefined
/** Whether the touch under way counts, and when it began. */
let counts = true
let touchedAt = -Infinity
/** How the button reads that stands there now, and since when. Those that read the same are the same: 返回 is nothing new on the page below. */
let label: string | Element | undefined
let labelSince = -Infinity
/** Since when a button that can't be taken back could be read. */
const readableAt = new WeakMap<EventTarget, number>()

const buttonAt = (target: Element | null) => target?.closest('button, a, label')
const labelOf = (button?: Element | null) => button?.ariaLabel || button?.textContent || button || undefined

/** Each look makes the browser lay out the page: one a frame will do. */
let isDue = false
function lookSoon() {
  if (!last || isDue) return
  isDue = true
  requestAnimationFrame(look)
}
function look() {
  isDue = false
  const now = last && labelOf(buttonAt(document.elementFromPoint(last.x, last.y)))
  // What is no button, such as a loading cover, is nothing new either.
  if (now && now !== label) [label, labelSince] = [now, performance.now()]
}

function begin({ pointerType, target, clientX: x, clientY: y, timeStamp: time }: PointerEvent) {
  if (pointerType === 'mouse') return forget()
  if (isDue) look()
  const touched = target as HTMLElement
  const button = buttonAt(touched) ?? touched
  const isNear = last !== undefined && Math.hypot(x - last.x, y - last.y) < NEAR_PX
  // On a busy phone a touch may be older than what it hits: that is too soon as well.
  const isSoon = (after: number, ms: number) => isNear && time - after < ms

  const isSecond = isSoon(last?.time ?? 0, SECOND_TAP_MS)
  const isNew = isSoon(labelSince, NEW_MS)
  const isReadable = time >= (readableAt.get(button) ?? 0)
  const isFinal = touched.closest<HTMLElement>('[data-final]')?.dataset.final === ''

  if (touched.closest(HANDLED)) counts = true
  else if (isFinal) counts = isReadable && !isNew && !isSoon(touchedAt, REST_MS)
  else counts = button === last?.button || !(isSecond || isNew)

  touchedAt = time
  if (!counts) return
  if (!isNear) labelSince = -Infinity
  label = labelOf(buttonAt(touched))
  last = { x, y, time, button }
}
function forget() { last = undefined }

/** Also where something else has come under the finger since it came down. */
const isStray = (target: Element) => last && !(counts && (buttonAt(target) ?? target) === last.button)

export function guardTaps() {
  new MutationObserver(lookSoon).observe(document, { subtree: true, childList: true, characterData: true, attributes: true })
  addEventListener('resize', lookSoon)
  addEventListener('animationend', ({ animationName, target, timeStamp }) => {
    if (animationName !== 'unread') return
    readableAt.set(target!, timeStamp)
    lookSoon()
  })
  addEventListener('pointerdown', begin, true)
  addEventListener('pointercancel', forget, true)
  for (const type of ['touchstart', 'touchmove', 'touchend']) {
    addEventListener(type, event => { if (last && !counts) event.stopPropagation() }, { capture: true, passive: true })
  }
  for (const type of ['mousedown', 'click'] as const) {
    addEventListener(type, event => {
      // Clicks of keyboards, readers of the screen and scripts have no `detail`.
      if (!event.detail || !isStray(event.target as Element)) return
      event.stopPropagation()
      event.preventDefault()
    }, true)
  }
}
