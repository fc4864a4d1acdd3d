// The photos of a check item, as the server holds them.
import { toast } from '@/kit/feedback'
import { NotDone, useServer } from '@/kit/request'
import { type AttachedFile, type Picture, storedPictures } from '../media/pictures'
import { useWholeList } from '../lists/wholeList'

export const ITEM_PHOTO = 14

/** Photos hang on the item's id within its check; without one they would mix with those of other items. */
export function useItemPhotos(recordItemId?: string) {
  const { post } = useServer()
  const photos = useWholeList<Picture>(async () => {
    if (!recordItemId) {
      toast('检查项不存在', 2000)
      throw new NotDone('no check item')
    }
    const { imgs = [] } = await post<{ imgs: AttachedFile[] }>('app/imgfiles/listImgs', { FOREIGN_KEY: recordItemId, TYPE: ITEM_PHOTO }, { loading: '请稍候' })
    return storedPictures(imgs, { TYPE: ITEM_PHOTO, FOREIGN_KEY: recordItemId })
  })
  void photos.getQuery()
  return photos
}
