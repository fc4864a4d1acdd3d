// Takes a picture of the user's face with the front camera.
import type { LocalFile } from '../request'
import { pickPictures } from './pictures'

export async function captureFace(): Promise<LocalFile | undefined> {
  return (await pickPictures(1))[0]
}
