// Before a write on a record on which several people act: somebody may have been faster, and nobody decides on a version that he
// hasn't read.
import { toast } from '@/kit/feedback'
import { NotDone } from '@/kit/request'

/** How long the user reads that something has changed. */
const READ_MS = 2000

/** Ends a submission that can't go on. The user has been told why. */
export class Conflict extends NotDone {
  constructor(override readonly readFor = 0) { super() }
}

/** `show` brings what the server holds onto the page; `changed` is read when that isn't any more what the user has seen. */
export function useConflictCheck<T extends object>(ask: () => Promise<T | undefined>, show: (now?: T) => void, changed: (now?: T) => string) {
  /** Shows the record as it stands, and ends what the user was about to do. */
  function stop(now?: T): never {
    toast(changed(now), READ_MS)
    show(now)
    throw new Conflict(READ_MS)
  }

  /** The record as it stands, if the user may go on with it. */
  async function check(mayGoOn: (now: T) => boolean, merged = (now: T) => now): Promise<T> {
    const now = await ask()
    if (!now || !mayGoOn(now)) stop(now && merged(now))
    return now
  }

  return {
    stop,
    check,

    /** After a write without an answer: it has arrived, or the record still waits for it. */
    async find(hasArrived: (now: T) => boolean, waits: (now: T) => boolean = () => true): Promise<object | undefined> {
      return hasArrived(await check(now => hasArrived(now) || waits(now))) ? {} : undefined
    },

    /** Like `check`, and shows it so. `merged` adds what the user has put on it here. */
    async renew(mayGoOn: (now: T) => boolean, merged = (now: T) => now): Promise<void> {
      show(merged(await check(mayGoOn, merged)))
    },
  }
}
