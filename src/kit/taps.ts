// A thumb often taps twice, or just as the screen changes, and hits what its owner hasn't seen yet. So, where it tapped last:
//
// 1. A quick second tap counts only for the very button that took the first: a calendar's months, the next question.
// 2. What has only just come takes no tap for a moment.
// 3. What can't be taken back says `data-final`, and waits until the thumb has rested. While nobody can have read it yet, it
//    takes no tap from anywhere: `taps.css`.
import './taps.css'

const MOMENT_MS = 250
const REST_MS = 500
const NEAR_PX = 40
/** What is written or turned takes every touch. */
const HANDLED = 'canvas, .van-picker-column'

/** The last touch that counted; none where a finger scrolls or a mouse clicks. */
let last: { x: number, y: number, time: number, button: Element } | undefined
let counts = true
let touchedAt = -Infinity
/** How the button there reads, and since when. The way back reads the same on the page below: it is nothing new. */
let seen: string | Element | undefined
let since = -Infinity
/** When the newest that can't be taken back could be read. */
let readableAt = -Infinity

const buttonAt = (target: Element | null) => target?.closest('button, a, label') ?? undefined
const read = (button?: Element) => button && (button.ariaLabel || button.textContent || button)

/** Each look makes the browser lay out the page: one a frame will do. */
let isDue = false
function lookSoon() {
  if (last && !isDue) isDue = Boolean(requestAnimationFrame(look))
}

function look() {
  isDue = false
  const now = last && read(buttonAt(document.elementFromPoint(last.x, last.y)))
  // What is no button, such as a loading cover, is nothing new either.
  if (now && now !== seen) [seen, since] = [now, performance.now()]
}

function begin({ pointerType, target, clientX: x, clientY: y, timeStamp: time }: PointerEvent) {
  if (pointerType === 'mouse') return forget()
  if (isDue) look()
  const touched = target as HTMLElement
  const button = buttonAt(touched) ?? touched
  const isNear = last !== undefined && Math.hypot(x - last.x, y - last.y) < NEAR_PX
  const isFinal = touched.closest<HTMLElement>('[data-final]')?.dataset.final === ''
  // On a busy phone a touch may be older than what it hits: then these are negative.
  const isNew = isNear && time - since < MOMENT_MS
  const isSecond = isNear && time - last!.time < MOMENT_MS

  if (touched.closest(HANDLED)) counts = true
  else if (isFinal) counts = !isNew && time >= readableAt && !(isNear && time - touchedAt < REST_MS)
  else counts = button === last?.button || !(isNew || isSecond)

  touchedAt = time
  if (!counts) return
  if (!isNear) since = -Infinity
  seen = read(buttonAt(touched))
  last = { x, y, time, button }
}

function forget() { last = undefined }

/** Also where something else has come under the finger since it came down. */
const isStray = (target: Element) => last && !(counts && (buttonAt(target) ?? target) === last.button)

export function guardTaps() {
  new MutationObserver(lookSoon).observe(document, { subtree: true, childList: true, characterData: true, attributes: true })
  addEventListener('resize', lookSoon)
  addEventListener('animationend', ({ animationName, timeStamp }) => {
    if (animationName !== 'unread') return
    readableAt = timeStamp
    lookSoon()
  })
  addEventListener('pointerdown', begin, true)
  addEventListener('pointercancel', forget, true)
  for (const type of ['touchstart', 'touchmove', 'touchend']) {
    addEventListener(type, event => { if (last && !counts) event.stopPropagation() }, { capture: true, passive: true })
  }
  for (const type of ['mousedown', 'click'] as const) {
    addEventListener(type, event => {
      // Keyboards, readers of the screen and scripts click without a count.
      if (!event.detail || !isStray(event.target as Element)) return
      event.stopPropagation()
      event.preventDefault()
    }, true)
  }
}
