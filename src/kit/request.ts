// The one door to the server. A call resolves on success alone; a refusal or a lost connection has been told to the
// user when it throws.
import { basePath, store, type User } from '@/common/tool'
import { dialog, loading, toast } from './feedback'
import { type Page, type QueryValues, usePage } from './pages'
import { type Call, send } from './phone/send'
import { hearServerTime } from './serverTime'

export type Fields = Record<string, unknown>
export type Identity = Pick<User, 'CORPINFO_ID' | 'USER_ID'>
/** What every reply may carry beside a call's own keys. */
export interface Envelope { result?: string, message?: string, msg?: string, exception?: string }
export type Reply<R> = Envelope & Partial<R>
/** A file that stands on the phone; `filePath` can be shown and read there. */
export interface LocalFile { filePath: string, name: string }

export interface CallOptions {
  /** Text of the loading indicator while the call runs. */
  loading?: string
  /** Goes into the address. */
  query?: QueryValues
  /** False leaves out `CORPINFO_ID` and `USER_ID`; without this they are those of the signed-in user. */
  identity?: boolean | Identity
  /** Another service than the server. */
  base?: string
  /** Sends the body as JSON. */
  json?: boolean
  /** What the user reads when the server refuses, instead of its own message; an empty text says nothing. */
  refused?: string | ((reply: Envelope) => string | undefined)
  /** What the user reads for 2000 ms when the call can't be delivered, instead of a dialog; an empty text says nothing. */
  undelivered?: string
  /** How long the user reads either, if not for 2000 ms. */
  ms?: number
  /** Changes something on the server, which may happen only once; `write` sets it. */
  writes?: boolean
  /** Whether the server has done what it was asked for, where its reply says so otherwise than by a `result` "success". */
  done?: (reply: Envelope & Fields) => boolean
  /** An empty answer is one too, without any field. */
  mayBeEmpty?: boolean
}

/** A call that didn't succeed. The user has been told; who catches it only has to tidy up. */
export class NotDone extends Error {
  /** How long he reads why, in ms, before a button of the page acts again. */
  readonly readFor: number = 0
}
export class Refused extends NotDone {
  constructor(readonly reply: Envelope) { super(reply.message ?? reply.result) }
}
export class Undelivered extends NotDone {}
/** Nothing at all came back, not even an error page. */
export class Unanswered extends Undelivered {}

export const UPGRADING = '服务器正在升级，请稍后再试。'

