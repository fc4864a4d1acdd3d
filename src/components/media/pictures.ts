// Pictures and videos on a page: those that the server holds, and those that still have to be sent.
import { ref } from 'vue'
import { baseImgPath } from '@/common/tool'
import { dialog, loading } from '@/kit/feedback'
import { lazily } from '@/kit/lazy'
import { onBackKey, usePage } from '@/kit/pages'
import { type Fields, type LocalFile, NotDone, Refused, Undelivered, useServer } from '@/kit/request'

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

/** Pictures as files of one kind that belong to the record with the id `FOREIGN_KEY`. */
export const filesOf = (FOREIGN_KEY = '', TYPE: number, pictures: readonly Picture[]): Following[] => pictures.map(picture => ({ picture, TYPE, FOREIGN_KEY }))

/** The files' own message says what is wrong. */
const silent = { refused: '', undelivered: '' }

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
  let saved: unknown
  /** What went to the server without an answer. */
  let unclear: string | undefined
  /** Files that went to the server and were not refused. */
  const gone = new Map<Picture, Following>()
  let unsent = 0
  let leaving: Promise<void> | undefined

  onBackKey(() => {
    if (unsent) leaving = leave()
    return unsent > 0
  })
  async function leave() {
    if (await dialog.ask({ message: `还有 ${unsent} 个文件没有上传，离开后不会再上传`, confirm: '离开', cancel: '继续上传' })) page.goback(backSteps)
  }

  /** A file without an answer has arrived if the record holds more files of its kind than the others account for. */
  async function hasArrived({ picture, TYPE, FOREIGN_KEY }: Following, files: readonly Following[]) {
    const others = [...files.filter(file => file.picture.id), ...gone.values()]
      .filter(other => other.TYPE === TYPE && other.FOREIGN_KEY === FOREIGN_KEY && other.picture !== picture)
    const { imgs = [] } = await post<{ imgs: AttachedFile[] }>('app/imgfiles/listImgs', { FOREIGN_KEY, TYPE }, silent)
    return imgs.length > others.length
  }

  async function send(file: Following, files: readonly Following[]) {
    const { picture, TYPE, FOREIGN_KEY } = file
    try {
      if (!gone.has(picture) || !await hasArrived(file, files)) {
        gone.set(picture, file)
        await upload('app/imgfiles/add', { TYPE, FOREIGN_KEY }, { FFILE: picture }, silent).catch(error => {
          if (error instanceof Refused) gone.delete(picture)
          throw error
        })
      }
    } catch (error) {
      const reason = error instanceof Refused ? error.reply.message ?? '服务器没有接收文件' : error instanceof NotDone ? error.message : ''
      void dialog.tell(`${reason}\n${isSaved.value ? '内容已保存，' : ''}还有 ${unsent} 个文件没有上传。再次提交会继续上传。`)
      throw error
    }
    picture.sent = true
  }

  return {
    isSaved,

    /**
     * Writes the record, unless an earlier try has written it; `find` looks for what a try without an answer has left.
     * `fields` are given where a record that is found can't be changed any more.
     */
    async once<R>(write: () => Promise<R>, find: () => Promise<R | undefined>, fields?: Fields): Promise<R> {
      if (isSaved.value) return saved as R
      const text = JSON.stringify(fields ?? '')
      saved = unclear === undefined ? undefined : await find()
      if (saved === undefined) {
        saved = await write().catch(error => {
          if (error instanceof Undelivered) unclear = text
          throw error
        })
      } else if (unclear !== text) {
        await dialog.tell('上一次提交已经生效，之后修改的内容没有保存')
      }
      isSaved.value = true
      return saved as R
    },

    /** Sends those of a record's files that the server doesn't hold yet. */
    async sendFiles(files: readonly Following[]) {
      const open = files.filter(({ picture }) => !picture.id && !picture.sent)
      unsent = open.length
      if (!unsent) return
      const done = loading('上传中', { page, holds: true })
      const wasWorking = page.working
      // Meanwhile the back key asks about the files; the next one waits for the answer.
      page.working = false
      try {
        for (const file of open) {
          await send(file, files)
          await leaving
          unsent -= 1
        }
      } finally {
        page.working = wasWorking
        done()
      }
    },
  }
}
