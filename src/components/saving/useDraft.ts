// Keeps on the phone what is typed into a new record. A phone may end the app while its camera is open, or while a report is on its way;
// when the same form is opened again, the text stands there.
import { reactive, watch } from 'vue'
import { formatDate, store } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { read, remove, write } from '@/kit/phone/storage'
import { onSave } from './onSave'
import type { RecordState } from './recordState'

interface Draft<R> {
  /** Where the record stood when the app ended. Once it is saved, only its files were missing. */
  is: RecordState['is']
  typed?: Partial<R>
}

const RESTORED = '已恢复上次填写的内容，照片和签名需要重新添加'
const messages: Record<RecordState['is'], string> = {
  unsent: RESTORED,
  unanswered: `上一次提交没有收到回应，可能已经生效，请先查看记录，以免重复提交。\n${RESTORED}`,
  saved: '上一次提交的内容已经保存，但照片可能没有上传完',
}

/** A form offers no time that has passed. */
const withoutPast = (_: string, value: unknown) =>
  (typeof value === 'string' && /^\d{4}-\d\d-\d\d( \d\d:\d\d)?$/.test(value) && value < formatDate(new Date(), 'yyyy-MM-dd hh:mm') ? '' : value)

/** `typed` names what of the record the user fills in. Pictures don't outlive the app. */
export function useDraft<R extends object>(typed: (record: R) => Partial<R>) {
  const page = usePage()
  const key = `draft ${store.loginUserId} ${page.route} ${JSON.stringify(page.query)}`
  const mayHaveArrived = () => [...page.warnings].some(warning => warning())

  let isResumed = false
  page.inputs.add({ touch() {}, isChanged: () => isResumed, settle: () => { isResumed = false } })

  let stop: (() => void) | undefined
  onSave({
    saved() {
      if (!stop) return
      stop()
      void write(key, { is: 'saved' })
    },
  })

  /** Puts what has been kept into the new record, and keeps it from now on. */
  return async function resume(record: R): Promise<R> {
    const kept = reactive(record) as R
    const draft = await read<Draft<R>>(key)
    if (draft) {
      Object.assign(kept, JSON.parse(JSON.stringify(draft.typed ?? {}), withoutPast))
      isResumed = draft.typed !== undefined
      void dialog.open({ message: messages[draft.is], cancel: false, page })
    }
    const isInDoubt = draft?.is === 'unanswered'
    stop = watch(() => ({ is: isInDoubt || mayHaveArrived() ? 'unanswered' : 'unsent', typed: typed(kept) }), now => void write(key, now), { deep: true })
    page.whenClosed(() => {
      stop?.()
      void remove(key)
    })
    return kept
  }
}
