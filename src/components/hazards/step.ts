// A hazard's next step: written once, followed by its photos, then back to the list from which it came.
import { toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { type Fields, type Reply, useServer } from '@/kit/request'
import { useEnding } from '../saving/ending'
import { type Check, type FormRecord, missing } from '../forms/form'
import { useSaving } from '../media/pictures'
import { useUnsaved } from '../saving/unsaved'
import { type Hazard, useHazardReader } from './hazard'

export function useStep() {
  const page = usePage()
  const { post } = useServer()
  const read = useHazardReader()
  let isTouched = false
  useUnsaved(() => isTouched && !isSaved.value)
  const { isSaved, once, sendFiles } = useSaving()
  const end = useEnding()
  const id = page.query.id ?? ''

  return {
    id,

    /** The step is written; only photos can still be missing. */
    isSaved,

    /** Writes the step. After a try without an answer, `taken` reads from the hazard whether the step has been taken, and its reply. */
    write<R>(path: string, fields: Fields, taken: (now: Hazard) => Reply<R> | undefined) {
      // Also for who leaves before the answer: the hazard may have left the list.
      page.markBelow()
      return once(() => post<R>(path, { ...fields, HIDDEN_ID: id }, { loading: '请稍候', refused: '错误' }), async () => taken(await read(id)), fields)
    },

    sendFiles,

    /** Something has been filled in. */
    touch() { isTouched = true },

    /** Runs the checks and then the step. */
    async goSubmit(record: FormRecord, checks: readonly Check[], send: () => Promise<unknown>) {
      const [fault] = missing(record, checks)
      if (fault) return toast(fault)
      await send()
      await end()
    },
  }
}
export type Step = ReturnType<typeof useStep>
