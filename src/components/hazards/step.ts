// A hazard's next step: written once, followed by its photos, then back to the list from which it came.
import { dialog, toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { type Fields, type Reply, useServer } from '@/kit/request'
import { type Check, type FormRecord, missing } from '../form'
import { type Picture, useSaving } from '../pictures'
import { type Hazard, useHazardReader } from './hazard'

export function useStep() {
  const page = usePage()
  const { post } = useServer()
  const read = useHazardReader()
  const { isSaved, once, sendFiles } = useSaving()
  const id = page.query.id ?? ''
  let sent = ''

  return {
    id,

    /** The step is written; only photos can still be missing. */
    isSaved,

    /** Writes the step. After a try without an answer, `taken` reads from the hazard whether the step has been taken, and its reply. */
    write<R>(path: string, fields: Fields, taken: (now: Hazard) => Reply<R> | undefined) {
      const text = JSON.stringify(fields)
      return once(() => {
        sent = text
        return post<R>(path, { ...fields, HIDDEN_ID: id }, { loading: '请稍候', refused: '错误' })
      }, async () => {
        const reply = taken(await read(id))
        if (reply && sent !== text) await dialog.tell('上一次提交已经生效，之后修改的内容没有保存')
        return reply
      })
    },

    /** Sends photos, which then belong to the record with the id `owner`. */
    sendPhotos: (photos: readonly Picture[], TYPE: number, owner = '') => sendFiles(photos.map(picture => ({ picture, TYPE, FOREIGN_KEY: owner }))),

    /** Runs the checks and then the step. */
    async goSubmit(record: FormRecord, checks: readonly Check[], send: () => Promise<unknown>) {
      const [fault] = missing(record, checks)
      if (fault) return toast(fault)
      await send()
      await toast('提交成功')
      page.goback()
    },
  }
}
export type Step = ReturnType<typeof useStep>
