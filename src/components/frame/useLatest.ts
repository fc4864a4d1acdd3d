// What opens late, once its list or picture has come, opens only if the user still waits for it on this page: only his latest wish counts,
// and who has gone on to type waits for nothing.
import { usePage } from '@/kit/pages'

let last = 0

/** The field in which he types. */
const field = () => document.querySelector(':focus:read-write')

/** Called at each wish, and by each layer that opens, it forgets the one before; what it gives tells whether this one still stands. */
export function useLatest() {
  const page = usePage()
  return function latest() {
    const own = ++last
    const before = field()
    return () => own === last && page.visible && [null, before].includes(field())
  }
}
