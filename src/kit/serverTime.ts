// What the server's clock says, as far as its replies tell. A phone's own clock can be wrong by days.

/** How far the phone's clock is ahead, in ms. */
let ahead = 0

/** `date` was written, to the second, between the question and its answer. The phone's clock counts as right while that allows it. */
export function hearServerTime(date: string | null, asked: number) {
  const said = Date.parse(date ?? '')
  if (said) ahead = Math.min(Math.max(ahead, asked - said - 1000), Date.now() - said)
}

export const serverTime = () => Date.now() - ahead
