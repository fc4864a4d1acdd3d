// Connects the phone's back key, and the swipe from the left edge of an iPhone, to the page stack.
import { platform } from './device'

/** How near to the screen's left edge a swipe back begins. */
const EDGE = 24
const SWIPE = 70

function onEdgeSwipe(act: () => void) {
  let start: Touch | undefined
  // Each swipe counts, also where the screen below takes no second touch yet.
  addEventListener('touchstart', ({ touches }) => {
    start = touches.length === 1 && touches[0] && touches[0].clientX < EDGE ? touches[0] : undefined
  }, { capture: true, passive: true })
  addEventListener('touchend', ({ changedTouches: [end] }) => {
    if (!start || !end) return
    const across = end.clientX - start.clientX
    if (across > SWIPE && across > 2 * Math.abs(end.clientY - start.clientY)) act()
    start = undefined
  }, { capture: true, passive: true })
}

/** In a browser the history does it. */
export async function onBackKey(act: () => void): Promise<void> {
  if (platform === 'ios') onEdgeSwipe(act)
  if (platform !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', act)
}
