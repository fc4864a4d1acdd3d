// Saves what a page has gathered: a record once, then its files one by one, then back to a page that shows it anew.
// Another try goes on where the last one stopped, and first looks on the server for what that one has left.
import { onScopeDispose, ref } from 'vue'
import { dialog, toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { type CallOptions, type Fields, type LocalFile, Refused, type Reply, type Server, tell, Undelivered, useServer } from '@/kit/request'
import { insistOn, Stopped } from './insist'
import { fileSending } from './sendingFiles'
import { type Ending, filesLack, useEnding } from './useEnding'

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
  /** Lists those alike that `alike` no longer shows, as far as they can be that record: others may have gone on with it. */
  moved?: Alike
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
  /** Runs before every write, and may stop it: what is written is made after it. */
  first?: () => Promise<unknown>
}

export function useSaving(ending: Ending = {}) {
  const { lack = filesLack } = ending
  const page = usePage()
  const server = useServer({ outlives: true })
  const insist = insistOn(page)
  /** The record is written; only files can still be missing. */
  const isSaved = ref(false)
  let saved: unknown
  /** What the last try has sent, as long as nobody knows what has come of it. */
  let unanswered: string | undefined
  /** What the user had filled in at that try, and whether he has changed it since. */
  let entered: string | undefined
  let isEdited = true
  /** What the server is known to hold. */
  let held: string | undefined
  /** Ids of records alike that the server held before the try. */
  let before: Set<unknown> | undefined
  /** The record that a try without an answer has left, once it has been found. */
  let left: string | undefined

  const filledIn = () => JSON.stringify([...page.inputs].map(input => input.held()))
  /** The fields of the try that nobody has answered. */
  const sent = () => (JSON.parse(unanswered!) as Write).fields

  const { unsent, sendFiles } = fileSending({ page, server, insist, lack: files => `${isSaved.value ? '内容已保存，' : ''}${lack(files)}` })

  const submit = useEnding(ending, unsent)

  /** The record is written by itself, and its files by its id. */
  let filesFollow = false
  /** Notes whether the server may hold a try of this record that nobody has answered. */
  function doubt(isUnsure: boolean) {
    if (isUnsure) page.unsure.set(doubt, filesFollow)
    else page.unsure.delete(doubt)
  }
  // What was filled in within a layer goes with it.
  onScopeDispose(() => { if (!page.closed) doubt(false) })

  function transfer<R>({ path, fields, files, options }: Write): Promise<Reply<R>> {
    const shown = { loading: '请稍候', ...options }
    return files ? server.upload<R>(path, fields, files, shown) : server.write<R>(path, fields, shown)
  }

  function send<R>(write: Write): Promise<Reply<R>> {
    page.hasWritten = true
    doubt(true)
    return transfer<R>(write).catch((error: unknown) => {
      if (error instanceof Refused) doubt(left !== undefined)
      throw error
    })
  }

  /** The server holds this write. */
  function keep(content: string) {
    held = content
    isSaved.value = true
    doubt(false)
    page.inputs.forEach(input => input.settle(content))
  }

  /** Looks what stands on the server. Who is stopped by that has it before him: no earlier try is in doubt any more. */
  const look = <T>(ask: () => Promise<T>) => ask().catch((error: unknown) => {
    if (error instanceof Stopped) {
      unanswered = left = undefined
      doubt(false)
    }
    throw error
  })

  /**
   * Writes the record, unless that has been done. After a try without an answer, `find` looks whether it has. A refusal is an
   * answer: what stands on the server after it is somebody else's work.
   */
  async function once<T>(make: () => Write, write: (made: Write) => Promise<T>, find: () => Promise<T | undefined>, first?: () => Promise<unknown>): Promise<T> {
    if (isSaved.value) return saved as T
    const now = filledIn()
    saved = await insist(async () => {
      const found = unanswered === undefined ? undefined : await look(find)
      if (found !== undefined) return found
      doubt(left !== undefined)
      if (first) await look(first)
      const made = make()
      unanswered = contentOf(made)
      entered = now
      return write(made).catch((error: unknown) => {
        if (error instanceof Refused) unanswered = undefined
        throw error
      })
    })
    isEdited = (page.closed ? now : filledIn()) !== entered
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

  const tellUnsaved = () => dialog.tell(`上一次提交已经生效${isEdited ? '，之后修改的内容没有保存' : ''}`, page.closed ? page.title : undefined)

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
  async function add(write: Write, alike: Alike, { idOf, read, mend, moved, found }: Adding & Partial<Naming> = {}): Promise<string | void> {
    const own = contentOf(write)
    filesFollow = Boolean(idOf)
    const isNew = (id?: string) => Boolean(id) && !before?.has(id)
    const find = async () => {
      left ??= (await alike(server, sent())).find(isNew) ?? (await moved?.(server, sent()))?.find(isNew)
      if (left) await found?.(left)
      return left
    }

    // A record that stands there in an older version is changed, not added once more.
    const hasChanged = isSaved.value ? held !== own : unanswered !== undefined && (unanswered !== own || left !== undefined)
    if (mend && hasChanged) {
      const known = isSaved.value ? saved as string : await insist(() => look(find))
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
      }))
    }
    keep(own)
  }

  return {
    isSaved,
    /** After a try without an answer, the server may hold what that one has sent. */
    isUnanswered: () => unanswered !== undefined,
    submit,
    add,
    put,
    sendFiles,

    /**
     * Changes a record. After a try without an answer, `taken` reads from the server whether that one has done so, and gives what
     * its answer would have held. It sees what that one has sent.
     */
    async change<R = unknown>(
      write: Write | (() => Write), taken: (server: Server, sent: Fields) => Promise<Reply<R> | undefined>, { first, idOf }: Changing<R> = {},
    ): Promise<Reply<R>> {
      const make = typeof write === 'function' ? write : () => write
      filesFollow = Boolean(idOf)
      const reply = await once(make, async made => {
        const answer = await send<R>(made)
        return !idOf || idOf(answer) ? answer : confirmed(await taken(server, sent()))
      }, () => taken(server, sent()), first)
      const own = contentOf(make())
      if (held !== own) {
        held = own
        await tellUnsaved()
      }
      return reply
    },

    /** Sends something ahead that the record will name. */
    ahead: <R>(write: Write): Promise<Reply<R>> => insist(() => transfer<R>(write)),
  }
}
/** What a form hands to its own `save`; it submits by itself. */
export type Saving = Omit<ReturnType<typeof useSaving>, 'submit'>
