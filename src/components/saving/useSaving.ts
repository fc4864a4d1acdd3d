// Saves what a page has gathered: a record once, then its files one by one, then back to a page that shows it anew.
// Another try goes on where the last one stopped, and first looks on the server for what that one has left. What has been
// submitted comes to its end though the user leaves the page meanwhile.
import { ref } from 'vue'
import { dialog, loading, toast } from '@/kit/feedback'
import { onBackKey, openPages, type Page, usePage } from '@/kit/pages'
import { type CallOptions, type Fields, type LocalFile, NotDone, Refused, type Reply, type Server, tell, Undelivered, useServer } from '@/kit/request'
import type { AttachedFile, Following, Picture } from '../media/pictures'

export interface Write {
  path: string
  fields: Fields
  /** With files, the write is an upload. */
  files?: Record<string, LocalFile>
  options?: CallOptions
}

/** A place on the server for the files of a record. */
interface FileStore {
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

/** What a write says, to tell whether the user has changed something since. A drawing or photo made anew is a change too. */
const contentOf = ({ fields, files }: Write) => JSON.stringify({ fields, files })

/** Whether a row of the server's says what was sent, as far as it holds the same fields: a list rarely holds them all. */
export function saysTheSame(row: Fields, sent: Fields): boolean {
  const shared = Object.keys(sent).filter(field => field in row)
  return shared.length > 0 && shared.every(field => String(row[field] ?? '') === String(sent[field] ?? ''))
}

/** Lists the records on the server that can't be told from the one that was sent. */
type Alike = (server: Server, sent: Fields) => Promise<readonly (string | undefined)[]>
interface Adding {
  /** Sees the answer, for what it holds beside the id. One that got lost is never seen. */
  read?: (reply: Reply<Fields>) => void
  /** Writes what the user has changed since an earlier try, if it still can. */
  mend?: (id: string) => Write | undefined
}
interface Naming {
  /** The new id in the answer, where files or a later write need it. */
  idOf: (reply: Reply<{ pd: Fields }>) => unknown
}

/** How a page ends that has saved everything. */
export interface Ending {
  /** Pages to go back. */
  backSteps?: number
  /** What the user reads, if anything, and for how long. */
  text?: string | (() => string)
  ms?: number
  tick?: boolean
  /** The page below shows the text; otherwise it follows after that time. */
  atOnce?: boolean
  /** What the user reads of files that haven't arrived. */
  lack?: (files: number) => string
}

export function useSaving({
  backSteps = 1, text = '提交成功', ms = 1500, tick = false, atOnce = false, lack = files => `还有 ${files} 个文件没有上传`,
}: Ending = {}) {
  const page = usePage()
  const server = useServer({ outlives: true })
  /** The record is written; only files can still be missing. */
  const isSaved = ref(false)
  let saved: unknown
  /** What the last try has sent, and what the server is known to hold. */
  let sent: string | undefined
  let held: string | undefined
  /** Ids that the server held before the first try. */
  let before: Set<unknown> | undefined
  /** Files that went to the server and were not refused. */
  const gone = new Map<Picture, Following>()
  let unsent = 0
  let hasEnded = false

  onBackKey(() => {
    // Who doesn't wait until the success has been shown arrives no differently.
    if (hasEnded) page.goback(backSteps)
    else if (unsent) void leave()
    return hasEnded || unsent > 0
  })
  async function leave() {
    if (await dialog.ask({ message: `${lack(unsent)}，离开后不会再上传`, confirm: '离开', cancel: '继续上传' })) page.goback(backSteps)
  }

  /** On a page that has closed there is no button to try again with: a question stands in its place. */
  async function insist<T>(step: () => Promise<T>, lack: () => string): Promise<T> {
    for (;;) {
      try {
        return await step()
      } catch (error) {
        if (!page.closed || !(error instanceof NotDone)) throw error
        const reason = error instanceof Refused ? error.reply.message ?? '' : error.message
        if (!await dialog.ask({ title: page.title, message: `${lack()}\n${reason}`.trim(), confirm: '重新提交', cancel: '放弃' })) throw error
      }
    }
  }

  function send<R>({ path, fields, files, options }: Write): Promise<Reply<R>> {
    const shown = { loading: '请稍候', ...options }
    return files ? server.upload<R>(path, fields, files, shown) : server.write<R>(path, fields, shown)
  }

  /** Writes the record, unless that has been done; from the second try on, `find` looks whether it has. */
  async function once<T>(asked: Write, write: () => Promise<T>, find: () => Promise<T | undefined>, prepare?: () => Promise<void>): Promise<T> {
    if (isSaved.value) return saved as T
    const own = contentOf(asked)
    saved = await insist(async () => {
      if (sent === undefined) await prepare?.()
      const found = sent === undefined ? undefined : await find()
      if (found !== undefined) {
        held = sent
        return found
      }
      sent = own
      const written = await write()
      held = own
      return written
    }, () => '没有提交成功')
    isSaved.value = true
    page.inputs.forEach(input => input.settle())
    return saved as T
  }

  /** A file without an answer has arrived if the record holds more files of its kind than the others account for. */
  async function hasArrived(file: Following, files: readonly Following[], store: FileStore) {
    const { picture, TYPE, FOREIGN_KEY } = file
    const others = [...files.filter(file => file.picture.id), ...gone.values()]
      .filter(other => other.TYPE === TYPE && other.FOREIGN_KEY === FOREIGN_KEY && other.picture !== picture)
    return (await store.held(server, file)).length > others.length
  }

  async function sendFile(file: Following, files: readonly Following[], store: FileStore) {
    const { picture, TYPE, FOREIGN_KEY } = file
    if (!gone.has(picture) || !await hasArrived(file, files, store)) {
      gone.set(picture, file)
      await server.upload(store.path, { TYPE, FOREIGN_KEY, ...store.fields }, { FFILE: picture }, { ...store.options, ...silent }).catch(error => {
        if (error instanceof Refused) gone.delete(picture)
        throw error
      })
    }
    picture.sent = true
    unsent -= 1
  }

  /** Adds a record, and gives its id if `idOf` finds it. Of those alike, only one that is new since the first try is what that one has left. */
  async function add(write: Write, alike: Alike, more: Adding & Naming): Promise<string>
  async function add(write: Write, alike: Alike, more?: Adding): Promise<void>
  async function add(write: Write, alike: Alike, { idOf, read, mend }: Adding & Partial<Naming> = {}): Promise<string | void> {
    const find = async () => (await alike(server, (JSON.parse(sent!) as Write).fields)).find(id => id && !before?.has(id))
    const id = await once<string>(write, async () => {
      const reply = await send<Fields & { pd: Fields }>(write)
      read?.(reply)
      const id = idOf ? idOf(reply) || await find() : ''
      if (id === undefined) {
        const failure = new Undelivered('服务器没有确认收到，请稍后再试')
        if (!page.closed) tell(failure)
        throw failure
      }
      return String(id)
    }, find, async () => { before = new Set(await alike(server, write.fields)) })
    if (held !== contentOf(write)) {
      const mending = mend?.(id)
      if (mending) await insist(() => send(mending), () => '修改的内容没有保存')
      else await dialog.tell('上一次提交已经生效，之后修改的内容没有保存')
      held = contentOf(write)
    }
    return id
  }

  const missingFiles = () => `${isSaved.value ? '内容已保存，' : ''}${lack(unsent)}`

  async function end(below?: Page) {
    hasEnded = true
    page.working = false
    const told = typeof text === 'function' ? text() : text
    if (told) toast(page.closed ? `${page.title}：${told}` : told, ms, { success: tick })
    // Who has left before sees it come.
    if (page.closed) return below?.mark()
    if (atOnce) return page.goback(backSteps)
    // The button that saved stays held until the page has gone.
    await new Promise<void>(resolve => page.after(ms, () => resolve(page.goback(backSteps))))
  }

  return {
    isSaved,
    add,

    /** Changes a record. `taken` reads from the server whether an earlier try has done so, and gives what its answer would have held. */
    async change<R = unknown>(write: Write, taken: (server: Server) => Promise<Reply<R> | undefined>): Promise<Reply<R>> {
      const reply = await once(write, () => send<R>(write), () => taken(server))
      if (held !== contentOf(write)) {
        held = contentOf(write)
        await dialog.tell('上一次提交已经生效，之后修改的内容没有保存')
      }
      return reply
    },

    /** Writes a record that stands on the server already, as often as it changes: the last one counts. */
    async put(write: Write) {
      const own = contentOf(write)
      if (held !== own) await insist(() => send(write), () => '没有提交成功')
      held = own
      isSaved.value = true
      page.inputs.forEach(input => input.settle())
    },

    /** Sends something ahead that the record will name. */
    ahead: <R>(write: Write): Promise<Reply<R>> => insist(() => send<R>(write), () => '没有提交成功'),

    /** Sends those of a record's files that the server doesn't hold yet. */
    async sendFiles(files: readonly Following[], store = attachments) {
      const open = files.filter(({ picture }) => !picture.id && !picture.sent)
      unsent = open.length
      if (!unsent) return
      const done = loading('上传中', { page, holds: true })
      try {
        for (const file of open) await insist(() => sendFile(file, files, store), missingFiles)
      } catch (error) {
        const reason = error instanceof Refused ? error.reply.message ?? '服务器没有接收文件' : error instanceof NotDone ? error.message : ''
        if (!page.closed) void dialog.tell(`${reason}\n${missingFiles()}。再次提交会继续上传。`)
        throw error
      } finally {
        done()
      }
    },

    /** Runs a submission to its end, also when its page closes meanwhile, and then leaves the page. */
    async submit(work: () => Promise<unknown>) {
      const below = openPages[openPages.indexOf(page) - backSteps]
      page.outlived = () => page.goback(backSteps)
      try {
        await work()
      } finally {
        page.outlived = undefined
      }
      await end(below)
    },
  }
}
/** What a form hands to its own `save`; it submits by itself. */
export type Saving = Omit<ReturnType<typeof useSaving>, 'submit'>
