// Reads QR and bar codes.
import { lazily } from '@/kit/lazy'
import { cover } from '../cover'

const view = () => import('./ScannerView.vue')

/** The code's text; undefined when the user cancels. */
export async function scan(): Promise<string | undefined> {
  return cover<string>((await lazily(view)).default)
}
