// What the pages of one permit do alike: load it, test the gates before a write, and send.
import { ref } from 'vue'
import { dialog, toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { useServer } from '@/kit/request'
import type { Attempt, Gate, Obstacle } from './gates'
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

  const ask = async () => readPermit(kind, await post<Permit>(
    `app/${kind.server}/goEdit`, { [id]: permit.value?.pd[id] ?? query[id] }, { loading: '请稍候' }))

  async function load() {
    failed.value = false
    try {
      permit.value = await ask()
    } finally {
      failed.value = !permit.value
    }
  }

  /** Asks the server whether a permit is still this page's to change. One that isn't takes the place of what the page shows. */
  async function isStill(due: (permit: Permit) => boolean): Promise<boolean> {
    const now = await ask()
    if (now && !due(now)) permit.value = now
    return Boolean(now && due(now))
  }
  return { permit, failed, load, isStill }
}

/**
 * Sends a write. Only a success closes the page. A try that failed may have reached the server all the same, when just
 * its answer got lost: the next one first asks whether it is still due.
 */
export function useSending(isStillDue = () => Promise.resolve(true)) {
  const page = usePage()
  const { post, upload } = useServer()
  let tried = false
  return async function send(write: () => Write) {
    if (tried && !await isStillDue()) return toast('作业票已有变化，请查看', 2000)
    tried = true
    const { path, fields, files } = write()
    await (files ? upload(path, fields, files, { loading: '请稍候' }) : post(path, fields, { loading: '请稍候' }))
    toast('保存成功', 2000)
    page.goback()
  }
}

/** Tells what stands in the way, to be read. */
export const tell = async ({ as, text }: Obstacle) => {
  if (as === 'notice') await dialog.tell(text, '提示')
  else await dialog.ask(text)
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
        toast(obstacle.text)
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
