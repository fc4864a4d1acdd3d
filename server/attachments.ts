// Files that hang on a record: photos, videos and signatures, found by the record's id and the kind of file.
import { type Calls, newId, Refusal, type StoredFile } from './call'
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

export const attachmentCalls: Calls = {
  'app/imgfiles/add'({ fields, files }) {
    if (!files.FFILE || !fields.FOREIGN_KEY) throw new Refusal('文件没有对应的记录')
    attach(fields.FOREIGN_KEY, Number(fields.TYPE), files.FFILE)
  },

  'app/imgfiles/delete'({ fields }) {
    if (!attachments.some(file => file.IMGFILES_ID === fields.IMGFILES_ID)) throw new Refusal('图片不存在或已删除')
    attachments = attachments.filter(file => file.IMGFILES_ID !== fields.IMGFILES_ID)
  },

  'app/imgfiles/listImgs': ({ fields }) => ({ imgs: attachedTo(fields.FOREIGN_KEY ?? '', Number(fields.TYPE)) }),
}
