// Saves what a page has gathered: a record once, then its files one by one, then back to a page that shows it anew.
// Another try goes on where the last one stopped, and first looks on the server for what that one has left. What has been
// submitted comes to its end though the user leaves the page meanwhile.
import { ref } from 'vue'
import { dialog, toast } from '@/kit/feedback'
import { onBackKey, openPages, type Page, usePage } from '@/kit/pages'
import { type CallOptions, type Fields, type LocalFile, NotDone, Refused, type Reply, type Server, tell, Undelivered, useServer } from '@/kit/request'
import { underway } from '@/kit/underway'
import { insistOn } from './insist'
import { fileSending } from './sendingFiles'

export interface Write {
  path: string
  fields: Fields
  /** With files, the write is an upload. */
  files?: Record<string, LocalFile>
  options?: CallOptions
}

/** What a write says, to tell whether the user has changed something since. A drawing or photo made anew is a change too. */
const contentOf = ({ fields, files }: Write) => JSON.stringify({ fields, files })

/** Lists the records on the server that can't be told from the one that was sent. */
type Alike = (server: Server, sent: Fields) => Promise<readonly (string | undefined)[]>
interface Adding {
  /** Sees the answer, for what it holds beside the id. One that got lost is never seen. */
  read?: (reply: Reply<Fields>) => void
  /** Brings the record that an earlier try has left to what the form says by now, if that can still be done. */
  mend?: (id: string) => Promise<unknown> | undefined
  /** Sees the record that a try without an answer has left. It counts, unless this throws. */
  found?: (id: string) => Promise<unknown>
}
interface Naming {
  /** The new id in the answer, where files or a later write need it. */
  idOf: (reply: Reply<{ pd: Fields }>) => unknown
}

interface Changing<R> {
  /** Finds the new id in the answer, where files need it. An answer without it counts as lost. */
  idOf?: (reply: Reply<R>) => unknown
  /** Runs before a write that nobody waits for yet, and may stop it: what is written is made after it. */
  first?: () => Promise<unknown>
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
  const insist = insistOn(page)
  /** The record is written; only files can still be missing. */
  const isSaved = ref(false)
  let saved: unknown
  /** What the last try has sent, as long as nobody knows what has come of it. */
  let unanswered: string | undefined
  /** What the server is known to hold. */
  let held: string | undefined
  /** Ids of records alike that the server held before the try. */
  let before: Set<unknown> | undefined
  /** The record that a try without an answer has left, once it has been found. */
  let left: string | undefined
  let hasEnded = false

  /** The fields of the try that nobody has answered. */
  const sent = () => (JSON.parse(unanswered!) as Write).fields

  const { unsent, sendFiles } = fileSending({ page, server, insist, lack: files => `${isSaved.value ? '内容已保存，' : ''}${lack(files)}` })

  onBackKey(() => {
    // Who doesn't wait until the success has been shown arrives no differently.
    if (hasEnded) page.goback(backSteps)
    else if (unsent()) void leave()
    return hasEnded || unsent() > 0
  })
  async function leave() {
    if (await dialog.ask({ message: `${lack(unsent())}，离开后不会再上传`, confirm: '离开', cancel: '继续上传' })) page.goback(backSteps)
  }

  function send<R>({ path, fields, files, options }: Write): Promise<Reply<R>> {
    const shown = { loading: '请稍候', ...options }
    page.hasWritten = page.isUnsure = true
    const answer = files ? server.upload<R>(path, fields, files, shown) : server.write<R>(path, fields, shown)
    return answer.catch((error: unknown) => {
      if (error instanceof Refused) page.isUnsure = left !== undefined
      throw error
    })
  }

  /** The server holds this write. */
  function keep(content: string) {
    held = content
    isSaved.value = true
    page.isUnsure = false
    page.inputs.forEach(input => input.settle(content))
  }

  /**
   * Writes the record, unless that has been done. After a try without an answer, `find` looks whether it has. A refusal is an
   * answer: what stands on the server after it is somebody else's work.
   */
  async function once<T>(make: () => Write, write: (made: Write) => Promise<T>, find: () => Promise<T | undefined>, first?: () => Promise<unknown>): Promise<T> {
    if (isSaved.value) return saved as T
    saved = await insist(async () => {
      const found = unanswered === undefined ? undefined : await find()
      if (found !== undefined) return found
      await first?.()
      const made = make()
      unanswered = contentOf(made)
      return write(made).catch((error: unknown) => {
        if (error instanceof Refused) unanswered = undefined
        throw error
      })
    }, () => '没有提交成功')
    keep(unanswered!)
    return saved as T
  }

