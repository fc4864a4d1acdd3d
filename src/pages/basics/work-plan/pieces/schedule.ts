// The user's schedule: one entry a day.
import type { Server } from '@/kit/request'

export interface Schedule { id: string, title?: string, desc?: string }
export const scheduleOptions = { loading: '请稍候', refused: '获取数据失败' }

/** Without a day, today's. */
export async function readSchedule({ post, user }: Server, day = ''): Promise<Schedule | undefined> {
  const { varList = [] } = await post<{ varList: Schedule[] }>('app/schedule/getData', { CDATA: day, USERNAME: user?.USERNAME }, scheduleOptions)
  return varList[0]
}
