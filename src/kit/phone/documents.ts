// Shows documents in the phone's own viewer; a browser saves them.
import { registerPlugin } from '@capacitor/core'
import { platform } from './device'
import { download } from './download'

interface Documents { open: (document: { address: string, name: string }) => Promise<void> }
const Documents = registerPlugin<Documents>('Documents')

/** A viewer tells the kind of a document by the ending, which a title may lack. */
function fileName(title: string, path: string): string {
  const name = title.replace(/[/\\:*?"<>|]/g, ' ').slice(0, 60)
  const ending = /\.\w+$/.exec(path)?.[0] ?? ''
  return name.toLowerCase().endsWith(ending.toLowerCase()) ? name : name + ending
}

async function save(address: string, name: string) {
  const href = URL.createObjectURL(new Blob([await download(address)]))
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}

/** Rejects when the document can't be fetched or the phone has no app for it. */
export async function openDocument(address: string, title: string): Promise<void> {
  const { protocol, href, pathname } = new URL(address, location.href)
  if (!['http:', 'https:'].includes(protocol)) throw new Error(`not opened: ${protocol}`)
  const name = fileName(title, pathname)
  await (platform === 'web' ? save(href, name) : Documents.open({ address: href, name }))
}
