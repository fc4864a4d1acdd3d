// Finds the text of a QR or bar code in a picture. The decoder runs in a worker: the camera's view stays smooth, and the
// page itself may run no code but the app's own scripts.
let worker: Worker | undefined
let last: Promise<unknown> = Promise.resolve()

const read = (picture: Blob | ImageData) => new Promise<string | undefined>((resolve, reject) => {
  worker ??= new Worker(new URL('./codeWorker.ts', import.meta.url), { type: 'module' })
  worker.onmessage = ({ data }: MessageEvent<string | undefined>) => resolve(data)
  worker.onerror = () => {
    // On a broken line it doesn't load; the next picture tries again.
    worker = undefined
    reject(new Error('the decoder has not loaded'))
  }
  worker.postMessage(picture)
})

/** Reads one picture after another. */
export function readCode(picture: Blob | ImageData): Promise<string | undefined> {
  const text = last.then(() => read(picture))
  last = text.catch(() => {})
  return text
}
