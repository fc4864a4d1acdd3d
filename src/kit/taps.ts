// A thumb often taps twice, or just as the screen changes, and hits what its owner hasn't seen yet. So, where it last was:
//
// 1. A quick second tap counts only for the very button that took the first: a calendar's months, the next question.
// 2. What has only just come takes no tap for a moment.
// 3. What can't be taken back says `data-final`, and waits longer: for the screen, and for any touch before.

const MOMENT_MS = 250
const FINAL_MS = 500
const NEAR_PX = 40
/** What is written or turned takes every touch. */
const HANDLED = 'canvas, .van-picker-column'

/** The last touch that counted, and when the finger last came down at all. */
let last: { x: number, y: number, time: number, button: Element } | undefined
let touched = -Infinity
let counts = true
/** How the button reads that stands there, and since when. */
let seen: string | Element | undefined
let since = -Infinity
let frame = 0

const buttonOf = (target: Element | null) => target?.closest('button, a, label')

/** The way back is nothing new on the page below. */
function read(target: Element | null) {
  const button = buttonOf(target)
  return button ? button.ariaLabel || button.textContent || button : undefined
}

/** What isn't a button, such as a loading cover, is nothing new either. */
function look() {
  cancelAnimationFrame(frame)
  frame = 0
  const now = last && read(document.elementFromPoint(last.x, last.y))
  if (now && now !== seen) [seen, since] = [now, performance.now()]
}

/** Each look makes the browser lay out the page: one a frame will do. */
const lookSoon = () => { frame ||= requestAnimationFrame(look) }
const changes = new MutationObserver(lookSoon)

/** Where a finger scrolls, or a mouse clicks, no later tap has to wait. */
function forget() {
  last = undefined
  changes.disconnect()
}

function begin({ pointerType, target: touchedElement, clientX: x, clientY: y, timeStamp: time }: PointerEvent) {
  if (pointerType === 'mouse') return forget()
  if (frame) look()
  const target = touchedElement as Element
  const button = buttonOf(target) ?? target
  const isNear = last && Math.hypot(x - last.x, y - last.y) < NEAR_PX
  if (!last || !isNear || target.closest(HANDLED)) counts = true
  // On a busy phone a touch may be older than what it hits.
  else if (target.closest<HTMLElement>('[data-final]')?.dataset.final === '') counts = time - Math.max(since, touched) >= FINAL_MS
  else counts = button === last.button || time - Math.max(since, last.time) >= MOMENT_MS
  touched = time
  if (!counts) return
  if (!isNear) since = -Infinity
  seen = read(target)
  last = { x, y, time, button }
  changes.observe(document, { subtree: true, childList: true, characterData: true, attributes: true })
}

/** Also where something else has come under the finger since it came down. */
function isAstray({ target }: Event) {
  return last && !(counts && (buttonOf(target as Element) ?? target) === last.button)
}

export function guardTaps() {
  addEventListener('pointerdown', begin, true)
  addEventListener('pointercancel', forget, true)
  addEventListener('resize', lookSoon)
  for (const type of ['touchstart', 'touchmove', 'touchend']) {
    addEventListener(type, event => { if (last && !counts) event.stopPropagation() }, { capture: true, passive: true })
  }
  for (const type of ['mousedown', 'click'] as const) {
    addEventListener(type, event => {
      // Keyboards, readers of the screen and scripts click without a count.
      if (!event.detail || !isAstray(event)) return
      event.stopPropagation()
      event.preventDefault()
    }, true)
  }
}
