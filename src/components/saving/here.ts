// The place that a record keeps: where the phone is now.
import { toast } from '@/kit/feedback'
import type { Page } from '@/kit/pages'
import { position, toBaidu } from '@/kit/phone/position'
import { NotDone } from '@/kit/request'

/** The phone's position as the server stores it (BD-09). Without one nothing goes on, and the page says so as long as it is open. */
export async function here(page: Page): Promise<{ LATITUDE: number, LONGITUDE: number }> {
  const found = await position().catch(() => undefined)
  if (found) {
    const { latitude, longitude } = toBaidu(found)
    return { LATITUDE: latitude, LONGITUDE: longitude }
  }
  const reason = '获取位置失败'
  if (!page.closed) toast(reason, 2000)
  throw new NotDone(reason)
}
