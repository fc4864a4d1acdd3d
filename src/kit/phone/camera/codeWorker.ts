import { prepareZXingModule, purgeZXingModule, readBarcodes } from 'zxing-wasm/reader'
import decoder from 'zxing-wasm/reader/zxing_reader.wasm?url'

const prepare = () => prepareZXingModule({ overrides: { locateFile: () => decoder } })
prepare()

addEventListener('message', async ({ data }: MessageEvent<Blob | ImageData>) => {
  try {
    const [code] = await readBarcodes(data, { maxNumberOfSymbols: 1 })
    postMessage(code?.text || undefined)
  } catch {
    // A decoder that didn't load is kept as it is, so the next picture gets a new one.
    purgeZXingModule()
    prepare()
    postMessage(undefined)
  }
})
