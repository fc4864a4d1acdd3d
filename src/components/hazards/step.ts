// A hazard's next step: written once, followed by its photos, then back to the list from which it came.
import { usePage } from '@/kit/pages'
import { type Fields, type Reply, useServer } from '@/kit/request'
import { useForm } from '../forms/useForm'
import { type Hazard, useHazardReader } from './hazard'

export function useStep() {
  const id = usePage().query.id ?? ''
  const { change, ...form } = useForm()
  const read = useHazardReader({ outlives: true })
  return {
    ...form,
    id,
    /** Whose step it is, whoever is signed in by the time it is written. */
    user: useServer().user!,

    /**
     * Writes the step. After a try without an answer, `taken` reads from the hazard whether the step has been taken, and its reply;
     * likewise where `idOf` finds no id in the answer that files need.
     */
    write: <R>(path: string, fields: Fields, taken: (now: Hazard, sent: Fields) => Reply<R> | undefined, idOf?: (reply: Reply<R>) => unknown) =>
      change<R>({ path, fields, options: { refused: '错误' } }, async (_, sent) => taken(await read(id), sent), { idOf }),
  }
}
export type Step = ReturnType<typeof useStep>
