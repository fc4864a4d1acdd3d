// A hazard's next step: written once, followed by its photos, then back to the list from which it came.
import { shallowRef } from 'vue'
import { usePage } from '@/kit/pages'
import { type Fields, type Reply, useServer } from '@/kit/request'
import { useForm } from '../forms/useForm'
import type { Following } from '../media/pictures'
import { useConflictCheck } from '../saving/useConflictCheck'
import type { Once } from '../saving/useSaving'
import { changeOf, type Hazard, isAsRead, type NextStep, useHazardReader, waitsFor } from './hazard'

export function useStep(step: NextStep) {
  const page = usePage()
  const id = page.query.id ?? ''
  const { writeOnce, sendFiles, ...form } = useForm()
  const read = useHazardReader()
  const newer = shallowRef<Hazard>()
  const { check } = useConflictCheck(() => read(id), now => { newer.value = now }, now => changeOf(step, now!))

  return {
    ...form,
    id,
    /** The hazard as it stands, where it isn't any more what the page shows. */
    newer,
    /** Whose step it is. */
    user: useServer().user!,

    /**
     * Writes the step on the hazard that the user has read. After a try without an answer, `taken` reads from the hazard whether the
     * step has been taken, and what its answer would have held. Files that go `before` it belong to the hazard itself.
     */
    async write<R>(
      loaded: Hazard, path: string, fields: Fields, taken: (now: Hazard, sent: Fields) => Reply<R> | undefined,
      { before = [], ...more }: Pick<Once<R>, 'idOf' | 'files'> & { before?: readonly Following[] } = {},
    ): Promise<void> {
      await writeOnce<R>({ path, fields, options: { refused: '错误' } }, async (_, sent) => taken(await read(id), sent), {
        ...more,
        async first() {
          await check(now => waitsFor(step, now) && isAsRead(loaded, now))
          await sendFiles(before)
        },
      })
      // Those that the user has added since a try without an answer.
      await sendFiles(before)
    },
  }
}
export type Step = ReturnType<typeof useStep>
