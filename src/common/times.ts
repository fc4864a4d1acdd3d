// Times as the server writes them, and lengths of time as people read them.
const SENT = /^(\d{4})[-/](\d+)[-/](\d+)(?:[ T](\d+):(\d+)(?::(\d+))?)?/

/** Reads "yyyy-MM-dd", with or without "hh:mm" or "hh:mm:ss" behind it, in the phone's time zone; an invalid date where there is none. */
export function readTime(text: unknown): Date {
  const [year = NaN, month = 0, day = 0, hour = 0, minute = 0, second = 0] = SENT.exec(String(text))?.slice(1).map(part => Number(part || 0)) ?? []
  return new Date(year, month - 1, day, hour, minute, second)
}
/** The same in milliseconds; NaN where there is none. */
export const timeOf = (text: unknown): number => readTime(text).getTime()

/** "mm:ss"; minutes aren't folded into hours. */
export const clockText = (seconds: number): string => [seconds / 60, seconds % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')

/** From when to when, as far as it is known. */
export const spanText = (...times: (string | undefined)[]): string => times.filter(Boolean).join(' 至 ')
