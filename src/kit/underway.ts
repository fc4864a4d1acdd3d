// Work that goes on without its page, in the name of the user who has begun it. Whoever signs out meanwhile is asked; the app
// itself waits for its end.
const running = new Set<Promise<unknown>>()

/** Counts the work as under way until it has ended. */
export function underway<T>(work: Promise<T>): Promise<T> {
  const end = () => running.delete(work)
  running.add(work)
  work.then(end, end)
  return work
}

export const isUnderway = () => running.size > 0

/** Resolves once nothing is under way. */
export async function allEnded(): Promise<void> {
  while (isUnderway()) await Promise.allSettled(running)
}
