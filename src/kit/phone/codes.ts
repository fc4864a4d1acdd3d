// Finds the text of a QR or bar code in a picture. The decoder runs in a worker: the camera's view stays smooth, and the
// page itself may run no code but the app's own scripts.
let worker: Worker | undefined

export function readCode(picture: Blob | ImageData): Promise<string | undefined> {
  worker ??= new Worker(new URL('./codeWorker.ts', import.meta.url), { type: 'module' })
  const { port1, port2 } = new MessageChannel()
  const text = new Promise<string | undefined>(resolve => {
    port1.onmessage = ({ data }: MessageEvent<string | undefined>) => resolve(data)
  })
  worker.postMessage({ picture, answer: port2 }, [port2])
  return text
}
