// Shows documents in the phone's own viewer.
import { platform } from './device'

/** Rejects when the document can't be fetched or the phone has no app for it. */
export async function openDocument(address: string, name: string): Promise<void> {
  const { protocol, href } = new URL(address, location.href)
  if (!['http:', 'https:'].includes(protocol)) throw new Error(`not opened: ${protocol}`)
  if (platform === 'web') {
    Object.assign(document.createElement('a'), { href, download: name, target: '_blank', rel: 'noopener' }).click()
    return
  }
  const { FileViewer } = await import('@capacitor/file-viewer')
  await FileViewer.openDocumentFromUrl({ url: href })
}
