// The approval that a page's query names, as the server holds it.
import { reactive, shallowRef, toRef, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { type Fields, useServer } from '@/kit/request'
import { textOf } from '../forms/form'
import { useLoad } from '../frame/useLoad'
import type { AttachedFile } from '../media/pictures'
import { sameText } from '../saving/sameText'
import { useConflictCheck } from '../saving/useConflictCheck'
import { applicationFields, saidBefore, statusOf, type Step } from './approval'

export interface Approval extends Partial<Record<Step['files'], AttachedFile[]>> { pd: Fields }

const ticks = ['ISFLOW', 'ISTRAIN', 'ISEQUIPMENT', 'ISRESCUE']
/** The server writes codes as numbers here and as text there. */
const readable = (pd: Fields): Fields =>
  Object.fromEntries(Object.entries(pd).map(([name, value]) => [name, ticks.includes(name) ? Number(textOf(value) === '1') : textOf(value)]))

interface Opening {
  /** The approval of a page whose query names none. */
  begin?: () => Approval
  /** Loads what the page needs besides. */
  complete?: (loaded: Approval) => Promise<unknown>
}

export function useApproval({ begin, complete }: Opening = {}) {
  const { query } = usePage()
  const { post } = useServer()

  async function ask(LIMITSPACEAPPROVE_ID: unknown): Promise<Approval | undefined> {
    const { pd, qrImgs, shImgs, jcImgs } = await post<Approval>('app/limitspaceapprove/goEdit', { LIMITSPACEAPPROVE_ID }, { loading: '请稍候' })
    return pd && reactive({ pd: readable(pd), qrImgs, shImgs, jcImgs })
  }

  const loaded = useLoad(async () => {
    const now = begin && !query.LIMITSPACEAPPROVE_ID ? reactive(begin()) : await ask(query.LIMITSPACEAPPROVE_ID)
    if (now) await complete?.(now)
    return now
  })
  const approval = toRef(loaded, 'shown')
  /** The application as the server handed it over; the work leader changes his own on the page. */
  const read = shallowRef<Fields>({})
  watch(approval, now => { read.value = { ...now?.pd } }, { flush: 'sync' })

  const { check, find, renew, stop } = useConflictCheck(
    () => ask(approval.value?.pd.LIMITSPACEAPPROVE_ID), now => { approval.value = now ?? approval.value }, () => '审批已有变化，请查看')
  /** What the work leader has written, and those before this step have said, is still what stands here. */
  const isUnchanged = (pd: Fields, queue: number) =>
    [...applicationFields, ...saidBefore(queue)].every(field => field === 'STATUS' || sameText(pd[field], read.value[field]))
  return {
    loaded, approval, read, ask, check, find, stop, isUnchanged,
    /** Before a step is taken: it still waits at `queue`, and the application is the one that has been read. */
    renew: (queue: number) => renew(({ pd }) => statusOf(pd) === queue && isUnchanged(pd, queue)),
  }
}
