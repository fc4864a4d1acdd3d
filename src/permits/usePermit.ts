// What the pages of one permit do alike: load it, test the gates before a write, and send.
import { ref } from 'vue'
import { dialog, toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { useServer } from '@/kit/request'
import { type Attempt, firstObstacle, type Gate, type Obstacle } from './gates'
import type { Kind } from './kind'
import { idField, type Permit, readPermit } from './record'
import type { Write } from './writes'

/** The permit that the page's query names. Until it has loaded whole, there is none to decide on. */
export function usePermit(kind: Kind) {
  const { query } = usePage()
  const { post } = useServer()
  const id = idField(kind)
  const permit = ref<Permit>()
  const failed = ref(false)

  async function load() {
    failed.value = false
    try {
      permit.value = readPermit(kind, await post<Permit>(`app/${kind.server}/goEdit`, { [id]: query[id] }, { loading: '请稍候' }))
    } finally {
      failed.value = !permit.value
    }
  }
  return { permit, failed, load }
}

/** Sends a write. Only a success closes the page. */
export function useSending() {
  const page = usePage()
  const { post, upload } = useServer()
  return async function send({ path, fields, files }: Write) {
    await (files ? upload(path, fields, files, { loading: '请稍候' }) : post(path, fields, { loading: '请稍候' }))
    void toast('保存成功', 2000)
    page.goback()
  }
}

const tell = async ({ as, text }: Obstacle) => {
  if (as === 'notice') await dialog.tell(text, '提示')
  else await dialog.ask(text)
}

/** Tests gates before a tapped permit opens; what is shut is told, and the list stays. */
export async function mayOpen(gates: readonly Gate[], permit: Permit): Promise<boolean> {
  const obstacle = firstObstacle(gates, { permit, drawn: 0, now: Date.now() })
  if (obstacle) await tell(obstacle)
  return !obstacle
}

/** Tests gates before a write, and says what is shut: here something can be mended, or the page closes. */
export function useGates() {
  const page = usePage()
  return async function pass(gates: readonly Gate[], attempt: Omit<Attempt, 'now'>, mend: (obstacle: Obstacle) => void): Promise<boolean> {
    for (const gate of gates) {
      const obstacle = gate({ ...attempt, now: Date.now() })
      if (!obstacle) continue
      if (obstacle.as === 'question') {
        if (await dialog.ask(obstacle.text)) continue
      } else if (obstacle.as === 'toast') {
        void toast(obstacle.text)
        mend(obstacle)
      } else {
        await tell(obstacle)
        page.goback()
      }
      return false
    }
    return true
  }
}
