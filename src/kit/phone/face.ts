// Takes a picture of the user's face with the front camera.
import type { LocalFile } from '../request'
import { cover } from './cover'

/** Undefined when the user cancels. */
export async function captureFace(): Promise<LocalFile | undefined> {
  const picture = await cover<Blob>((await import('./FaceView.vue')).default)
  return picture && { filePath: URL.createObjectURL(picture), name: 'face.jpg' }
}
