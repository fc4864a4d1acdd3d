// A thumb often taps twice. The second tap isn't meant for what the first has brought under it: a page, layer or question, a button
// that the keyboard has lifted, or the next of several that are taken out one by one (`data-once`).

/** How soon after another touch, and how near, a touch belongs to it. */
const SOON_MS = 400
const NEAR_PX = 40
/** Who goes back several pages, or adds several rows, taps on purpose: the same button again waits no longer than that. */
const AGAIN_MS = 250
/** Nobody has seen yet what has only just come under his finger, or read a question that has only just appeared. */
const UNSEEN_MS = 500
const UNREAD_MS = 300
const AT_ONCE_MS = 100

/** Its time is that of the finger's last move, down or up. */
interface Touch { x: number, y: number, time: number, layer: Element | null, control: Element | null, name: string, height: number }

/** The last touch that counted. */
let last: Touch | undefined
/** The layer in which the touch under way began; "none" if it doesn't count. A mouse hits what its user sees. */
let began: Element | null | 'none' | undefined

/** Pages, layers and questions stand side by side: in their page, in the app or in the body. */
const layerOf = ({ target }: Event) => (target as Element).closest('main > *, #app > *, body > *')

const isNear = ({ x, y }: Touch) => last !== undefined && Math.hypot(x - last.x, y - last.y) < NEAR_PX

function isSecondTap(touch: Touch) {
  if (!last || !isNear(touch)) return false
  const { layer, control, name, height, time } = touch
  if (time - last.time >= (name && name === last.name ? AGAIN_MS : SOON_MS)) return false
  return layer !== last.layer || (height !== last.height && control !== last.control) || Boolean(control?.closest('[data-once]'))
}

/** Notes that something has come, or is seen again. */
export function comesNow(element: HTMLElement) { element.dataset.since = String(performance.now()) }

/** Notes it where its record or list had to be waited for. What a touch changes at once, its user expects. */
export function comesLate(element: HTMLElement) {
  if (!last || performance.now() - last.time > AT_ONCE_MS) comesNow(element)
}

/** When the newest came of all that the target stands on. */
function cameAt(target: Element | null): number {
  const late = target?.closest<HTMLElement>('[data-since]')
  return late ? Math.max(Number(late.dataset.since), cameAt(late.parentElement)) : -Infinity
}

function isTooEarly(touch: Touch, target: Element) {
  const came = cameAt(target)
  // A touch may even be older than what it hits.
  const isWithin = (patience: number) => Math.abs(touch.time - came) < patience
  if (target.closest('[role=alertdialog]') && isWithin(UNREAD_MS)) return true
  // The way back stands on every page: it waits only where the page above has closed by itself.
  if (target.closest('header')) return last !== undefined && came - last.time > SOON_MS && isWithin(UNREAD_MS)
  return isNear(touch) && isWithin(UNSEEN_MS)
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
  began = presses && (isSecondTap(touch) || isTooEarly(touch, target)) ? 'none' : touch.layer
  if (began !== 'none') last = touch
  // An impatient thumb taps more than twice.
  else if (last) last.time = touch.time
}

const end = ({ timeStamp }: PointerEvent) => { if (last && (began === 'none' || last.layer === began)) last.time = timeStamp }

/** Also true where something has opened while the finger was down: the click would go there. */
const isAstray = (event: Event) => began !== undefined && layerOf(event) !== began

export function guardTaps() {
  addEventListener('pointerdown', begin, true)
  addEventListener('pointerup', end, true)
  for (const type of ['pointerdown', 'touchstart', 'touchmove', 'touchend']) {
    addEventListener(type, event => { if (isAstray(event)) event.stopPropagation() }, { capture: true, passive: true })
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
