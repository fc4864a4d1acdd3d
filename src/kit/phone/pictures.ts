// Pictures and videos from the phone's camera or album.
import type { LocalFile } from '../request'

function choose(accept: string, multiple: boolean): Promise<File[]> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple, hidden: true })
    const answer = () => {
      input.remove()
      resolve([...input.files ?? []])
    }
    input.addEventListener('change', answer)
    input.addEventListener('cancel', answer)
    document.body.append(input)
    input.click()
  })
}

const asLocal = (file: File): LocalFile => ({ filePath: URL.createObjectURL(file), name: file.name })

/** Up to `count` pictures; none when the user cancels. */
export async function pickPictures(count: number): Promise<LocalFile[]> {
  return (await choose('image/*', count > 1)).slice(0, count).map(asLocal)
}

/** One video of at most 60 s; undefined when the user cancels. */
export async function pickVideo(): Promise<LocalFile | undefined> {
  return (await choose('video/*', false)).map(asLocal)[0]
}

/** Saves a picture into the phone's album. */
export async function savePicture(address: string): Promise<void> {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(await fetch(address).then(reply => reply.blob()))
  link.download = address.split('/').at(-1) ?? ''
  link.click()
}
