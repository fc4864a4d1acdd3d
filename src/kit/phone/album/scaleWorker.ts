/*
 * Answers each posted file with its scaled picture, or undefined when scaling fails.
 */
import { scalePicture } from './scalePicture'

addEventListener('message', ({ data }: MessageEvent<Blob>) => {
  scalePicture(data).then(scaled => postMessage(scaled), () => postMessage(undefined))
})
