// The files that samples show: drawn scenes of the plant, films, and a plan as a document.
import type { StoredFile } from '../http/call'
import cabinet from '../samples/cabinet.svg?raw'
import detector from '../samples/detector.svg?raw'
import drillPlan from '../samples/drill-plan.pdf?inline'
import flange from '../samples/flange.svg?raw'
import leak from '../samples/leak.mp4?inline'
import taught from '../samples/lesson.mp4?inline'
import passage from '../samples/passage.svg?raw'
import railing from '../samples/railing.svg?raw'

export const drawing = (name: string, svg: string): StoredFile => ({ name: `${name}.svg`, type: 'image/svg+xml', content: new TextEncoder().encode(svg) })
const fromAddress = (name: string, type: string, address: string): StoredFile =>
  ({ name, type, content: Buffer.from(address.slice(address.indexOf(',') + 1), 'base64') })

/** Each scene holds both what is wrong and what it looks like when mended. */
const scenes = { cabinet, detector, flange, passage, railing }
export type Scene = keyof typeof scenes
export const photo = (scene: Scene, isMended = false) =>
  drawing(scene, scenes[scene].replace('</svg>', `<style>.${isMended ? 'fault' : 'mended'} { display: none }</style></svg>`))

export const film = fromAddress('leak.mp4', 'video/mp4', leak)
export const lesson = fromAddress('lesson.mp4', 'video/mp4', taught)
export const plan = fromAddress('drill-plan.pdf', 'application/pdf', drillPlan)
