/*
 * Answers each posted picture through the port sent with it, so overlapping reads can't mix up
 * their texts; a failed read gives undefined, as a picture without a code does.
 */
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import decoder from 'zxing-wasm/reader/zxing_reader.wasm?url'

prepareZXingModule({ overrides: { locateFile: () => decoder } })

addEventListener('message', async ({ data: { picture, answer } }: MessageEvent<{ picture: Blob | ImageData, answer: MessagePort }>) => {
  const [code] = await readBarcodes(picture, { maxNumberOfSymbols: 1 }).catch(() => [])
  answer.postMessage(code?.text || undefined)
})
