// A thumb often taps twice, and hits what it hasn't seen yet. A tap isn't meant for what has only just come under the finger: a page,
// a layer or question, a record that has loaded, a button that the keyboard has lifted, or the next of several that are taken out
// one by one (`data-once`). What can be taken back rests for a moment only; what can't, until the thumb has rested too.
import { EDGE } from './phone/backKey'

/** Buttons at a page's foot write, answers decide, and what is taken out is gone. */
const FINAL = '.page-foot, [role=alertdialog], [data-once]'

/** How near a touch is meant for the same place. */
const NEAR_PX = 40
/** How long nobody has seen yet what comes under his finger, and read a question. */
const UNSEEN_MS = 350
const UNREAD_MS = 300
/** How long a final button waits after it has come, and after any other touch. */
const REST_MS = 500
/** Who goes back several pages, or adds several rows, taps on purpose: the same button again waits no longer than that. */
const AGAIN_MS = 250
/** How long taps in a row hold at most what can be taken back. */
const BURST_MS = 800
const AT_ONCE_MS = 100

/** Its time is when the finger came down. */
interface Touch { x: number, y: number, time: number, layer: Element | null, control: Element | null, name: string, height: number }

/** The last touch that counted. */
let last: Touch | undefined
/** When a finger last came down, and when it last moved at all: also where that didn't count. */
let touched = -Infinity
let moved = -Infinity
/** The layer in which the touch under way began; "none" if it doesn't count. A mouse hits what its user sees. */
let began: Element | null | 'none' | undefined
let isFromEdge = false

/** Pages, layers and questions stand side by side: in their page, in the app or in the body. */
const layerOf = ({ target }: Event) => (target as Element).closest('main > *, #app > *, body > *')

const isNear = ({ x, y }: Touch) => last !== undefined && Math.hypot(x - last.x, y - last.y) < NEAR_PX

const isAgain = ({ name }: Touch) => name !== '' && name === last?.name

function isSecondTap(touch: Touch, isFinal: boolean) {
  if (!last || !isNear(touch)) return false
  const { layer, control, height, time } = touch
  const isElsewhere = layer !== last.layer || (height !== last.height && control !== last.control)
  if (!isElsewhere && !control?.closest('[data-once]')) return false
  if (isFinal) return isAgain(touch) ? time - moved < AGAIN_MS : time - touched < REST_MS
  return time - touched < AGAIN_MS && time - last.time < BURST_MS
}

/** Notes that something has come, or is seen again. */
export function comesNow(element: HTMLElement) { element.dataset.since = String(performance.now()) }

/** Notes it where its record or list had to be waited for. What a touch changes at once, its user expects. */
export function comesLate(element: HTMLElement) {
  if (performance.now() - moved > AT_ONCE_MS) comesNow(element)
}

/** When the newest came of all that the target stands on. */
function cameAt(target: Element | null): number {
  const late = target?.closest<HTMLElement>('[data-since]')
  return late ? Math.max(Number(late.dataset.since), cameAt(late.parentElement)) : -Infinity
}

/** Whether what is touched came too short a time ago. The touch may even be older than it. */
function isUnseen(touch: Touch, target: Element, isFinal: boolean) {
  const came = cameAt(target)
  const isWithin = (patience: number) => Math.abs(touch.time - came) < patience
  if (target.closest('[role=alertdialog]') && isWithin(UNREAD_MS)) return true
  if (target.closest('.nav-bar')) {
    // The way back stands on every page: who has taken it goes on with it, and it waits where the page above has closed by itself.
    if (isAgain(touch)) return false
    if (came - moved > UNSEEN_MS && isWithin(UNREAD_MS)) return true
  }
  return isNear(touch) && isWithin(isFinal ? REST_MS : UNSEEN_MS)
}

function begin(event: PointerEvent) {
  began = undefined
  if (event.pointerType === 'mouse') return
  const target = event.target as Element
  const control = target.closest('button, a, label')
  const touch = {
    // On a busy phone an event is handled late, but knows when it was.
    x: event.clientX, y: event.clientY, time: event.timeStamp, layer: layerOf(event), height: innerHeight,
    control, name: control?.ariaLabel ?? control?.textContent ?? '',
  }
  // What is written or turned presses nothing.
  const presses = !target.closest('canvas, .van-picker-column')
  const isFinal = target.closest(FINAL) !== null
  began = presses && (isSecondTap(touch, isFinal) || isUnseen(touch, target, isFinal)) ? 'none' : touch.layer
  if (began !== 'none') last = touch
  touched = moved = touch.time
  isFromEdge = touch.x < EDGE
}

const end = ({ timeStamp }: PointerEvent) => { if (began !== undefined) moved = timeStamp }

/** Also true where something has opened while the finger was down: the click would go there. */
const isAstray = (event: Event) => began !== undefined && layerOf(event) !== began

export function guardTaps() {
  addEventListener('pointerdown', begin, true)
  addEventListener('pointerup', end, true)
  for (const type of ['pointerdown', 'touchstart', 'touchmove', 'touchend']) {
    // A swipe from the edge leads back, however soon after another one.
    addEventListener(type, event => { if (isAstray(event) && !isFromEdge) event.stopPropagation() }, { capture: true, passive: true })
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
