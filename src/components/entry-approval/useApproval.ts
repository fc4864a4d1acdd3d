// The approval that a page's query names, as the server holds it.
import { ref } from 'vue'
import { usePage } from '@/kit/pages'
import { useServer } from '@/kit/request'
import { textOf } from '../forms/form'
import type { AttachedFile } from '../media/pictures'
import { sameText } from '../saving/sameText'
import { useStanding } from '../saving/useStanding'
import { applicationFields, type Fields, statusOf, type Step } from './approval'

export interface Approval extends Partial<Record<Step['files'], AttachedFile[]>> { pd: Fields }

const ticks = ['ISFLOW', 'ISTRAIN', 'ISEQUIPMENT', 'ISRESCUE']
/** The server writes codes as numbers here and as text there. */
const readable = (pd: Fields): Fields =>
  Object.fromEntries(Object.entries(pd).map(([name, value]) => [name, ticks.includes(name) ? Number(textOf(value) === '1') : textOf(value)]))

export function useApproval() {
  const { query } = usePage()
  const { post } = useServer({ outlives: true })
  const approval = ref<Approval>()
  const hasFailed = ref(false)

  async function ask(LIMITSPACEAPPROVE_ID = approval.value?.pd.LIMITSPACEAPPROVE_ID ?? query.LIMITSPACEAPPROVE_ID): Promise<Approval | undefined> {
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

  const { find, renew, stop } = useStanding(approval, () => ask(), '审批已有变化，请查看')
  /** What the work leader has written is still what stands here. */
  const isUnchanged = (pd: Fields) => applicationFields.every(field => field === 'STATUS' || sameText(pd[field], approval.value?.pd[field]))
  return {
    approval, hasFailed, load, ask, find, stop,
    /** Before a step is taken: it still waits at `queue`, and the application is the one that has been read. */
    renew: (queue: number) => renew(({ pd }) => statusOf(pd) === queue && isUnchanged(pd)),
  }
}
