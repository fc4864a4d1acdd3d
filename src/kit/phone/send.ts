// Carries a call to the server, with the meaning of `fetch`. The packaged app's pages stand on another origin than the
// server, which a web view's own request may not cross; there the phone's network layer takes the call.
import { CapacitorHttp, registerPlugin } from '@capacitor/core'
import { platform } from './device'

/** How long nothing may come. A long list may take minutes on a slow line: it is alive while it comes. */
const TIMEOUT = 60_000
/** Slowest line on which a long upload still counts as alive, in bytes per ms. */
const SLOWEST = 4
/** A file crosses from the web view to the phone in parts, since a whole video as one text would exhaust its memory. */
const PART = 512 * 1024
const FORM = 'application/x-www-form-urlencoded;charset=UTF-8'

const allowance = (size: number) => Math.ceil(TIMEOUT + size / SLOWEST)

interface Upload {
  start: (request: { address: string, contentType: string, length: number, timeout: number }) => Promise<{ id: string }>
  write: (part: { id: string, data: string }) => Promise<void>
  finish: (upload: { id: string }) => Promise<{ status: number, text: string, date?: string }>
  cancel: (upload: { id: string }) => Promise<void>
}
const Upload = registerPlugin<Upload>('Upload')

export interface Call {
  body: string | URLSearchParams | FormData
  headers?: Record<string, string>
  /** Changes something on the server, which may happen only once. */
  writes?: boolean
}

/** The body of a form with files. Unlike a browser's, it leaves line breaks in a text as they are, as all other calls do. */
function multipart(form: FormData): Blob {
  const boundary = `----form${Math.random().toString(36).slice(2)}${Date.now()}`
  const quoted = (name: string) => `"${name.replace(/\r\n?|\n/g, '%0D%0A').replace(/"/g, '%22')}"`
  const parts: BlobPart[] = []
  for (const [name, value] of form) {
    parts.push(`--${boundary}\r\nContent-Disposition: form-data; name=${quoted(name)}`)
    if (typeof value === 'string') parts.push(`\r\n\r\n${value}\r\n`)
    else parts.push(`; filename=${quoted(value.name)}\r\nContent-Type: ${value.type || 'application/octet-stream'}\r\n\r\n`, value, '\r\n')
  }
  return new Blob([...parts, `--${boundary}--\r\n`], { type: `multipart/form-data; boundary=${boundary}` })
}

const base64 = (part: Blob) => new Promise<string>((resolve, reject) => {
  const reader = new FileReader()
  reader.onload = () => resolve((reader.result as string).replace(/^.*?,/, ''))
  reader.onerror = () => reject(reader.error as Error)
  reader.readAsDataURL(part)
})

const timedOut = () => new DOMException('the server has not answered in time', 'TimeoutError')

async function within<T>(ms: number, work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    return await Promise.race([work, new Promise<never>((_, reject) => { timer = setTimeout(() => reject(timedOut()), ms) })])
  } finally {
    clearTimeout(timer)
  }
}

const reply = (status: number, text: string, date = '') =>
  new Response([204, 205, 304].includes(status) ? null : text, { status, headers: { Date: date } })

async function upload(address: string, body: Blob, contentType = body.type): Promise<Response> {
  const timeout = allowance(body.size)
  const { id } = await within(TIMEOUT, Upload.start({ address, contentType, length: body.size, timeout }))
  try {
    for (let sent = 0; sent < body.size; sent += PART) {
      await within(allowance(PART), Upload.write({ id, data: await base64(body.slice(sent, sent + PART)) }))
    }
    const { status, text, date } = await within(timeout, Upload.finish({ id }))
    return reply(status, text, date)
  } catch (error) {
    void Upload.cancel({ id })
    throw error
  }
}

async function ask(address: string, call: RequestInit, patience: number): Promise<Response> {
  const whole = new AbortController()
  let limit: ReturnType<typeof setTimeout> | undefined
  const wait = (ms: number) => {
    clearTimeout(limit)
    limit = setTimeout(() => whole.abort(timedOut()), ms)
  }
  wait(patience)
  try {
    const response = await fetch(address, { ...call, signal: whole.signal })
    const coming = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
      transform(part, passed) {
        wait(TIMEOUT)
        passed.enqueue(part)
      },
      flush: () => clearTimeout(limit),
    })
    return new Response(response.body?.pipeThrough(coming), response)
  } catch (error) {
    clearTimeout(limit)
    throw error
  }
}

export async function send(address: string, { body, headers = {}, writes }: Call): Promise<Response> {
  if (platform === 'web') {
    const size = body instanceof FormData ? multipart(body).size : 0
    return ask(address, { method: 'POST', body, headers }, allowance(size))
  }
  if (body instanceof FormData) return upload(address, multipart(body))
  const contentType = headers['Content-Type'] ?? FORM
  // An Android phone sends a whole body again by itself when the line breaks ahead of the answer, but never one that it got in parts.
  if (writes && platform === 'android') return upload(address, new Blob([body.toString()]), contentType)
  const asked = Date.now()
  const { status, data, headers: heard } = await CapacitorHttp.request({
    url: address,
    method: 'POST',
    headers: { ...headers, 'Content-Type': contentType },
    data: body.toString(),
    responseType: 'text',
    connectTimeout: TIMEOUT,
    readTimeout: TIMEOUT,
  }).catch((error: unknown) => {
    // The phone doesn't say why it gave up.
    throw Date.now() - asked < TIMEOUT ? error : timedOut()
  })
  // The phone has already read what the server names JSON.
  return reply(status, typeof data === 'string' ? data : JSON.stringify(data), heard.Date ?? heard.date)
}
