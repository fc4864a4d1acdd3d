// The periods in which something recurs, such as a check or a patrol.
import { timeText } from '../http/call'

/** Months in three parts: from the 1st, the 11th and the 21st. */
function tenDays(year: number, month: number, day: number, ago: number): Date {
  const part = month * 3 + Math.min(Math.floor((day - 1) / 10), 2) - ago
  return new Date(year, Math.floor(part / 3), (part - 3 * Math.floor(part / 3)) * 10 + 1)
}

function periodStart(period: string, ago: number): Date {
  const today = new Date()
  const [year, month, day] = [today.getFullYear(), today.getMonth(), today.getDate()]
  switch (period) {
    case '每周': return new Date(year, month, day - (today.getDay() + 6) % 7 - 7 * ago)
    case '每旬': return tenDays(year, month, day, ago)
    case '每月': return new Date(year, month - ago, 1)
    case '每季度': return new Date(year, month - month % 3 - 3 * ago, 1)
    case '每年': return new Date(year - ago, 0, 1)
    default: return new Date(year, month, day - ago)
  }
}

/** First and last second of the period that lies so many periods back. */
export const periodAgo = (period: string, ago = 0) =>
  [periodStart(period, ago), new Date(periodStart(period, ago - 1).getTime() - 1000)].map(timeText) as [string, string]
