// Files that the app has uploaded, kept in memory and served under the file host's address.
import type { StoredFile } from '../http/call'
import { newId } from '../http/call'

/** Where the file host answers; a stored path follows it directly. */
export const FILE_HOST = '/FennoryFile'

const files = new Map<string, StoredFile>()

/** Keeps a file and returns its stored path, which may name it as people do. */
export function keepFile(file: StoredFile, name = newId() + (/\.\w+$/.exec(file.name)?.[0] ?? '')): string {
  const path = `/upload/${name}`
  files.set(path, file)
  return path
}

export const dropFile = (path: string) => void files.delete(path)

export const storedFile = (path: string) => files.get(path)
