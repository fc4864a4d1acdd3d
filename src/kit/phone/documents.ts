// Shows documents in the phone's own viewer; a browser saves them.
import { CapacitorHttp } from '@capacitor/core'
import { platform } from './device'

const TIMEOUT = 30_000

async function save(address: string, name: string) {
  const reply = await fetch(address)
  if (!reply.ok) throw new Error(`not fetched: ${reply.status}`)
  const href = URL.createObjectURL(await reply.blob())
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}

async function view(address: string) {
  // The viewer would show the server's error page as if it were the document.
  const { status } = await CapacitorHttp.request({ url: address, method: 'HEAD', connectTimeout: TIMEOUT, readTimeout: TIMEOUT })
  // Some servers don't answer this question, but do have the document.
  if (status >= 400 && ![405, 501].includes(status)) throw new Error(`not there: ${status}`)
  const { FileViewer } = await import('@capacitor/file-viewer')
  await FileViewer.openDocumentFromUrl({ url: address })
}

/** Rejects when the document can't be fetched or the phone has no app for it. */
export async function openDocument(address: string, name: string): Promise<void> {
  const { protocol, href } = new URL(address, location.href)
  if (!['http:', 'https:'].includes(protocol)) throw new Error(`not opened: ${protocol}`)
  await (platform === 'web' ? save(href, name) : view(href))
}
