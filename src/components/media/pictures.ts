// Pictures and videos on a page: those that the server holds, and those that still have to be sent.
import { baseImgPath } from '@/common/tool'
import { lazily } from '@/kit/lazy'
import { onBackKey } from '@/kit/pages'
import type { LocalFile } from '@/kit/request'
import { useLatest } from '../frame/useLatest'

/** Which record a file belongs to, and which of its kinds of file it is. */
export interface FilePlace { TYPE: number, FOREIGN_KEY: string }

/** An empty id marks a file on the phone. */
export interface Picture extends LocalFile {
  id: string
  /** Where the server holds it. */
  place?: FilePlace
  /** The server has taken the file already; a second try leaves it out. */
  sent?: boolean
}

/** A row of the server's attached files. */
export interface AttachedFile { IMGFILES_ID: string, FILEPATH: string }

/** Plants number their equipment: a name like "1#反应釜.pdf" is one name, not a name and a mark. */
export const storedAddress = (path = '') => (path ? encodeURI(baseImgPath + path).replace(/[#?]/g, encodeURIComponent) : '')

/** Stored files as pictures of a page; where they can be removed, `place` says whose they are. */
export const storedPictures = (files: readonly AttachedFile[], place?: FilePlace): Picture[] =>
  files.map(({ IMGFILES_ID: id, FILEPATH }) => ({ id, filePath: storedAddress(FILEPATH), name: FILEPATH, place }))

export interface Following extends FilePlace { picture: Picture }

/** Pictures as files of one kind that belong to the record with the id `FOREIGN_KEY`. */
export const filesOf = (FOREIGN_KEY = '', TYPE: number, pictures: readonly Picture[]): Following[] => pictures.map(picture => ({ picture, TYPE, FOREIGN_KEY }))

/** Lets a double tap choose once. Not every phone tells when its chooser was cancelled, so the time alone decides. */
export function useFirstTap() {
  let last = 0
  return () => {
    if (Date.now() - last < 500) return false
    last = Date.now()
    return true
  }
}

const enlarged = () => import('./preview')

/** Shows pictures over the whole screen, from the tapped one on. The back key closes them. */
export function usePreview() {
  let shown: { close: () => void } | undefined
  onBackKey(() => {
    const wasShown = Boolean(shown)
    shown?.close()
    return wasShown
  })
  const latest = useLatest()
  return async function preview(addresses: string[], startPosition = 0) {
    const isLatest = latest()
    const { showImagePreview } = await lazily(enlarged)
    if (!isLatest()) return
    shown = showImagePreview({ images: addresses, startPosition, closeable: true, onClose: () => { shown = undefined } })
  }
}
