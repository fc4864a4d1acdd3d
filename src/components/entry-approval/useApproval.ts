// The approval that a page's query names, as the server holds it.
import { ref } from 'vue'
import { toast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { NotDone, useServer } from '@/kit/request'
import { textOf } from '../forms/form'
import type { AttachedFile } from '../media/pictures'
import type { Fields, Step } from './approval'

export interface Approval extends Partial<Record<Step['files'], AttachedFile[]>> { pd: Fields }

const CHANGED = '审批已有变化，请查看'
const ticks = ['ISFLOW', 'ISTRAIN', 'ISEQUIPMENT', 'ISRESCUE']
/** The server writes codes as numbers here and as text there. */
const readable = (pd: Fields): Fields =>
  Object.fromEntries(Object.entries(pd).map(([name, value]) => [name, ticks.includes(name) ? Number(textOf(value) === '1') : textOf(value)]))

export function useApproval() {
  const { LIMITSPACEAPPROVE_ID } = usePage().query
  const { post } = useServer({ outlives: true })
  const approval = ref<Approval>()
  const hasFailed = ref(false)

  async function ask(): Promise<Approval | undefined> {
    const { pd, qrImgs, shImgs, jcImgs } = await post<Approval>('app/limitspaceapprove/goEdit', { LIMITSPACEAPPROVE_ID }, { loading: '请稍候' })
    return pd && { pd: readable(pd), qrImgs, shImgs, jcImgs }
  }

  async function load() {
    hasFailed.value = false
    try {
      approval.value = await ask() ?? approval.value
    } finally {
      hasFailed.value = !approval.value
    }
  }

  /** Looks what a write without an answer has done. An approval that neither holds it nor waits for it takes the place of what the page shows. */
  async function find(waits: (pd: Fields) => boolean, hasArrived: (pd: Fields) => boolean): Promise<object | undefined> {
    const now = await ask()
    if (now && hasArrived(now.pd)) return {}
    if (now && waits(now.pd)) return undefined
    approval.value = now ?? approval.value
    toast(CHANGED, 2000)
    throw new NotDone(CHANGED)
  }
  return { approval, hasFailed, load, find }
}
