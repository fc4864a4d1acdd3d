// The demo server as a whole: the built app and the calls on one port, for this computer alone.
import { readFile } from 'node:fs/promises'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, normalize } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants } from 'node:zlib'
import { answer } from './answer'

/**
 * Puts the built app and the demo calls behind one HTTP listener. Each request goes to `answer`
 * first, together with a callback that sends a file, so `sendFile` runs only when `answer` calls
 * it. Files come from a cache that holds the plain bytes and, for the extensions in
 * `worthPacking`, a Brotli copy; the request's Accept-Encoding picks between them. Failures on
 * either path end in the same `fail`.
 */
const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8', '.js': 'text/javascript; charset=utf-8', '.css': 'text/css; charset=utf-8', '.svg': 'image/svg+xml',
  '.json': 'application/json', '.png': 'image/png', '.jpg': 'image/jpeg', '.ico': 'image/x-icon', '.woff2': 'font/woff2', '.wasm': 'application/wasm',
}
const worthPacking = new Set(['.html', '.js', '.css', '.svg', '.json', '.wasm'])

/** The highest quality, which is the default, takes twenty times as long. */
const quick = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }

interface AppFile { plain: Buffer, packed?: Buffer }

/** Reads the app's files, each one read and compressed once. */
function appFiles(folder: string) {
  const read = async (path: string): Promise<AppFile | undefined> => {
    // A file that can't be read becomes undefined instead of a rejection; `sendFile` turns that
    // into its 404.
    const plain = await readFile(join(folder, path)).catch(() => undefined)
    return plain && { plain, packed: worthPacking.has(extname(path)) ? await promisify(brotliCompress)(plain, quick) : undefined }
  }
  const kept = new Map<string, Promise<AppFile | undefined>>()
  return (path: string) => {
    // The promise is kept before the read ends, so requests that arrive together for one path
    // share a single read and compression. A missing file is remembered as well, so one added
    // later shows up only after a restart.
    if (!kept.has(path)) kept.set(path, read(path))
    return kept.get(path)!
  }
}

interface Running { url: string, close: () => Promise<void> }

/** Starts the server; port 0 takes a free one. */
export async function serve({ port = 0, app }: { port?: number, app: string }): Promise<Running> {
  const file = appFiles(app)

  async function sendFile(address: string, packs: boolean, response: ServerResponse) {
    // Decoding comes before `normalize`, so that an encoded `/a%2F..%2Fb` also becomes `/b`. A
    // malformed percent sequence throws here and ends as a 400.
    const asked = normalize(decodeURIComponent(new URL(address, 'http://localhost').pathname))
    const path = asked === '/' ? '/index.html' : asked
    const found = await file(path)
    if (!found) return response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('没有这个文件')
    const { plain, packed } = found
    response.writeHead(200, {
      'Content-Type': types[extname(path)] ?? 'application/octet-stream',
      // Built files carry a hash of their content in their name.
      'Cache-Control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      'Vary': 'Accept-Encoding',
      ...packs && packed && { 'Content-Encoding': 'br' },
    }).end(packs && packed ? packed : plain)
  }

  const server = createServer((request, response) => {
    const fail = (error: unknown) => {
      console.error(request.url, error)
      // Once the headers are out the status can't change, so the connection is cut instead.
      if (response.headersSent) response.destroy()
      else response.writeHead(400).end()
    }
    const packs = /\bbr\b/.test(String(request.headers['accept-encoding']))
    answer(request, response, () => void sendFile(request.url ?? '/', packs, response).catch(fail)).catch(fail)
  })
  // A port that can't be opened rejects this promise, and with it `serve`.
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close: () => new Promise(resolve => {
      server.close(() => resolve())
      // `close` waits for connections still in use, so a call left without an answer would keep
      // the promise pending.
      server.closeAllConnections()
    }),
  }
}
