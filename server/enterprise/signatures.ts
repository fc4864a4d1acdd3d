// The signatures of the sample people, each in his own name.
import type { StoredFile } from '../http/call'
import { keepFile } from './files'
import { drawing } from './sampleFiles'

export const signature = (name: string): StoredFile => drawing('signature',
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 900 435"><rect width="900" height="435" fill="#fff"/><text x="450" y="280" font-size="190"'
  + ` font-family="KaiTi, STKaiti, Kaiti SC, serif" font-style="italic" text-anchor="middle" transform="rotate(-4 450 218)">${name}</text></svg>`)

const kept = new Map<string, string>()

/** The stored path of a person's signature. */
export function signatureOf(name: string): string {
  const path = kept.get(name) ?? keepFile(signature(name))
  kept.set(name, path)
  return path
}
