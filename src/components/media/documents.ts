// Stored documents: shown in the phone's own viewer, or handed to another app.
import { loading, toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { openOutside } from '@/kit/phone/device'
import { openDocument } from '@/kit/phone/documents'
import { storedAddress } from './pictures'

export interface StoredDocument { name: string, path: string }

/** Fetches a document and shows it; false when that fails, which has then been told. */
export function useViewer() {
  const page = usePage()
  return async function view({ name, path }: StoredDocument): Promise<boolean> {
    const done = loading('加载中...', { page, holds: true })
    try {
      await openDocument(storedAddress(path), name)
      return true
    } catch (error) {
      console.error(error)
      if (!page.closed) toast('下载失败')
      return false
    } finally {
      done()
    }
  }
}

export async function openStored(path: string) {
  if (!await openOutside(new URL(storedAddress(path), location.href).href)) toast('附件无法打开', 2000)
}
