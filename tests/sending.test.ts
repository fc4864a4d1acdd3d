// Files that follow a record, without a screen.
import { expect, test } from 'vitest'
import type { Picture } from '@/components/media/pictures'
import { fileSending } from '@/components/saving/sendingFiles'
import type { Page } from '@/kit/pages'
import { type Server, Unanswered } from '@/kit/request'

test('a photo whose answer got lost isn\'t sent twice, though another page has lost one before', async () => {
  const held: { IMGFILES_ID: string, FILEPATH: string }[] = []
  let breaks = true
  const server = {
    post: async () => ({ imgs: held }),
    // The file is stored before the break, so it is the answer that gets lost, not the photo.
    async upload() {
      held.push({ IMGFILES_ID: String(held.length), FILEPATH: '' })
      if (breaks) throw new Unanswered('')
    },
  } as unknown as Server
  const open = () => fileSending({ page: { closed: false } as Page, server, lack: String })
  const photo = (id = ''): Picture => ({ id, filePath: '', name: '' })
  const file = (picture: Picture) => ({ picture, TYPE: 3, FOREIGN_KEY: 'record' })

  await expect(open().sendFiles([file(photo())])).rejects.toThrow(Unanswered)
  await new Promise(resolve => setTimeout(resolve, 5))
  const page = open()
  // The first is the photo from the page before, now with its id; the second is new and has none
  // yet.
  const files = [file(photo('0')), file(photo())]
  await expect(page.sendFiles(files)).rejects.toThrow(Unanswered)
  breaks = false
  await page.sendFiles(files)
  // Photo '0' came from the first page, and '1' was stored just before its answer broke. A third
  // would mean that the last try sent '1' again.
  expect(held).toHaveLength(2)
})
