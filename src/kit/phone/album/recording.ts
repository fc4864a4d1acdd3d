// Reads a recording, and turns an iPhone's into the MP4 that the server keeps and every phone plays.
import { BlobSource, BufferTarget, Conversion, Input, MP4, Mp4OutputFormat, Output, QTFF } from 'mediabunny'

const open = (recording: Blob) => new Input({ source: new BlobSource(recording), formats: [QTFF, MP4] })

/** How long the recording plays; 0 when the file holds none that can be read. */
export async function seconds(recording: Blob): Promise<number> {
  const video = await open(recording).getPrimaryVideoTrack().catch(() => null)
  return video ? video.computeDuration().catch(() => 0) : 0
}

export async function toMp4(recording: Blob): Promise<Blob> {
  // Where the phone can't turn the picture into the common coding, it keeps its own.
  for (const codec of ['avc', undefined] as const) {
    const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target: new BufferTarget() })
    const conversion = await Conversion.init({ input: open(recording), output, video: { codec }, showWarnings: false })
    if (!conversion.isValid || conversion.discardedTracks.some(({ track }) => track.type === 'video')) continue
    await conversion.execute()
    if (output.target.buffer) return new Blob([output.target.buffer], { type: 'video/mp4' })
  }
  throw new Error('the recording can\'t be converted')
}
