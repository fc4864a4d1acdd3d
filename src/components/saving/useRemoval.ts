// Deletes something on the server. After a try without an answer the next one first looks whether it is gone already.
import { toast } from '@/kit/feedback'
import { NotDone, Refused, Unanswered, useServer } from '@/kit/request'
import type { Write } from './recordState'

export function useRemoval() {
  const { write } = useServer()
  const tried = new Set<string>()

  /** Resolves once it is gone. */
  return async function remove(id: string, { path, fields, options }: Write, isThere: () => Promise<boolean>): Promise<void> {
    if (!tried.has(id) || await isThere()) {
      tried.add(id)
      await write(path, fields, { loading: '处理中', ...options }).catch((error: unknown) => {
        if (error instanceof Refused) tried.delete(id)
        throw error
      })
    }
    tried.delete(id)
  }
}

/**
 * Deletes a row of a list. What the server won't delete may be gone already, or has moved on: `show` loads the list anew after that
 * too, as long as there is a line.
 */
export function useRowRemoval(show: () => Promise<unknown>) {
  const remove = useRemoval()
  return async function removeRow(...given: Parameters<typeof remove>): Promise<void> {
    try {
      await remove(...given)
      toast('删除成功')
    } catch (error) {
      if (!(error instanceof NotDone) || error instanceof Unanswered) throw error
    }
    await show()
  }
}
