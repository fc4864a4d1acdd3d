// Saves what a page has gathered, however often the line breaks: a record once, then its files, then back to a page that shows it anew.
// `recordState.ts` says where the record stands meanwhile.
import { computed, onScopeDispose, shallowRef } from 'vue'
import { dialog, toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { type Fields, Refused, type Reply, type Server, tell, Undelivered, useServer } from '@/kit/request'
import type { Following } from '../media/pictures'
import { here } from './here'
import { tellSaved, tellSent } from './onSave'
import { type Content, contentOf, type RecordState, UNKNOWN, warningOf, type Write } from './recordState'
import { type FileStore, fileSending } from './sendingFiles'
import { Conflict } from './useConflictCheck'
import { type Ending, filesLack, useSubmit } from './useSubmit'

/**
 * Looks on the server for what a try without an answer has left, and gives what its answer would have held. It counts only if it says
 * what was sent; where two records may rightly say the same, only if it was made since the form opened.
 */
export type Arrived<R> = (server: Server, sent: Fields) => Promise<Reply<R> | undefined>

export interface Once<R> {
  /** Runs before each try that sends the record, and may stop it: what is written is made after it. */
  first?: () => Promise<unknown>
  /** Finds the new record's id, where its files need it. An answer without it counts as lost. */
  idOf?: (reply: Reply<R>) => unknown
  /** Brings the record, which the server has by now, to what the form says. Without this, the user reads that his change isn't saved. */
  edit?: (reply: Reply<R>) => Write | Promise<Write>
  /** All files of the record, as `sendFiles` wants them, and where the server keeps them if not with all others. */
  files?: false | ((reply: Reply<R>) => readonly Following[])
  store?: FileStore
}

const unsent: RecordState = { is: 'unsent' }

export function useSaving(ending: Ending = {}) {
  const page = usePage()
  const server = useServer()
  const state = shallowRef<RecordState>(unsent)
  const isSaved = computed(() => state.value.is === 'saved')
  let isTried = false

  const warning = () => warningOf(state.value)
  page.warnings.add(warning)
  onScopeDispose(() => {
    // A form in a layer goes before its page, which then shows what has come of it.
    page.warnings.delete(warning)
    if (isTried) page.mark()
  })

  const { lack = filesLack } = ending
  const { unsent: unsentFiles, sendFiles } = fileSending({ page, server, lack: files => `${isSaved.value ? '内容已保存，' : ''}${lack(files)}` })
  // Files can be given up only while nothing else waits for an answer: without their record they are of no use.
  const submit = useSubmit(ending, () => ((isTried && !isSaved.value) || warning() ? 0 : unsentFiles()))

  /** Whoever writes, stays until there is an answer, also where the page doesn't end with it. */
  function begin() {
    isTried = true
    if (page.busy) page.busy.back ??= () => toast('正在提交，请稍候')
  }

  const transfer = <R>({ path, fields, files, options }: Write): Promise<Reply<R>> => {
    const shown = { loading: '请稍候', ...options }
    return files ? server.upload<R>(path, fields, files, shown) : server.write<R>(path, fields, shown)
  }

  /** Until there is an answer, the record stands at `meanwhile`. A refusal is one: then it stands where it did. */
  async function send<R>(write: Write, meanwhile: RecordState): Promise<Reply<R>> {
    const before = state.value
    state.value = meanwhile
    tellSent(page)
    return transfer<R>(write).catch((error: unknown) => {
      if (error instanceof Refused) state.value = before
      throw error
    })
  }

  /** Where somebody else was faster, the page shows by now what the server holds: no earlier try is in doubt any more. */
  const endingDoubt = <T>(ask: () => Promise<T>) => ask().catch((error: unknown) => {
    if (error instanceof Conflict && state.value.is === 'unanswered') state.value = unsent
    throw error
  })

  /** Brings a new record to the server, or finds it there. */
  async function deliver<R>(make: () => Write, arrived: Arrived<R>, { first, idOf, files }: Once<R>): Promise<RecordState & { is: 'saved' }> {
    if (state.value.is === 'saved') return state.value
    if (state.value.is === 'unanswered') {
      const { sent } = state.value
      const reply = await endingDoubt(() => arrived(server, sent.fields))
      if (reply) return { is: 'saved', reply, holds: contentOf(sent) }
      state.value = unsent
    }
    if (first) await endingDoubt(first)
    const write = make()
    const answer = await send<R>(write, { is: 'unanswered', sent: write, filesFollow: Boolean(files) })
    const reply = !idOf || idOf(answer) ? answer : await endingDoubt(() => arrived(server, write.fields))
    if (reply) return { is: 'saved', reply, holds: contentOf(write) }
    const failure = new Undelivered('服务器没有确认收到，请稍后再试')
    tell(failure)
    throw failure
  }

  /** Changes a record that the server has. False when the user goes on without the change. */
  async function change(make: () => Write | Promise<Write>, filesFollow: boolean): Promise<boolean> {
    const write = await endingDoubt(async () => make())
    const before = state.value
    try {
      await send(write, before.is === 'saved' ? { ...before, holds: UNKNOWN } : { is: 'unanswered', sent: write, filesFollow })
      return true
    } catch (error) {
      // Somebody may have gone on with the record; its files still have to follow.
      if (error instanceof Refused && before.is === 'saved' && filesFollow && await goesOnWithout(error)) return false
      throw error
    }
  }

  /** Whether the user goes on without a change that the server refuses. */
  function goesOnWithout({ reply }: Refused) {
    toast('')
    return dialog.ask({ message: `${reply.message ?? ''}\n上一次提交已经生效，这次的修改没有保存`.trim(), confirm: '放弃修改', cancel: '继续修改' })
  }

  /** Nothing on the page waits for the server any more. `written` is what stands there, if not all that the page holds. */
  function settle(reply: Reply<unknown>, holds: Content, written: Content | typeof UNKNOWN = holds) {
    state.value = { is: 'saved', reply, holds }
    page.inputs.forEach(input => input.settle())
    tellSaved(page, written, reply)
  }

  return {
    isSaved,
    submit,
    sendFiles,

    /**
     * Writes a record that must stand on the server once, and sends the files that follow it. A `write` that is a function runs more than
     * once and has to say the same until the user changes something: no time and no id is made there.
     */
    async writeOnce<R = unknown>(write: Write | (() => Write), arrived: Arrived<R>, more: Once<R> = {}): Promise<Reply<R>> {
      const { edit, files, store } = more
      const make = typeof write === 'function' ? write : () => write
      begin()
      const saved = state.value = await deliver(make, arrived, more)
      const reply = saved.reply as Reply<R>
      const wanted = contentOf(make())
      const isWritten = saved.holds === wanted || (edit !== undefined && await change(() => edit(reply), Boolean(files)))
      settle(reply, wanted, isWritten ? wanted : saved.holds)
      if (!isWritten && !edit) await dialog.tell('上一次提交已经生效，之后修改的内容没有保存')
      if (files) await sendFiles(files(reply), store)
      return reply
    },

    /** Writes a record that stands on the server already, as often as it changes: the last one counts. Its files are all, as for `sendFiles`. */
    async overwrite(given: Write | Promise<Write>, files: readonly Following[] = []) {
      begin()
      const write = await given
      const wanted = contentOf(write)
      if (state.value.is !== 'saved' || state.value.holds !== wanted) {
        await change(() => write, files.length > 0)
        settle({}, wanted)
      }
      await sendFiles(files)
    },

    /** Sends something that the record will name. */
    uploadFirst: transfer,

    /** Finds the place that the record will keep. */
    here,
  }
}
/** What a form hands to its own `save`; it submits by itself. */
export type Saving = Omit<ReturnType<typeof useSaving>, 'submit'>
