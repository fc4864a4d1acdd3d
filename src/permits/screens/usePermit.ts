// What the pages of one permit do alike: load it, test the gates before a write, and send.
import { computed, reactive, type Ref, shallowRef, watch } from 'vue'
import { useLoad } from '@/components/frame/useLoad'
import { useSaving } from '@/components/saving/useSaving'
import { Conflict, useConflictCheck } from '@/components/saving/useConflictCheck'
import { dialog, toast } from '@/kit/feedback'
import { holdsInput } from '@/kit/leaving'
import { usePage } from '@/kit/pages'
import { useServer } from '@/kit/request'
import { isSameVersion } from '../application'
import { type Attempt, firstObstacle, type Gate, type Obstacle } from '../gates'
import type { Kind, Step } from '../kind'
import { asRows, type TextFields, idField, measureIdField, type Permit, readPermit } from '../record'

/** Asks for the rows of the kind's checklist, without a mark. */
export function useBlankRows(kind: Kind) {
  const { post } = useServer()
  return async function blankRows(): Promise<TextFields[]> {
    const { measuresList } = await post<{ measuresList: unknown }>(
      `app/${kind.server}/goAdd`, {}, { identity: kind.checklist?.template !== 'anonymous', loading: '请稍候' })
    return asRows(measuresList).map(row => ({ ...row, STATUS: '' }))
  }
}

interface Opening {
  /** The permit of a page whose query names none. */
  begin?: () => Promise<Permit>
  /** Adds what the page needs besides. */
  complete?: (loaded: Permit) => Promise<Permit>
}

/** The permit that the page's query names. Until it has loaded whole, there is none to decide on. */
export function usePermit(kind: Kind, { begin, complete = async loaded => loaded }: Opening = {}) {
  const { query } = usePage()
  const { post } = useServer()
  const id = idField(kind)

  /** The permit as the server has last handed it over, and as it did when the user read it. */
  let fetched: Permit | undefined
  const read = shallowRef<Permit>()

  async function ask(wanted = '') {
    const now = readPermit(kind, await post<Record<string, unknown>>(`app/${kind.server}/goEdit`, { [id]: wanted }, { loading: '请稍候' }))
    fetched = now && { ...now, pd: { ...now.pd }, parts: now.parts.map(part => ({ ...part })) }
    return now
  }

  const loaded = useLoad(async () => {
    const now = begin && !query[id] ? await begin() : await ask(query[id])
    return now && reactive(await complete(now))
  })
  const permit = computed({ get: () => loaded.shown, set: now => { loaded.shown = now && reactive(now) } })
  watch(permit, () => { read.value = fetched }, { flush: 'sync' })

  const { check, find, renew, stop } = useConflictCheck(() => ask(permit.value?.pd[id]), now => { permit.value = now ?? permit.value }, () => '作业票已有变化，请查看')

  /** What has been put on the permit here stays on it: what it lacked, and the marks on its checklist. */
  function withOwn(now: Permit, marks = false): Permit {
    const { pd, measuresList } = permit.value!
    const added = kind.rows.flatMap(row => ('late' in row && row.late && 'field' in row && !now.pd[row.field] ? [[row.field, pd[row.field] ?? '']] : []))
    const rowId = measureIdField(kind)
    // Two measures may say the same; the rows of a permit that was submitted anew may have new ids.
    const marked = (row: TextFields, place: number): TextFields => {
      const own = measuresList[place]
      return own?.PROTECTIVE_MEASURES === row.PROTECTIVE_MEASURES ? { ...own, [rowId]: row[rowId] ?? '' } : row
    }
    return {
      ...now, pd: { ...now.pd, ...Object.fromEntries(added) as TextFields },
      measuresList: !marks ? now.measuresList : kind.checklist?.template ? measuresList : now.measuresList.map(marked),
    }
  }

  return {
    loaded, permit, read, ask, check, find, stop,
    /** Before a decision or a signature: the permit still waits for it, in the version that the user has read. */
    renew: (waits: (now: Permit) => boolean, step?: Step) =>
      renew(now => waits(now) && isSameVersion(kind, read.value!, now, step), now => (waits(now) ? withOwn(now, step?.marksChecklist) : now)),
  }
}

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

interface Gated { opens?: readonly Gate[], gates: readonly Gate[] }

/** Tests the gates of a step or a signature on the permit of this page. `own` is what the user fills in himself. */
export function useGates(
  { opens = [], gates }: Gated, permit: Readonly<Ref<Permit | undefined>>, signatures: Readonly<Ref<readonly unknown[]>>, own: Readonly<Ref<HTMLElement | null>>,
) {
  const page = usePage()
  const all = [...gates, ...opens]
  const attempt = (): Attempt => ({ permit: permit.value!, drawn: signatures.value.length, now: Date.now() })

  /** Here something can be mended, or the page closes, unless that would lose what he has filled in. */
  function say(obstacle: Obstacle) {
    if (obstacle.as === 'toast') {
      toast(obstacle.text)
      leadTo(obstacle, own.value)
    } else if (obstacle.as !== 'question') {
      void tell(obstacle).then(() => { if (!holdsInput(page)) page.goback() })
    }
  }

  return {
    /** Whether the first shut gate is one that only the user opens, on this page: he is told at once, and the server isn't asked. */
    lacksOwn(): boolean {
      const obstacle = firstObstacle(all, attempt())
      if (obstacle?.own) say(obstacle)
      return Boolean(obstacle?.own)
    },

    /** Before a write: ends it where a gate is shut. */
    async pass(): Promise<void> {
      for (const gate of all) {
        const obstacle = gate(attempt())
        if (!obstacle) continue
        if (obstacle.as === 'question' && await dialog.ask(obstacle.text)) continue
        say(obstacle)
        throw new Conflict()
      }
    },
  }
}
