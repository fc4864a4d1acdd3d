// Pictures and videos on a page: those that the server holds, and those that still have to be sent.
import { baseImgPath } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { onBackKey } from '@/kit/pages'
import { type LocalFile, NotDone, Refused, useServer } from '@/kit/request'

/** An empty id marks a file on the phone. */
export interface Picture extends LocalFile {
  id: string
  /** The server has taken the file already; a second try leaves it out. */
  sent?: boolean
}

/** A row of the server's attached files. */
export interface AttachedFile { IMGFILES_ID: string, FILEPATH: string }

export const storedAddress = (path = '') => (path ? encodeURI(baseImgPath + path) : '')
export const storedPicture = ({ IMGFILES_ID: id, FILEPATH }: AttachedFile): Picture => ({ id, filePath: storedAddress(FILEPATH), name: FILEPATH })

/** Shows pictures over the whole screen, from the tapped one on. The back key closes them. */
export function usePreview() {
  let shown: { close: () => void } | undefined
  onBackKey(() => {
    const wasShown = Boolean(shown)
    shown?.close()
    return wasShown
  })
  return async function preview(addresses: string[], startPosition = 0) {
    const { showImagePreview } = await import('./preview')
    shown = showImagePreview({ images: addresses, startPosition, closeable: true, onClose: () => { shown = undefined } })
  }
}

export interface Following { picture: Picture, TYPE: number, FOREIGN_KEY: string }

/** Saves a record once, then sends its files one by one; another try goes on where the last one stopped. */
export function useSaving() {
  const { upload } = useServer()
  let saved: unknown

  return {
    /** Writes the record, unless an earlier try has written it. */
    async once<R>(write: () => Promise<R>): Promise<R> {
      saved ??= await write()
      return saved as R
    },

    async sendFiles(files: readonly Following[]) {
      const open = files.filter(({ picture }) => !picture.id && !picture.sent)
      for (const [place, { picture, TYPE, FOREIGN_KEY }] of open.entries()) {
        try {
          await upload('app/imgfiles/add', { TYPE, FOREIGN_KEY }, { FFILE: picture }, { loading: '上传中', refused: '', undelivered: '' })
        } catch (error) {
          const reason = error instanceof Refused ? error.reply.message ?? '服务器没有接收文件' : error instanceof NotDone ? error.message : ''
          void dialog.tell(`${reason}\n内容已保存，还有 ${open.length - place} 个文件没有上传。再次提交会继续上传。`)
          throw error
        }
        picture.sent = true
      }
    },
  }
}
