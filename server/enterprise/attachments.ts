// Files that hang on a record: photos, videos and signatures, found by the record's id and the kind of file.
import { newId, Refusal, type StoredFile } from '../http/call'
import { keepFile } from './files'

export interface Attachment { IMGFILES_ID: string, FILEPATH: string, TYPE: string, FOREIGN_KEY: string }

let attachments: Attachment[] = []

/** A record's files of one kind, oldest first. */
export const attachedTo = (FOREIGN_KEY: string, TYPE: number): Attachment[] =>
  attachments.filter(file => file.FOREIGN_KEY === FOREIGN_KEY && file.TYPE === String(TYPE))

export function attach(FOREIGN_KEY: string, TYPE: number, file: StoredFile): Attachment {
  const attachment = { IMGFILES_ID: newId(), FILEPATH: keepFile(file), TYPE: String(TYPE), FOREIGN_KEY }
  attachments.push(attachment)
  return attachment
}

/** Drops all files of a record that is deleted. */
export function detachAll(FOREIGN_KEY: string) {
  attachments = attachments.filter(file => file.FOREIGN_KEY !== FOREIGN_KEY)
}

export function detach(id = '') {
  if (!attachments.some(({ IMGFILES_ID }) => IMGFILES_ID === id)) throw new Refusal('图片不存在或已删除')
  attachments = attachments.filter(({ IMGFILES_ID }) => IMGFILES_ID !== id)
}
