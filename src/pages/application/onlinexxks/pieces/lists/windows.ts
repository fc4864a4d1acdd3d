// The time within which a training or an exam takes place, as a row of a list shows it.
import { timeOf } from '@/common/times'
import { serverTime } from '@/kit/serverTime'

export interface Window { start: number, end: number }
/** Before, within and after the window. */
export type Step = '1' | '2' | '3'
export const stepNames: Record<Step, string> = { 1: '未开始', 2: '进行中', 3: '已结束' }

export const trainingWindow = (row: { PEIXUE_START_TIME?: string, PEIXUE_END_TIME?: string }): Window =>
  ({ start: timeOf(row.PEIXUE_START_TIME), end: timeOf(`${row.PEIXUE_END_TIME} 23:59:59`) })

export function examWindow({ EXAMTIME, ANSWERSHEETTIME }: { EXAMTIME?: string, ANSWERSHEETTIME?: string | number }): Window {
  const start = timeOf(EXAMTIME)
  return { start, end: start + Number(ANSWERSHEETTIME) * 60_000 }
}

/** Undefined where the window can't be read. */
export function stepAt({ start, end }: Window, now: number): Step | undefined {
  if (now < start) return '1'
  if (now <= end) return '2'
  return now > end ? '3' : undefined
}

export function countdown(ms: number): string {
  if (ms <= 0) return '已超时'
  const seconds = Math.floor(ms / 1000)
  const two = (value: number) => String(Math.floor(value)).padStart(2, '0')
  const parts = [[two(seconds / 86_400), '天'], [two(seconds / 3600 % 24), '小时'], [two(seconds / 60 % 60), '分钟']] as const
  return parts.map(([value, unit]) => (value === '00' ? '' : value + unit)).join('') + `${two(seconds % 60)}秒`
}

export const hasStarted = (time = '') => !(serverTime() < timeOf(time))
