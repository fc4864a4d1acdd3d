// The calls for safety commitments: the announcements of the three levels, and the personal letters.
import { keepFile } from '../enterprise/files'
import { people } from '../enterprise/people'
import { type Calls, Refusal } from '../http/call'
import { add, checkMayCommit, find, levels, list } from './announcements'
import { found, lettersOf, unsignedOf } from './letters'

const announcementCalls: Calls = Object.assign({}, ...levels.map((level): Calls => ({
  [`app/${level.server}/list`]: ({ fields, user }) => ({ page: { totalPage: 1 }, varList: list(level, user, fields.KEYWORDS) }),
  // Lets the app ask before the form is filled in. The refusal is returned as an ordinary answer
  // with its result and message; other errors are passed on. With nothing in the way there is no
  // answer content.
  [`app/${level.server}/check`]({ user }) {
    try {
      checkMayCommit(level, user)
    } catch (error) {
      if (error instanceof Refusal) return { result: error.result, msg: error.message }
      throw error
    }
  },
  // Without a file the signature path is undefined, and faultIn is told that there is none.
  [`app/${level.server}/add`]: ({ fields, files, user }) => add(level, user, fields, files.FFILE && keepFile(files.FFILE)),
  [`app/${level.server}/goEdit`]: ({ fields, user }) => ({ pd: find(level, user, fields[level.id]) }),
})))

/** These calls name the user by his id alone. */
const named = (id?: string) => people.find(({ USER_ID }) => USER_ID === id)

const letterCalls: Calls = {
  'app/corppromise/ISSIGN_II': ({ fields }) => ({ ISSIGN: unsignedOf(named(fields.USER_ID)) ? 1 : 0 }),
  'app/corppromise/promiselist_II': ({ fields }) => ({ varList: lettersOf('promiser', named(fields.USER_ID)) }),
  'app/corppromise/receivePromiseList_II': ({ fields }) => ({ varList: lettersOf('covered', named(fields.USER_ID)) }),

  'app/corppromise/promise_II'({ fields }) {
    // Gives one letter at a time. Once it is signed, unsignedOf finds the next, and after the last
    // one the call returns nothing.
    const entry = unsignedOf(named(fields.USER_ID))
    return entry && { TEXT: entry.letter, COLLATERAL: entry.items, COVERPEOPLE: [{ USERNAME: entry.covered.NAME }], PROMISEPEOPLE_ID: entry.PROMISEPEOPLE_ID }
  },

  'app/corppromise/editpeople_II'({ fields, files }) {
    const entry = found(fields.PROMISEPEOPLE_ID)
    if (entry.promiser.CORPINFO_ID !== fields.CORPINFO_ID) throw new Refusal('承诺书不属于本企业')
    // Both refusals come before keepFile, so a file is stored only for a letter that can be
    // signed. The pattern checks the form of the date alone.
    if (!files.FFILE || !/^\d{4}-\d\d-\d\d$/.test(fields.SIGNTIME ?? '')) throw new Refusal('缺少签名')
    // The filled SIGNTIME moves the letter from the unsigned ones to the lists of both people.
    Object.assign(entry, { FILEPATH: keepFile(files.FFILE), SIGNTIME: fields.SIGNTIME })
  },

  'app/corppromise/goEdit_II'({ fields }) {
    const { letter, items, covered, PROMISEPEOPLE_ID, SIGNTIME, FILEPATH } = found(fields.PROMISEPEOPLE_ID)
    return { varList: letter, people: { PROMISEPEOPLE_ID, SIGNTIME, FILEPATH }, promistDetail: items, coverpeople: [{ USERNAME: covered.NAME }] }
  },

  'app/corppromise/editIsRead_II': ({ fields }) => void Object.assign(found(fields.PROMISEPEOPLE_ID), { ISREAD: 1 }),
}

export const calls: Calls = { ...announcementCalls, ...letterCalls }
/**
 * Only the letters are open; the announcement calls need the user. server/calls.ts gathers these
 * paths from all areas.
 */
export const openCalls = Object.keys(letterCalls)
