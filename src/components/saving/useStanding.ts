// A record on which several people act, as it stands on the server. Somebody may have been faster, and nobody decides on a version
// that he hasn't read.
import type { Ref } from 'vue'
import { toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { stopWork } from './insist'

/** `shown` is what the page shows; `changed` is read when that isn't any more how the record stands. */
export function useStanding<T extends object>(shown: Ref<T | undefined>, ask: () => Promise<T | undefined>, changed: string) {
  const page = usePage()

  /** Shows the record as it stands, and ends what the user was about to do. */
  function stop(now?: T): never {
    stopWork(page, changed, () => {
      shown.value = now ?? shown.value
      toast(changed, 2000)
    })
  }

  return {
    stop,

    /** Looks what a write without an answer has done: it has arrived, or the record still waits for it. */
    async find(hasArrived: (now: T) => boolean, waits: (now: T) => boolean = () => true): Promise<object | undefined> {
      const now = await ask()
      if (now && hasArrived(now)) return {}
      if (!now || !waits(now)) stop(now)
    },

    /** Before a write: goes on with the record as it stands now, if the user may. `merged` adds what he has put on it here. */
    async renew(mayGoOn: (now: T) => boolean, merged = (now: T) => now): Promise<void> {
      const now = await ask()
      if (!now || !mayGoOn(now)) stop(now && merged(now))
      shown.value = merged(now)
    },
  }
}
