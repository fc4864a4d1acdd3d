// A step and the signature below it. The step is written first, so its signature can get lost: whoever has taken the step can then
// still add it, and nothing else.
import { computed, type Ref, ref, watch } from 'vue'
import { store } from '@/common/tool'
import { VARARODE } from '@/kit/feedback'
import { usePictureRemoval } from '../media/pictureRemoval'
import { filesOf, type Picture, storedPictures } from '../media/pictures'
import type { Write } from '../saving/recordState'
import { type Arrived, useSaving } from '../saving/useSaving'
import type { Signature } from '../signature/SignatureRow.vue'
import { type Step, taskOf } from './approval'
import type { Approval } from './useApproval'

export function useSigning(step: Step, approval: Ref<Approval | undefined>) {
  const { isSaved, writeOnce, sendFiles, submit } = useSaving({ text: '保存成功', ms: 2000, atOnce: true, lack: () => '签名还没有上传' })
  const removePicture = usePictureRemoval()

  const place = () => ({ TYPE: step.fileKind, FOREIGN_KEY: String(approval.value?.pd.LIMITSPACEAPPROVE_ID) })
  const stored = computed(() => storedPictures(approval.value?.[step.files] ?? [], place()))
  const task = computed(() => {
    const left = approval.value && taskOf(step, approval.value.pd, stored.value, store.loginUserId)
    return left && isSaved.value ? 'sign' : left
  })

  const signatures = ref<Signature[]>([])
  watch(approval, () => {
    signatures.value = [...stored.value.map(picture => ({ ...picture, time: '' })), ...signatures.value.filter(({ id }) => !id)]
  })
  /** The same objects on every try: each knows whether it has been sent. */
  const drawn = computed(() => signatures.value.filter(({ id }) => !id).map((signature): Picture => ({ ...signature, id: '' })))

  async function mayRemove({ id = '', filePath, name }: Signature): Promise<boolean> {
    const isGone = await removePicture({ id, filePath, name, place: place() }, { title: VARARODE })
    if (isGone && id) approval.value![step.files] = approval.value![step.files]?.filter(({ IMGFILES_ID }) => IMGFILES_ID !== id)
    return isGone
  }

  const files = () => filesOf(place().FOREIGN_KEY, step.fileKind, [...stored.value, ...drawn.value])

  return {
    task, signatures, mayRemove, submit,
    /** Takes the step, and signs it where something has been drawn. */
    take: (write: Write, arrived: Arrived<unknown>, first: () => Promise<unknown>) => writeOnce(write, arrived, { first, files: drawn.value.length > 0 && files }),
    /** Adds the signature of a step that has been taken. */
    addSignature: () => sendFiles(files()),
  }
}
