// A thumb often taps twice. The second tap isn't meant for what the first has brought under it: a page, layer or question, a button
// that the keyboard has lifted, or the next of several that are taken out one by one (`data-once`).

/** How soon after another touch, and how near, a touch belongs to it. */
const SOON_MS = 400
const NEAR_PX = 40
/** Nobody answers a question that has only just appeared. */
const UNREAD_MS = 300

/** Its time is that of the finger's last move, down or up. */
interface Touch { x: number, y: number, time: number, layer: Element | null, control: Element | null, height: number }

/** The last touch that counted. */
let last: Touch | undefined
/** The layer in which the touch under way began; "none" if it doesn't count. A mouse hits what its user sees. */
let began: Element | null | 'none' | undefined

/** Pages, layers and questions stand side by side: in their page, in the app or in the body. */
const layerOf = ({ target }: Event) => (target as Element).closest('main > *, #app > *, body > *')

function isSecondTap({ layer, control, height, x, y, time }: Touch) {
  if (!last || time - last.time >= SOON_MS || Math.hypot(x - last.x, y - last.y) >= NEAR_PX) return false
  return layer !== last.layer || (height !== last.height && control !== last.control) || Boolean(control?.closest('[data-once]'))
}

/** A touch may even be older than the question that it hits. */
const isUnread = (target: Element, time: number) =>
  Math.abs(time - Number(target.closest<HTMLElement>('[data-since]')?.dataset.since ?? -Infinity)) < UNREAD_MS

function begin(event: PointerEvent) {
  began = undefined
  if (event.pointerType === 'mouse') return
  // On a busy phone an event is handled late, but knows when it was.
  const target = event.target as Element
  const touch = {
    x: event.clientX, y: event.clientY, time: event.timeStamp, layer: layerOf(event), control: target.closest('button, a, label'), height: innerHeight,
  }
  began = isSecondTap(touch) || isUnread(target, touch.time) ? 'none' : touch.layer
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
