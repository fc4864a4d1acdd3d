// Reads QR and bar codes.
import { cover } from '../cover'

/** The code's text; undefined when the user cancels. */
export async function scan(): Promise<string | undefined> {
  return cover<string>((await import('./ScannerView.vue')).default)
}
