// Lets the user choose files on the phone, or make them with the phone's camera app.
import { platform } from '../device'

export type Kind = 'image' | 'video'

function choose(kind: Kind, multiple: boolean, camera: boolean): Promise<File[]> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept: `${kind}/*`, multiple, hidden: true })
    if (camera) input.setAttribute('capture', 'environment')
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

/** None when the user cancels. */
export async function chooseFiles(kind: Kind, count = 1): Promise<File[]> {
  let camera = false
  // Everywhere else the system's own chooser offers the camera beside the album.
  if (platform === 'android') {
    const { cover } = await import('../cover')
    const source = await cover<'camera' | 'album'>((await import('./SourceSheet.vue')).default, { kind })
    if (!source) return []
    camera = source === 'camera'
  }
  return (await choose(kind, count > 1 && !camera, camera)).slice(0, count)
}
