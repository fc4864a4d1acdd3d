// The place that a record keeps: where the phone is now.
import { loading, toast } from '@/kit/feedback'
import { openPages } from '@/kit/pages'
import { position, toBaidu } from '@/kit/phone/position'
import { NotDone } from '@/kit/request'

/** The phone's position as the server stores it (BD-09). Without one the user is told, and nothing goes on. */
export async function here(): Promise<{ LATITUDE: number, LONGITUDE: number }> {
  const done = loading('请稍候', { page: openPages.at(-1), holds: true })
  const found = await position().catch(() => undefined)
  done()
  if (found) {
    const { latitude, longitude } = toBaidu(found)
    return { LATITUDE: latitude, LONGITUDE: longitude }
  }
  toast('获取位置失败', 2000)
  throw new NotDone('no position')
}
