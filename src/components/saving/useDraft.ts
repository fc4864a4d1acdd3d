// Keeps on the phone what is typed into a new record. A phone may end the app while its camera is open; when the same form is opened
// again, the text stands there.
import { reactive, watch } from 'vue'
import { store } from '@/common/tool'
import { dialog } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { read, remove, write } from '@/kit/phone/storage'
import { onSave } from './onSave'

interface Draft<R> {
  typed: Partial<R>
  /** It was on its way when the app ended. */
  mayHaveArrived: boolean
}

/** `typed` names what of the record the user fills in. Pictures don't outlive the app. */
export function useDraft<R extends object>(typed: (record: R) => Partial<R>) {
  const page = usePage()
  const key = `draft ${store.loginUserId} ${page.route} ${JSON.stringify(page.query)}`
  const mayHaveArrived = () => [...page.warnings].some(warning => warning())

  let isResumed = false
  page.inputs.add({ touch() {}, isChanged: () => isResumed, settle: () => { isResumed = false } })

  let stop: (() => void) | undefined
  /** Once only: the same form may have been opened anew since. */
  function forget() {
    if (!stop) return
    stop()
    stop = undefined
    void remove(key)
  }
  page.whenClosed(forget)
  onSave({ saved: forget })

  /** Puts what has been kept into the new record, and keeps it from now on. */
  return async function resume(record: R): Promise<R> {
    const kept = reactive(record) as R
    const draft = await read<Draft<R>>(key)
    if (draft) {
      Object.assign(kept, draft.typed)
      isResumed = true
      const doubt = draft.mayHaveArrived ? '上一次提交没有收到回应，可能已经生效。\n' : ''
      void dialog.open({ message: `${doubt}已恢复上次填写的内容，照片和签名需要重新添加`, cancel: false, page })
    }
    stop = watch(() => ({ typed: typed(kept), mayHaveArrived: mayHaveArrived() }), now => void write(key, now), { deep: true })
    return kept
  }
}
