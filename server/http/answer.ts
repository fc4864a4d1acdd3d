// Answers the app's calls: reads the body, finds who calls, runs the call and writes the reply.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { type Call, Refusal, type StoredFile } from './call'
import { calls, openCalls } from '../calls'
import { barred } from '../frame/signin'
import { personOf } from '../enterprise/people'
import { setFault, takeFault } from './faults'
import { FILE_HOST, storedFile } from '../enterprise/files'

/**
 * `no-store` keeps the browser from answering a later request with this reply.
 */
function send(response: ServerResponse, status: number, type: string, content: string | Uint8Array) {
  response.writeHead(status, { 'Content-Type': type, 'Cache-Control': 'no-store' })
  response.end(content)
}

/** Sends a stored file, or the part that is asked for: without parts no film can be sought, and an iPhone plays none. */
function sendFile(response: ServerResponse, { type, content }: StoredFile, range = '') {
  // Understands a single range. Several ranges or another unit do not match, leave both ends empty
  // and so get the whole file.
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? []
  const headers = { 'Content-Type': type || 'application/octet-stream', 'Cache-Control': 'no-store', 'Accept-Ranges': 'bytes' }
  if (!from && !to) return response.writeHead(200, { ...headers, 'Content-Length': content.length }).end(content)
  const size = content.length
  // Of 1000 bytes, `bytes=200-` starts at 200, and `bytes=-200` means the last 200 and starts at
  // 800. Asking for more than there is starts at 0.
  const start = from ? Number(from) : Math.max(size - Number(to), 0)
  // The header's end is inclusive and subarray's is not: `bytes=0-99` gives end 100, a length of
  // 100 and `0-99` in the reply.
  const end = from && to ? Math.min(Number(to) + 1, size) : size
  // A start at or past the end cannot be met; the reply then tells the real size.
  if (start >= end) return response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
  response.writeHead(206, { ...headers, 'Content-Range': `bytes ${start}-${end - 1}/${size}`, 'Content-Length': end - start }).end(content.subarray(start, end))
}

/** Only pages of this computer may call: a foreign one that the user has open could otherwise act in his name. */
function isFromHere({ headers: { host = '', origin } }: IncomingMessage): boolean {
  // Parsing takes the port off and leaves the brackets around an IPv6 address, as the list below
  // expects.
  const { hostname } = new URL(`http://${host}`)
  // The origin is compared with its port, so a page from another port of this computer is refused
  // too. A request without an origin passes.
  return ['localhost', '127.0.0.1', '[::1]'].includes(hostname) && (!origin || origin === `http://${host}`)
}

/** Breaks off within the answer: a line that breaks before it makes browsers send the call again by themselves. */
function breakLine(response: ServerResponse) {
  // Promises 100 bytes and sends one, so the browser sees a reply that has begun and failed.
  response.writeHead(200, { 'Content-Length': 100 })
  // Destroyed only once the write is done; earlier, the line could break before the answer.
  response.write('{', () => response.destroy())
}

/**
 * Lets the web Response do the parsing, which needs the original content type because the
 * multipart boundary is in it. Other content types give empty fields and files.
 */
async function readBody(request: IncomingMessage): Promise<Pick<Call, 'fields' | 'files'>> {
  const type = request.headers['content-type'] ?? ''
  const body = new Response(Readable.toWeb(request) as ReadableStream, { headers: { 'Content-Type': type } })
  const fields: Record<string, string> = {}
  const files: Record<string, StoredFile> = {}
  if (type.startsWith('application/json')) {
    Object.assign(fields, await body.json())
  } else if (/^(multipart|application\/x-www-form)/.test(type)) {
    // When a name comes more than once, the last value stays.
    for (const [name, value] of await body.formData()) {
      if (typeof value === 'string') fields[name] = value
      else files[name] = { name: value.name, type: value.type, content: new Uint8Array(await value.arrayBuffer()) }
    }
  }
  return { fields, files }
}

function run(path: string, call: Omit<Call, 'user'>): object | null {
  const act = calls[path]
  if (!act) return { result: 'error', message: `演示服务器没有 ${path}` }
  const user = personOf(call.fields.CORPINFO_ID, call.fields.USER_ID)
  if (!user && !openCalls.has(path)) return { result: 'error', message: '登录信息无效，请重新登录' }
  // Asked at every call, so an account that is frozen after signing in is stopped at its next one.
  const refusal = user && barred(user)
  if (refusal) return refusal
  try {
    // The cast hides that `user` may be undefined for a path in openCalls; such a handler must not
    // count on it.
    const reply = act({ ...call, user } as Call)
    // A handler that returns nothing gives a plain success, and one that returns its own `result`
    // overrides it, as a failed sign-in does.
    return reply === null ? null : { result: 'success', ...reply }
  } catch (error) {
    // A Refusal is an expected answer. Other errors are logged, and the app gets only a general
    // text.
    if (error instanceof Refusal) return { result: error.result, message: error.message }
    console.error(path, error)
    return { result: 'exception', exception: '系统异常' }
  }
}

/** Answers calls and stored files; everything else goes to `next`. */
export async function answer(request: IncomingMessage, response: ServerResponse, next: () => void) {
  if (!isFromHere(request)) return send(response, 403, 'text/plain', '')
  const url = new URL(request.url ?? '/', 'http://localhost')
  const path = decodeURIComponent(url.pathname).replace(/^\/+/, '')

  if (request.method === 'GET') {
    if (!url.pathname.startsWith(`${FILE_HOST}/`)) return next()
    // `path` has lost its leading slash, so slicing by the full length of FILE_HOST also takes the
    // slash after it, which is put back here.
    const file = storedFile(`/${path.slice(FILE_HOST.length)}`)
    return file ? sendFile(response, file, request.headers.range) : send(response, 404, 'text/plain', '')
  }
  if (request.method !== 'POST') return next()

  const body = await readBody(request)
  // Handled before takeFault, so that setting a fault is not itself met by one.
  if (path === 'demo/fault') {
    setFault(body.fields)
    return send(response, 200, 'application/json', '{}')
  }
  const fault = takeFault(path)
  // The response stays open without a word, so the app has to give up by itself.
  if (fault === 'stall') return
  if (fault === 'drop') return breakLine(response)
  if (fault === 'error') return send(response, 500, 'text/html', '<h1>500</h1>')
  const reply = fault === 'refuse' ? { result: 'error', message: '服务器拒绝了这次操作' } : run(path, { ...body, query: Object.fromEntries(url.searchParams) })
  // This fault and the next come after `run`: the change is made, but the app does not learn of it
  // and may send the call again. saveReport's search by RECORDITEM_ID is for such repeats.
  if (fault === 'lose') return breakLine(response)
  if (fault === 'garble') return send(response, 200, 'text/html', '<h1>502</h1>')
  send(response, 200, 'application/json; charset=utf-8', reply === null ? '' : JSON.stringify(reply))
}
