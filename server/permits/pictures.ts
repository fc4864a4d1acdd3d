// The picture that some permits carry: sent as soon as it is chosen, before the permit itself is saved.
import type { Kind } from '../../src/permits/kind'
import { dropFile, keepFile } from '../enterprise/files'
import { type Calls, Refusal } from '../http/call'

/** Only what was sent here can be deleted here. */
const sent = new Set<string>()

export const pictureCalls = (kind: Kind): Calls => (kind.rows.some(row => 'input' in row && row.input === 'picture') ? {
  [`app/${kind.server}/uploadImg`]({ files }) {
    if (!files.FFILE) throw new Refusal('没有收到图片')
    const path = keepFile(files.FFILE)
    sent.add(path)
    // The enterprise's own server answers this call without a result.
    return { result: undefined, path }
  },
  [`app/${kind.server}/deleteImg`]({ fields }) {
    if (!sent.delete(fields.path ?? '')) throw new Refusal('图片不存在或已删除')
    dropFile(fields.path!)
  },
} : {})
