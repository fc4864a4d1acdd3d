// Work that goes on without its page, in the name of the user who has begun it. Whoever signs out meanwhile is asked; the app
// itself waits for its end.
const running = new Map<Promise<unknown>, Lasting>()
interface Lasting {
  /** Waits for the line for as long as that takes. A sign-out doesn't end it; the end of the app would. */
  lasting?: boolean
}

/** Counts the work as under way until it has ended. */
export function underway<T>(work: Promise<T>, kind: Lasting = {}): Promise<T> {
  const end = () => running.delete(work)
  running.set(work, kind)
  work.then(end, end)
  return work
}

export const isUnderway = () => running.size > 0

/** Resolves once nothing is under way but lasting work. */
export async function allEnded(): Promise<void> {
  const left = () => [...running].filter(([, kind]) => !kind.lasting).map(([work]) => work)
  while (left().length) await Promise.allSettled(left())
}
