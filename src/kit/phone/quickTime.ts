// Turns an iPhone's recording into the MP4 that the server keeps and every phone plays.
import { ALL_FORMATS, BlobSource, BufferTarget, Conversion, Input, Mp4OutputFormat, Output } from 'mediabunny'

export async function toMp4(recording: Blob): Promise<Blob> {
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target: new BufferTarget() })
  const input = new Input({ source: new BlobSource(recording), formats: ALL_FORMATS })
  const conversion = await Conversion.init({ input, output, video: { codec: 'avc' }, audio: { codec: 'aac' } })
  await conversion.execute()
  if (!output.target.buffer) throw new Error('the recording can\'t be converted')
  return new Blob([output.target.buffer], { type: 'video/mp4' })
}
