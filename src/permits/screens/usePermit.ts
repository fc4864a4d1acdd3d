// What the pages of one permit do alike: load it, test the gates before a write, and send.
import { ref } from 'vue'
import { useSaving } from '@/components/saving/useSaving'
import { dialog, toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { NotDone, useServer } from '@/kit/request'
import type { Attempt, Gate, Obstacle } from '../gates'
import type { Kind } from '../kind'
import { asRows, type Fields, idField, type Permit, readPermit } from '../record'

/** The permit that the page's query names. Until it has loaded whole, there is none to decide on. */
export function usePermit(kind: Kind) {
  const { query } = usePage()
  const { post } = useServer({ outlives: true })
  const id = idField(kind)
  const permit = ref<Permit>()
  const failed = ref(false)

  const ask = async () => readPermit(kind, await post<Record<string, unknown>>(
    `app/${kind.server}/goEdit`, { [id]: query[id] }, { loading: '请稍候' }))

  /** The page has a permit once all of it is there; what fails can be tried again. */
  async function show(read: () => Promise<Permit | undefined>) {
    failed.value = false
    permit.value = undefined
    try {
      permit.value = await read()
    } finally {
      failed.value = !permit.value
    }
  }

  /** `complete` adds what the page needs besides. */
  const load = (complete?: (loaded: Permit) => Promise<Permit>) => show(async () => {
    const loaded = await ask()
    return loaded && complete ? complete(loaded) : loaded
  })

  /**
   * Looks what a write without an answer has done: it has arrived, or the permit still waits for it. A permit that has moved on
   * otherwise takes the place of what the page shows.
   */
  async function find(waits: (now: Permit) => boolean, hasArrived: (now: Permit) => boolean): Promise<object | undefined> {
    const now = await ask()
    if (now && hasArrived(now)) return {}
    if (now && waits(now)) return undefined
    permit.value = now ?? permit.value
    toast(CHANGED, 2000)
    throw new NotDone(CHANGED)
  }

  /** The rows of the kind's checklist, without a mark. */
  async function blankRows(): Promise<Fields[]> {
    const { measuresList } = await post<{ measuresList: unknown }>(
      `app/${kind.server}/goAdd`, {}, { identity: kind.checklist?.template !== 'anonymous', loading: '请稍候' })
    return asRows(measuresList).map(row => ({ ...row, STATUS: '' }))
  }
  return { permit, failed, show, load, find, blankRows }
}

const CHANGED = '作业票已有变化，请查看'

/** Every write to a permit ends alike. */
export const useSending = () => useSaving({ text: '保存成功', ms: 2000, atOnce: true })

/** Tells what stands in the way, to be read. */
export const tell = async ({ as, text }: Obstacle) => {
  if (as === 'notice') await dialog.tell(text, '提示')
  else await dialog.ask(text)
}

/** Shows what is still to be done: a row of the checklist, a field of the permit, or else the user's own part of the page. */
function leadTo({ measure, field }: Obstacle, own: HTMLElement | null) {
  const place = own?.parentElement?.querySelector(measure ? `[data-measure="${measure}"]` : `[data-field="${field}"]`) ?? own
  place?.scrollIntoView({ behavior: 'smooth', block: 'start' })
}

/** Tests gates before a write, and says what is shut: here something can be mended, or the page closes. */
export function useGates() {
  const page = usePage()
  return async function pass(gates: readonly Gate[], attempt: Omit<Attempt, 'now'>, own: HTMLElement | null): Promise<boolean> {
    for (const gate of gates) {
      const obstacle = gate({ ...attempt, now: Date.now() })
      if (!obstacle) continue
      if (obstacle.as === 'question') {
        if (await dialog.ask(obstacle.text)) continue
      } else if (obstacle.as === 'toast') {
        toast(obstacle.text)
        leadTo(obstacle, own)
      } else {
        await tell(obstacle)
        page.goback()
      }
      return false
    }
    return true
  }
}
