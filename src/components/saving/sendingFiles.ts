// Sends a record's files one by one. Another try goes on where the last one stopped.
import { dialog, loading } from '@/kit/feedback'
import type { Page } from '@/kit/pages'
import { type CallOptions, type Fields, NotDone, Refused, type Server } from '@/kit/request'
import type { AttachedFile, Following, Picture } from '../media/pictures'

/** A place on the server for the files of a record. */
export interface FileStore {
  path: string
  /** What travels beside a file's kind and record. */
  fields?: Fields
  options?: CallOptions
  /** The files of the same kind that the record holds there. */
  held: (server: Server, file: Following) => Promise<readonly AttachedFile[]>
}

const silent = { refused: '', undelivered: '' }
const attachments: FileStore = {
  path: 'app/imgfiles/add',
  held: async ({ post }, { FOREIGN_KEY, TYPE }) => (await post<{ imgs: AttachedFile[] }>('app/imgfiles/listImgs', { FOREIGN_KEY, TYPE }, silent)).imgs ?? [],
}

interface Sender {
  page: Page
  server: Server
  /** What the user reads of so many files that haven't arrived. */
  lack: (files: number) => string
}

/** Being sent. What a page gave up as it closed stays here, since nobody learns whether it arrives: rather a photo twice than none. */
const left = new Map<Picture, Following>()

export function fileSending({ page, server, lack }: Sender) {
  /** What has been sent from here, unless it was refused. */
  const tried = new Map<Picture, Following>()
  let unsent = 0

  /** A file without an answer has arrived if the record holds more files of its kind than the others account for. */
  async function hasArrived(file: Following, files: readonly Following[], store: FileStore) {
    const { picture, TYPE, FOREIGN_KEY } = file
    const others = [...files.filter(file => file.picture.id), ...tried.values(), ...left.values()]
      .filter(other => other.TYPE === TYPE && other.FOREIGN_KEY === FOREIGN_KEY && other.picture !== picture)
    return (await store.held(server, file)).length > others.length
  }

  async function sendFile(file: Following, files: readonly Following[], store: FileStore) {
    const { picture, TYPE, FOREIGN_KEY } = file
    if (!tried.has(picture) || !await hasArrived(file, files, store)) {
      tried.set(picture, file)
      left.set(picture, file)
      await server.upload(store.path, { TYPE, FOREIGN_KEY, ...store.fields }, { FFILE: picture }, { ...store.options, ...silent }).catch(error => {
        if (error instanceof Refused) tried.delete(picture)
        throw error
      }).finally(() => left.delete(picture))
    }
    picture.sent = true
    unsent -= 1
  }

  return {
    unsent: () => unsent,

    /**
     * Sends those of a record's files that the server doesn't hold yet. It has to be given all of them, those that stand there too: one
     * whose answer got lost is found by their number.
     */
    async sendFiles(files: readonly Following[], store = attachments) {
      const open = files.filter(({ picture }) => !picture.id && !picture.sent)
      unsent = open.length
      if (!unsent) return
      const done = loading('上传中', { page, holds: true })
      try {
        for (const file of open) await sendFile(file, files, store)
      } catch (error) {
        const reason = error instanceof Refused ? error.reply.message ?? '服务器没有接收文件' : error instanceof NotDone ? error.message : ''
        void dialog.tell(`${reason}\n${lack(unsent)}。再次提交会继续上传。`)
        throw error
      } finally {
        done()
      }
    },
  }
}
