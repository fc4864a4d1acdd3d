// What the server's clock says, as far as its replies tell. A phone's own clock can be wrong by days.
import { formatDate } from '@/common/tool'

/** How far the phone's clock is ahead, in ms. */
let ahead = 0

/** `date` was written, to the second, between the question and its answer. The phone's clock counts as right while that allows it. */
export function hearServerTime(date: string | null, asked: number) {
  const said = Date.parse(date ?? '')
  if (said) ahead = Math.min(Math.max(ahead, asked - said - 1000), Date.now() - said)
}

export const serverTime = () => Date.now() - ahead

const serverText = (later = 0) => formatDate(new Date(serverTime() + later), 'yyyy-MM-dd hh:mm:ss')

/** Tells whether a time that the server has written lies between now and then. One that is still to come was written in another time zone. */
export function createdSinceNow(): (time?: string) => boolean {
  const start = serverText()
  return (time = '') => time !== '' && time >= start.slice(0, time.length) && time <= serverText(60_000)
}
