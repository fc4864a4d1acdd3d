// Fetches a stored file into the app. The packaged app's pages stand on another origin than the file host, which a web view's
// own request may not cross; there the phone's network layer takes it.
import { CapacitorHttp } from '@capacitor/core'
import { platform } from './device'

const TIMEOUT = 60_000

/** Rejects when the file isn't there or doesn't arrive. */
export async function download(address: string): Promise<Uint8Array<ArrayBuffer>> {
  if (platform === 'web') {
    const reply = await fetch(address)
    if (!reply.ok) throw new Error(`not fetched: ${reply.status}`)
    return new Uint8Array(await reply.arrayBuffer())
  }
  const { status, data } = await CapacitorHttp.request({ url: address, method: 'GET', responseType: 'arraybuffer', connectTimeout: TIMEOUT, readTimeout: TIMEOUT })
  if (status >= 400) throw new Error(`not fetched: ${status}`)
  // The bridge carries text alone.
  return Uint8Array.from(atob(data as string), letter => letter.charCodeAt(0))
}
