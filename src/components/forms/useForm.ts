// A form from its checks to the record on the server.
import type { Ending } from '../saving/useSubmit'
import { useSaving } from '../saving/useSaving'
import { useFaults } from './faults'
import { type Check, type FormRecord, missing } from './form'

export function useForm(ending?: Ending) {
  const saving = useSaving(ending)
  const passes = useFaults()
  return {
    ...saving,
    /** Runs the checks and then the submission; only when all of it has arrived does the page close. */
    async submit<R extends FormRecord>(record: R, checks: readonly Check<Extract<keyof R, string>>[], work: () => Promise<unknown>) {
      if (passes(missing(record, checks)[0])) await saving.submit(work)
    },
  }
}
