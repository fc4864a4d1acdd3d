// The calls for the files that hang on a record.
import { type Calls, Refusal } from '../http/call'
import { attach, attachedTo, detach } from './attachments'

export const calls: Calls = {
  'app/imgfiles/add'({ fields, files }) {
    // This comes before anything is stored, so a refused upload leaves no file behind.
    if (!files.FFILE || !fields.FOREIGN_KEY) throw new Refusal('文件没有对应的记录')
    // Number here and in the listing makes "07" and "7" the same kind.
    attach(fields.FOREIGN_KEY, Number(fields.TYPE), files.FFILE)
  },
  'app/imgfiles/delete': ({ fields }) => detach(fields.IMGFILES_ID),
  'app/imgfiles/listImgs': ({ fields }) => ({ imgs: attachedTo(fields.FOREIGN_KEY ?? '', Number(fields.TYPE)) }),
}
