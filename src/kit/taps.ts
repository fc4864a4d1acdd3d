// A thumb often taps twice, or just as the screen changes, and hits what its owner hasn't seen yet. So:
//
// 1. What can't be taken back says `data-final`, and takes no tap while nobody can have read it: it has only just come (`taps.css`),
//    or the keyboard has just moved it. Where the thumb tapped last, it also waits until the thumb has rested. A button in such a
//    part that harms nothing says `data-final="no"`: it waits only until it can be read.
// 2. For a moment after a tap, or after another button has come there, only the very button that took the tap takes one in that
//    place, whatever it reads by now: a calendar's months, the next question.
import './taps.css'

const READ_MS = 350
const REST_MS = 500
const MOMENT_MS = 250
const NEAR_PX = 40
const BUTTON = 'button, a, label'
/** What is written or turned takes every touch. */
const HANDLED = 'canvas, .van-picker-column'

interface Touch { x: number, y: number, time: number, button: Element, isRestless: boolean, isSoon: boolean }
/**
 * The touch under way, and the last that counted: which button stands there by now, what it reads, and when it came or was tapped. After a
 * touch that counts, both are one object.
 */
let touch: Touch | undefined
let last: Touch & { there: Element, label: string | Element, since: number } | undefined
/** When the keyboard last moved the page, and since when a button that can't be taken back could be read. */
let movedAt = -Infinity
const readableAt = new WeakMap<EventTarget, number>()

const buttonOf = (target: Element) => target.closest(BUTTON) ?? target
const buttonAt = ({ x, y }: Touch) => buttonOf(document.elementFromPoint(x, y) ?? document.body)
/** Buttons that read the same are the same: 返回 is nothing new on the page below. */
const labelOf = (button: Element) => button.ariaLabel || button.textContent || button
/** What a button reads but for its number, which may come later. A dash holds its place. */
const withoutNumber = (label: string | Element) => (typeof label === 'string' ? label.replace(/[\d–]/g, '') : label)

/** Each look makes the browser lay out the page: one a frame will do. */
let frame = 0
function lookSoon() { if (last) frame ||= requestAnimationFrame(() => look()) }
function look(since = performance.now()) {
  frame = 0
  const there = last && buttonAt(last)
  // What is no button, such as a loading cover, is nothing new either.
  if (!there?.matches(BUTTON)) return
  const label = labelOf(there)
  const isSame = label === last!.label || (there === last!.there && withoutNumber(label) === withoutNumber(last!.label))
  Object.assign(last!, { there, label }, !isSame && { since })
}

function begin({ pointerType, target, clientX: x, clientY: y, timeStamp: time }: PointerEvent) {
  if (pointerType === 'mouse') return forget()
  if (frame) look()
  const before = touch
  const button = buttonOf(target as Element)
  const isNear = last !== undefined && Math.hypot(x - last.x, y - last.y) < NEAR_PX
  const isWithin = (ms: number, after = -Infinity) => isNear && time - after < ms
  touch = { x, y, time, button, isRestless: isWithin(REST_MS, before?.time), isSoon: isWithin(MOMENT_MS, last?.since) }
  if (!ruleAgainst(button)) last = Object.assign(touch, { there: button, label: labelOf(button), since: time })
}
/** Where a finger scrolls or a mouse clicks, nothing is held. */
function forget() { touch = last = undefined }

/** Which rule holds the touch under way if it presses this button. A busy phone may hand on a touch that is older than what it hits. */
function ruleAgainst(button: Element) {
  if (!touch || button.closest(HANDLED)) return
  const isFinal = button.closest<HTMLElement>('[data-final]')?.dataset.final === ''
  const isUnread = touch.time < Math.max(readableAt.get(button) ?? 0, movedAt + READ_MS)
  if (isFinal && isUnread) return 'nobody can have read it yet'
  if (isFinal && touch.isRestless) return 'the thumb has to rest first'
  if (touch.isSoon && button !== last?.button) return 'another button was there just now'
}

function press(event: MouseEvent) {
  // Clicks of keyboards, readers of the screen and scripts have no `detail`.
  if (!event.detail || !touch) return
  const button = buttonOf(event.target as Element)
  // An iPhone also gives the tap to a button that the finger has just missed: what was touched is still there then.
  const isThere = [button, buttonAt(touch)].includes(touch.button)
  const rule = isThere ? ruleAgainst(button) : 'it has only just come under the finger'
  if (!rule) return void (touch.button = button)
  event.stopPropagation()
  event.preventDefault()
  if (event.type === 'click') console.debug(`Tap ignored, ${rule}:`, button)
}

export function guardTaps() {
  new MutationObserver(lookSoon).observe(document, { subtree: true, childList: true, characterData: true, attributes: true })
  // An iPhone's keyboard leaves the window as it is, and covers it.
  visualViewport!.addEventListener('resize', ({ timeStamp }) => {
    movedAt = timeStamp
    lookSoon()
  })
  addEventListener('animationend', ({ animationName, target, timeStamp, elapsedTime }) => {
    if (animationName !== 'unread') return
    readableAt.set(target!, timeStamp)
    // What could be read by now is nothing new: it came when the animation began.
    look(timeStamp - elapsedTime * 1000)
  })
  addEventListener('pointerdown', begin, true)
  addEventListener('pointercancel', forget, true)
  for (const type of ['touchstart', 'touchmove', 'touchend']) {
    addEventListener(type, event => { if (touch && ruleAgainst(touch.button)) event.stopPropagation() }, { capture: true, passive: true })
  }
  addEventListener('mousedown', press, true)
  addEventListener('click', press, true)
}
