// Pictures and videos from the phone's camera or album, ready to be shown and sent.
import { isVideo } from '@/common/tool'
import { loading, toast } from '@/kit/feedback'
import { lazily } from '@/kit/lazy'
import type { LocalFile } from '@/kit/request'
import { chooseFiles } from './files'

const LONGEST_VIDEO = 60
const recording = () => import('./recording')
const scaling = () => import('./scalePicture')

/** Keeps touches off the page: a report submitted meanwhile would go without its pictures. */
const preparing = () => loading('处理中', { holds: true })

// The address holds as long as the app runs: whether a page, a preview or an upload still needs it, nobody here knows.
const localFile = (content: Blob, name: string): LocalFile => ({ filePath: URL.createObjectURL(content), name })

const named = (file: File, extension: string) => `${file.name.replace(/\.[^.]*$/, '') || 'file'}.${extension}`

/** Undefined when the file is no picture that this phone can read. */
async function scaled(file: File): Promise<Blob | undefined> {
  if (typeof OffscreenCanvas === 'undefined') return (await lazily(scaling)).scalePicture(file).catch(() => undefined)
  const worker = new Worker(new URL('./scaleWorker.ts', import.meta.url), { type: 'module' })
  try {
    return await lazily(() => new Promise((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) => resolve(data)
      // Only an error within its code has a text; one without it hasn't loaded.
      worker.onerror = error => (error.message ? resolve(undefined) : reject(new Error('the worker has not loaded')))
      worker.postMessage(file)
    }))
  } finally {
    worker.terminate()
  }
}

/** Up to `count` pictures, upright and at most 1920 px long; none when the user cancels. */
export async function pickPictures(count: number): Promise<LocalFile[]> {
  const files = await chooseFiles('image', count)
  const pictures: LocalFile[] = []
  const done = preparing()
  try {
    // One after another: several full-size photos at once are more than a cheap phone's memory holds.
    for (const file of files) {
      const picture = await scaled(file)
      if (picture) pictures.push(localFile(picture, picture.type === 'image/jpeg' ? named(file, 'jpg') : file.name))
      else toast('图片无法读取，请换一张', 2000)
    }
  } finally {
    done()
  }
  return pictures
}

/** One video of at most 60 s; undefined when the user cancels, or when he has been told why it can't be taken. */
export async function pickVideo(): Promise<LocalFile | undefined> {
  const [file] = await chooseFiles('video')
  if (!file) return
  const done = preparing()
  try {
    const { seconds, toMp4 } = await lazily(recording)
    // The file itself tells its length; an iPhone's player may say nothing before the user taps it.
    const length = await seconds(file)
    if (!length && isVideo(file.name)) return void toast('视频无法读取，请换一个', 2000)
    // Phones round up: a recording that stops at 60 s may last a moment longer.
    if (length >= LONGEST_VIDEO + 1) return void toast(`视频不能超过${LONGEST_VIDEO}秒`, 2000)
    // An iPhone records QuickTime files.
    const mp4 = /\.mov$/i.test(file.name) ? await toMp4(file).catch(() => undefined) : undefined
    return mp4 ? localFile(mp4, named(file, 'mp4')) : localFile(file, file.name)
  } finally {
    done()
  }
}
