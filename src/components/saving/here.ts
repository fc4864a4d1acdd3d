// The place that a record keeps: where the phone is now.
import { toast } from '@/kit/feedback'
import { position, toBaidu } from '@/kit/phone/position'
import { NotDone } from '@/kit/request'

/** The phone's position as the server stores it (BD-09). Without one nothing goes on, which the user is told. */
export async function here(): Promise<{ LATITUDE: number, LONGITUDE: number }> {
  const found = await position().catch(() => undefined)
  if (found) {
    const { latitude, longitude } = toBaidu(found)
    return { LATITUDE: latitude, LONGITUDE: longitude }
  }
  const reason = '获取位置失败'
  toast(reason, 2000)
  throw new NotDone(reason)
}
