// Finds the text of a QR or bar code in a picture.
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import decoder from 'zxing-wasm/reader/zxing_reader.wasm?url'

prepareZXingModule({ overrides: { locateFile: () => decoder } })

export async function readCode(picture: Blob | ImageData): Promise<string | undefined> {
  const [code] = await readBarcodes(picture, { maxNumberOfSymbols: 1 })
  return code?.text || undefined
}
