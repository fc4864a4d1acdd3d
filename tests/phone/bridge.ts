// Plays the phone's side of the bridge that Capacitor's own script opens in the packaged app.
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'

type System = 'android' | 'ios'
/** The phone's network: what a server answers. */
type Network = (address: string, call: { method: string, body?: string | Buffer<ArrayBuffer>, headers?: Record<string, string> }) => Promise<Response>

/**
 * What is announced before the first piece goes over. The length counts decoded bytes, and finish
 * measures the joined pieces against it.
 */
interface Head { address: string, contentType: string, length: number }

/**
 * Read once, when the module loads, by a path relative to the working directory. Both systems are
 * given this same script.
 */
const bridge = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js', 'utf8')

/**
 * Each method gets the options of one call. What it returns is awaited by toPhone and what it
 * throws becomes a failed answer, so methods may be plain or async.
 */
function plugins(page: Page, system: System, network: Network, questions: string[]) {
  // These two live as long as this call's result, outside the page, so they outlast a reload.
  const secrets = new Map<string, string>()
  const uploads: (Head & { parts: Buffer[] })[] = []
  return {
    App: {
      // A promise that never settles means no event. A plain return value would reach the page as
      // if the key had been pressed.
      addListener: () => new Promise(() => { /* nobody presses the back key */ }),
      exitApp: () => void page.goto('about:blank'),
    },
    Badge: {
      checkPermissions: () => ({ display: system === 'android' ? 'granted' : 'prompt' }),
      clear: () => void (system === 'ios' && questions.push('badge')),
    },
    CapacitorHttp: {
      async request({ url, method, data, headers, responseType }: { url: string, method: string, data?: string, headers?: Record<string, string>, responseType?: string }) {
        const ask = async () => {
          const reply = await network(url, { method, body: data, headers })
          // The body is read inside ask, so a line that breaks halfway through the answer also
          // counts as broken.
          return { reply, content: Buffer.from(await reply.arrayBuffer()) }
        }
        // When the line breaks, an Android phone sends a whole body again by itself.
        const { reply, content } = await (system === 'android' ? ask().catch(ask) : ask())
        // A JSON type wins over responseType: such an answer is parsed even where base64 was asked
        // for.
        const isJson = reply.headers.get('Content-Type')?.includes('json')
        return {
          status: reply.status, headers: Object.fromEntries(reply.headers),
          data: isJson ? JSON.parse(content.toString()) : content.toString(responseType === 'arraybuffer' ? 'base64' : 'utf8'),
        }
      },
    },
    Device: { getInfo: () => ({ manufacturer: 'Xiaomi' }) },
    Documents: {
      async open({ address }: { address: string }) {
        if (!(await network(address, { method: 'GET' })).ok) throw new Error('the document is not there')
      },
    },
    Geolocation: { getCurrentPosition: () => ({ coords: { longitude: 118.78, latitude: 32.06 } }) },
    // This iPhone is known to the push service; this Android phone has none.
    PushNotifications: {
      addListener: ({ eventName }: { eventName: string }) =>
        (system === 'ios' && eventName === 'registration' ? { value: 'push-id' } : new Promise(() => {})),
      register: () => {},
      requestPermissions: () => void questions.push('notifications'),
    },
    PushService: { check: () => ({ exists: false }) },
    SecureStorage: {
      // An unknown key gives null, because undefined would drop out of the answer when it is
      // turned into JSON.
      internalGetItem: ({ prefixedKey }: { prefixedKey: string }) => ({ data: secrets.get(prefixedKey) ?? null }),
      internalSetItem: ({ prefixedKey, data }: { prefixedKey: string, data: string }) => void secrets.set(prefixedKey, data),
    },
    StatusBar: { getInfo: () => ({ height: 24 }) },
    Upload: {
      // push returns the new length, so the first upload gets id '0'. Entries are never removed,
      // which keeps the ids valid as indexes.
      start: (head: Head) => ({ id: String(uploads.push({ ...head, parts: [] }) - 1) }),
      write({ id, data }: { id: string, data: string }) {
        // The limit counts base64 characters: 1,000,000 of them carry 750,000 bytes. Pieces are
        // decoded one by one and joined in the order they arrive.
        if (data.length > 1e6) throw new Error('more than the bridge carries at once')
        uploads[Number(id)]!.parts.push(Buffer.from(data, 'base64'))
      },
      async finish({ id }: { id: string }) {
        const { address, contentType, length, parts } = uploads[Number(id)]!
        const body = Buffer.concat(parts)
        // A missing piece is noticed here, before anything goes to the network.
        if (body.length !== length) throw new Error('not as long as announced')
        const reply = await network(address, { method: 'POST', body, headers: { 'Content-Type': contentType } })
        return { status: reply.status, text: await reply.text(), date: reply.headers.get('Date') }
      },
    },
  }
}

/** Makes the page one of the packaged app, before it opens. Returns the questions that the phone asks its user. */
export async function playPhone(page: Page, system: System, network: Network) {
  // Handed back while still empty and filled as the page makes its calls, so a test has to look at
  // it afterwards.
  const questions: string[] = []
  const phone: Record<string, Record<string, (given: never) => unknown>> = plugins(page, system, network, questions)
  // An unknown plugin or method fails inside the try as well, so the page gets a failed answer
  // instead of a call that breaks.
  await page.exposeFunction('toPhone', async ({ pluginId, methodName, options }: { pluginId: string, methodName: string, options: never }) => {
    try {
      return { success: true, data: await phone[pluginId]![methodName]!(options) }
    } catch (error) {
      return { success: false, error: { message: String(error) } }
    }
  })
  // Taken from the plugins above, so the page is told of just the methods that can answer.
  const headers = Object.entries(phone).map(([name, methods]) => ({
    name, methods: Object.keys(methods).map(name => ({ name, rtype: name === 'addListener' ? 'callback' : 'promise' })),
  }))
  // The order counts. The bridge script looks for androidBridge or webkit to tell which system it
  // is on, so that object has to exist first; the headers are set on the Capacitor object
  // afterwards. The answer spreads the call first, so its callback id travels back with the
  // result. Android exchanges JSON strings, iOS plain objects.
  await page.addInitScript(`
    const answer = async call => ({ ...call, ...await toPhone(call) })
    if (${system === 'android'}) {
      window.androidBridge = { postMessage: async call => androidBridge.onmessage({ data: JSON.stringify(await answer(JSON.parse(call))) }) }
    } else {
      window.webkit = { messageHandlers: { bridge: { postMessage: async call => Capacitor.fromNative(await answer(call)) } } }
    }
    window.Capacitor = { Plugins: {} }
    ${bridge}
    Capacitor.PluginHeaders = ${JSON.stringify(headers)}`)
  return questions
}