  /** What the server must have for the submission to go on. */
  function confirmed<T>(found: T | undefined): T {
    if (found !== undefined) return found
    const failure = new Undelivered('服务器没有确认收到，请稍后再试')
    if (!page.closed) tell(failure)
    throw failure
  }

  const tellUnsaved = () => dialog.tell('上一次提交已经生效，之后修改的内容没有保存', page.closed ? page.title : undefined)

  /** Whether the user goes on without a change that the server refuses. Who has left the page can't mend it any more. */
  async function leavesAsItIs({ reply }: Refused) {
    const message = `${reply.message ?? ''}\n上一次提交已经生效，这次的修改没有保存`.trim()
    toast('')
    if (!page.closed) return dialog.ask({ message, confirm: '放弃修改', cancel: '继续修改' })
    await dialog.tell(message, page.title)
    return true
  }

  /** Adds a record, and gives its id if `idOf` finds it. Of those alike, only one that is new since the try is what that one has left. */
  async function add(write: Write, alike: Alike, more: Adding & Naming): Promise<string>
  async function add(write: Write, alike: Alike, more?: Adding): Promise<void>
  async function add(write: Write, alike: Alike, { idOf, read, mend, found }: Adding & Partial<Naming> = {}): Promise<string | void> {
    const own = contentOf(write)
    const find = async () => {
      left ??= (await alike(server, sent())).find(id => id && !before?.has(id))
      if (left) await found?.(left)
      return left
    }

    // A record that stands there in an older version is changed, not added once more.
    const hasChanged = isSaved.value ? held !== own : unanswered !== undefined && (unanswered !== own || left !== undefined)
    if (mend && hasChanged) {
      const known = isSaved.value ? saved as string : await insist(find, () => '没有提交成功')
      const mending = known ? mend(known) : undefined
      if (mending) {
        await mending
        saved = known
        keep(own)
        return known
      }
    }

    const id = await once<string>(() => write, async () => {
      const reply = await send<Fields & { pd: Fields }>(write)
      read?.(reply)
      return String(confirmed(idOf ? idOf(reply) || await find() : ''))
    }, find, async () => {
      if (unanswered !== own) before = new Set(await alike(server, write.fields))
    })
    if (held !== own) {
      await tellUnsaved()
      held = own
    }
    return id
  }

  /** Writes a record that stands on the server already, as often as it changes: the last one counts. */
  async function put(write: Write) {
    const own = contentOf(write)
    if (held !== own) {
      const known = held
      // Until there is an answer, nobody knows what the server holds.
      held = undefined
      await insist(() => send(write).catch(async (error: unknown) => {
        if (!(error instanceof Refused)) throw error
        held = known
        // An earlier try has left the record, and its files still have to follow.
        if (!(left || unsent()) || !await leavesAsItIs(error)) throw error
      }), () => '没有提交成功')
    }
    keep(own)
  }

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
    put,
    sendFiles,

    /**
     * Changes a record. After a try without an answer, `taken` reads from the server whether that one has done so, and gives what
     * its answer would have held. It sees what that one has sent.
     */
    async change<R = unknown>(
      write: Write | (() => Write), taken: (server: Server, sent: Fields) => Promise<Reply<R> | undefined>, { first, idOf = () => true }: Changing<R> = {},
    ): Promise<Reply<R>> {
      const make = typeof write === 'function' ? write : () => write
      const reply = await once(make, async made => {
        const answer = await send<R>(made)
        return idOf(answer) ? answer : confirmed(await taken(server, sent()))
      }, () => taken(server, sent()), first)
      const own = contentOf(make())
      if (held !== own) {
        held = own
        await tellUnsaved()
      }
      return reply
    },

    /** Sends something ahead that the record will name. */
    ahead: <R>(write: Write): Promise<Reply<R>> => insist(() => send<R>(write), () => '没有提交成功'),

    /** Runs a submission to its end, also when its page closes meanwhile, and then leaves the page. */
    async submit(work: () => Promise<unknown>) {
      const below = openPages.slice(0, Math.max(openPages.indexOf(page), 0)).slice(-backSteps)
      page.outlived = () => page.goback(backSteps)
      try {
        await underway(work())
      } catch (error) {
        // Somebody else was faster, or an answer got lost: what the pages below show may be old.
        if (error instanceof NotDone) below.forEach(page => page.mark())
        throw error
      } finally {
        page.outlived = undefined
      }
      await end(below[0])
    },
  }
}
/** What a form hands to its own `save`; it submits by itself. */
export type Saving = Omit<ReturnType<typeof useSaving>, 'submit'>
