// Takes a picture away once the user has confirmed it; a stored one leaves the server first.
import { dialog, type Question, toast } from '@/kit/feedback'
import { useServer } from '@/kit/request'
import { useRemoval } from '../saving/useRemoval'
import type { AttachedFile, Picture } from './pictures'

export function usePictureRemoval() {
  const { post } = useServer()
  const remove = useRemoval()

  async function isStored({ id, place }: Picture) {
    const { imgs } = await post<{ imgs: AttachedFile[] }>('app/imgfiles/listImgs', { ...place }, { loading: '请稍候' })
    return !imgs || imgs.some(({ IMGFILES_ID }) => IMGFILES_ID === id)
  }

  /** True when it is gone. */
  return async function removePicture(picture: Picture, question: Partial<Question>): Promise<boolean> {
    if (!await dialog.ask({ message: '确定要删除这张图片吗？', ...question })) return false
    if (picture.id) {
      await remove(picture.id, { path: 'app/imgfiles/delete', fields: { IMGFILES_ID: picture.id } }, () => isStored(picture))
      toast('删除成功')
    }
    return true
  }
}
