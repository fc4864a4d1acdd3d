// Where a record stands between its page and the server, and what the user reads of that.
import type { Fields, LocalFile, CallOptions, Reply } from '@/kit/request'

export interface Write {
  path: string
  fields: Fields
  /** With files, the write is an upload. */
  files?: Record<string, LocalFile>
  options?: CallOptions
}

/** What a record holds while a change to it has no answer. */
export const UNKNOWN = Symbol('nobody knows')
/** What a write says, as text. */
export type Content = string

export type RecordState =
  /** The server doesn't have it: the next try sends it. */
  | { is: 'unsent' }
  /** It has been sent, and no answer has come. The next try looks whether a new record has arrived; a change is sent once more. */
  | { is: 'unanswered', sent: Write, filesFollow: boolean }
  /** The server has it: only its files and changes can follow. What it holds needs no more sending. */
  | { is: 'saved', reply: Reply<unknown>, holds: Content | typeof UNKNOWN }

/** Tells whether the user has changed something since. A drawing or photo made anew is a change too. */
export const contentOf = ({ fields, files }: Write): Content => JSON.stringify({ fields, files })

const mayHaveArrived = (state: RecordState) => state.is === 'unanswered' || (state.is === 'saved' && state.holds === UNKNOWN)
const lackOfFiles = (state: RecordState) => (state.is === 'unanswered' && state.filesFollow ? '，但文件还没有上传' : '')

/** Read by who leaves the page then. */
export const warningOf = (state: RecordState) =>
  (mayHaveArrived(state) ? `上一次提交没有收到回应，可能已经生效${lackOfFiles(state)}。离开后不会再次提交` : undefined)
