// Pictures and videos on a page: those that the server holds, and those that still have to be sent.
import { ref } from 'vue'
import { baseImgPath } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { lazily } from '@/kit/lazy'
import { onBackKey, usePage } from '@/kit/pages'
import { type LocalFile, NotDone, Refused, Undelivered, useServer } from '@/kit/request'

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
    const { showImagePreview } = await lazily(() => import('./preview'))
    shown = showImagePreview({ images: addresses, startPosition, closeable: true, onClose: () => { shown = undefined } })
  }
}

export interface Following { picture: Picture, TYPE: number, FOREIGN_KEY: string }

/**
 * Saves a record once, then sends its files one by one; another try goes on where the last one stopped. When an answer
 * got lost on the way, the next try first asks whether the server has acted, so that nothing arrives twice. Whoever
 * leaves before all files are sent goes back by `backSteps` pages, as after a complete save.
 */
export function useSaving({ backSteps = 1 } = {}) {
  const page = usePage()
  const { post, upload } = useServer()
  /** The record is written; only files can still be missing. */
  const isSaved = ref(false)
  /** Sent without an answer: the server may have them or not. */
  const unclear = new Set<Picture | 'record'>()
  let saved: unknown
  let unsent = 0

  onBackKey(() => {
    if (isSaved.value && unsent) void leave()
    return isSaved.value && unsent > 0
  })
  async function leave() {
    if (await dialog.ask({ message: `还有 ${unsent} 个文件没有上传，离开后不会再上传`, confirm: '离开', cancel: '继续上传' })) page.goback(backSteps)
  }

  /** How many files of a kind a record holds, by all that this page knows. */
  const held = new Map<string, number>()

  async function send({ picture, TYPE, FOREIGN_KEY }: Following) {
    const options = { loading: '上传中', refused: '', undelivered: '' }
    const kind = `${TYPE} ${FOREIGN_KEY}`
    const count = async () => (await post<{ imgs: AttachedFile[] }>('app/imgfiles/listImgs', { FOREIGN_KEY, TYPE }, options)).imgs?.length ?? 0
    const before = held.get(kind) ?? await count()
    held.set(kind, before)
    if (!unclear.has(picture) || await count() <= before) await upload('app/imgfiles/add', { TYPE, FOREIGN_KEY }, { FFILE: picture }, options)
    held.set(kind, before + 1)
  }

  return {
    isSaved,

    /** Writes the record, unless an earlier try has written it; `find` looks for what a try without an answer has left. */
    async once<R>(write: () => Promise<R>, find?: () => Promise<R | undefined>): Promise<R> {
      if (unclear.has('record')) saved = await find?.()
      try {
        saved ??= await write()
      } catch (error) {
        if (error instanceof Undelivered) unclear.add('record')
        throw error
      }
      isSaved.value = true
      return saved as R
    },

    async sendFiles(files: readonly Following[]) {
      const open = files.filter(({ picture }) => !picture.id && !picture.sent)
      for (const [place, file] of open.entries()) {
        const { picture } = file
        unsent = open.length - place
        try {
          await send(file)
        } catch (error) {
          if (error instanceof Undelivered) unclear.add(picture)
          const reason = error instanceof Refused ? error.reply.message ?? '服务器没有接收文件' : error instanceof NotDone ? error.message : ''
          void dialog.tell(`${reason}\n${isSaved.value ? '内容已保存，' : ''}还有 ${unsent} 个文件没有上传。再次提交会继续上传。`)
          throw error
        }
        picture.sent = true
      }
      unsent = 0
    },
  }
}