const asText = (value: unknown): string => {
  if (value === undefined || value === null) return ''
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

const signedIn = (): Identity => ({ CORPINFO_ID: store.corpinfoId, USER_ID: store.loginUserId })

/** The fields as they travel: as text, with the user last, so that he wins. */
function textFields(fields: Fields, identity: CallOptions['identity'] = true): [string, string][] {
  const sent = new Map(Object.entries(fields))
  if (identity) {
    const { CORPINFO_ID, USER_ID } = identity === true ? signedIn() : identity
    for (const [name, own] of Object.entries({ CORPINFO_ID, USER_ID })) {
      sent.delete(name)
      sent.set(name, own)
    }
  }
  return [...sent].map(([name, value]) => [name, asText(value)])
}

/** The server writes null where it has nothing. Such a field is left out; in a list, the entry keeps its place. */
function withoutNull(value: unknown): unknown {
  if (typeof value !== 'object' || !value) return value
  if (Array.isArray(value)) return value.map(withoutNull)
  const sent = value as Fields
  let hasNull = false
  for (const name in sent) {
    if (sent[name] === null) hasNull = true
    else if (typeof sent[name] === 'object') sent[name] = withoutNull(sent[name])
  }
  // Most have none: copying thousands of rows would take a cheap phone longer than reading them.
  if (!hasNull) return sent
  const kept: Fields = {}
  for (const name in sent) if (sent[name] !== null) kept[name] = sent[name]
  return kept
}

/**
 * A reply may hold an empty text where the server has no record or no rows. Names in capitals are a record's own fields: there an
 * empty text is a value like any other.
 */
const withoutEmpty = (reply: Envelope): Envelope =>
  Object.fromEntries(Object.entries(reply).filter(([name, held]) => held !== '' || name === name.toUpperCase()))

async function exchange(path: string, body: Call['body'], options: CallOptions): Promise<Envelope> {
  const query = new URLSearchParams(Object.entries(options.query ?? {}).map(([name, value]) => [name, asText(value)])).toString()
  const address = (options.base ?? basePath) + path.replace(/^\//, '') + (query && `?${query}`)
  const headers = options.json ? { 'Content-Type': 'application/json' } : undefined
  let response: Response
  let text: string
  const asked = Date.now()
  try {
    response = await send(address, { body, headers, writes: options.writes })
    text = await response.text()
  } catch (error) {
    const late = error instanceof DOMException && error.name === 'TimeoutError'
    throw new Unanswered(late ? '服务器没有回应，请稍后再试' : '网络连接失败，请检查网络后重试')
  }
  if (!options.base) hearServerTime(response.headers.get('Date'), asked)
  if (!response.ok) throw new Undelivered(`服务器出错（${response.status}），请稍后再试`)
  if (options.mayBeEmpty && !text.trim()) return {}
  try {
    // One walk afterwards: a function within the parser is called for each value, which takes several times as long.
    const reply = withoutNull(JSON.parse(text))
    if (typeof reply === 'object' && reply) return reply
  } catch { /* told below */ }
  throw new Undelivered('服务器的回复无法识别，请稍后再试')
}

function refusalText(reply: Envelope, refused: CallOptions['refused']) {
  const own = typeof refused === 'function' ? refused(reply) : refused
  return own ?? (reply.message || reply.msg || (reply.result === 'exception' ? '错误' : '系统错误'))
}

/** Tells the user why a call didn't succeed. */
export function tell(failure: unknown, { refused, undelivered, ms = 2000 }: CallOptions = {}) {
  if (failure instanceof Undelivered && undelivered === undefined) return void dialog.tell(failure.message)
  if (!(failure instanceof NotDone)) return
  const text = failure instanceof Refused ? refusalText(failure.reply, refused) : undelivered
  // A silent call must not wipe away what another one has just told.
  if (text) toast(text, ms)
}

/** Some loads answer without a `result`. So does a gateway that turns a call away, which then gives a `code` like that of an HTTP error. */
const hasLoaded = ({ result, code }: Envelope & Fields) => (result === undefined ? !(Number(code) >= 400) : result === 'success')
const hasActed = ({ result }: Envelope) => result === 'success'

async function call<R>(path: string, body: () => Call['body'] | Promise<Call['body']>, options: CallOptions, page?: Page): Promise<Reply<R>> {
  // A page that has closed asks for nothing and gets no answer, so nothing it wanted to do next can happen.
  const never = new Promise<never>(() => {})
  if (page?.closed) return never
  const quiet = page?.quiet
  const done = options.loading && !quiet ? loading(options.loading, { page, holds: Boolean(page?.busy) }) : () => {}
  let reply: Envelope | undefined
  let failure: unknown
  try {
    reply = await exchange(path, await body(), options)
    if (!(options.done ?? hasLoaded)(reply as Envelope & Fields)) throw new Refused(reply)
  } catch (error) {
    failure = error
  } finally {
    done()
  }
  if (page?.closed) return never
  if (!failure) return withoutEmpty(reply!) as Reply<R>
  if (!quiet) tell(failure, options)
  throw failure
}

/** Posts a form to ask the server for something. */
export function post<R = unknown>(path: string, fields: Fields = {}, options: CallOptions = {}, page?: Page): Promise<Reply<R>> {
  const sent = textFields(fields, options.identity)
  return call<R>(path, () => (options.json ? JSON.stringify(Object.fromEntries(sent)) : new URLSearchParams(sent)), options, page)
}

/** Posts a form that changes something on the server: it has only when the reply says so. */
export const write = <R = unknown>(path: string, fields?: Fields, options?: CallOptions, page?: Page) =>
  post<R>(path, fields, { done: hasActed, writes: true, ...options }, page)

async function withFiles(fields: [string, string][], files: Record<string, LocalFile>): Promise<FormData> {
  const form = new FormData()
  for (const [name, value] of fields) form.append(name, value)
  for (const [part, file] of Object.entries(files)) {
    const content = await fetch(file.filePath).then(local => local.blob()).catch(() => {
      throw new Undelivered(`手机上的文件无法读取：${file.name}`)
    })
    form.append(part, content, file.name)
  }
  return form
}

/** Writes a form together with files, each under its own part name. */
function upload<R = unknown>(
  path: string, fields: Fields, files: Record<string, LocalFile>, options: CallOptions = {}, page?: Page,
): Promise<Reply<R>> {
  return call<R>(path, () => withFiles(textFields(fields, options.identity), files), { done: hasActed, ...options }, page)
}

/** The calls of a page's components: once the page has closed they answer no more. */
export function useServer(common?: CallOptions) {
  const page = usePage()
  const own = (given?: CallOptions): CallOptions => ({ ...common, ...given })
  return {
    user: store.loginUser,
    post: <R = unknown>(path: string, fields?: Fields, options?: CallOptions) => post<R>(path, fields, own(options), page),
    write: <R = unknown>(path: string, fields?: Fields, options?: CallOptions) => write<R>(path, fields, own(options), page),
    upload: <R = unknown>(path: string, fields: Fields, files: Record<string, LocalFile>, options?: CallOptions) =>
      upload<R>(path, fields, files, own(options), page),
  }
}
export type Server = ReturnType<typeof useServer>
