// An exam from its paper to its score: the clock, the answers, and one sheet that arrives once.
import { computed, ref } from 'vue'
import { clockText } from '@/common/times'
import { formatDate, store } from '@/common/tool'
import { useUnsavedChanges } from '@/components/saving/useUnsavedChanges'
import { useSaving } from '@/components/saving/useSaving'
import { dialog, type Question } from '@/kit/feedback'
import { every, onBackKey, usePage } from '@/kit/pages'
import { type Envelope, type Fields, NotDone, type Server, Undelivered, useServer } from '@/kit/request'
import { answerSheet, openExam, type Paper, unanswered } from './sheet'

/** What one kind of exam has of its own. */
export interface ExamKind {
  /** Stands in the bar until the clock does. */
  title: string
  paper: { path: string, fields: Fields }
  /** The field that keeps when the exam began. */
  begun: string
  submit: string
  /** Lists of the paper that its sheet joins beside the usual ones. */
  lists?: readonly string[]
  /** Whose sheet it is. */
  own: Fields
  exitQuestion: string
  /** What the user reads behind his score. */
  verdict?: (score: number) => string
  /** Reads from the server whether a sheet without an answer has arrived, and its score. */
  arrived?: (server: Server, sheet: Fields) => Promise<unknown>
  leave: () => void
  finish: () => void
}

export function useExam(kind: ExamKind) {
  const page = usePage()
  const { post } = useServer()
  const { writeOnce } = useSaving()
  const state = ref<'asking' | 'failed' | 'running' | 'over' | 'sending' | 'unsent' | 'unanswered' | 'done'>('asking')
  const form = ref<Paper>()
  useUnsavedChanges(() => form.value?.ANSWER)
  const seconds = ref(0)
  let begun = 0

  /** Questions that the end of the time closes. */
  const open = new Set<() => void>()
  const untilTimeUp = {
    whenClosed(close: () => void) {
      open.add(close)
      const detach = page.whenClosed(close)
      return () => {
        open.delete(close)
        detach()
      }
    },
  }
  const ask = (question: Question) => dialog.ask({ ...question, page: untilTimeUp })

  async function getData() {
    state.value = 'asking'
    try {
      const { pd } = await post<{ pd: Partial<Paper> }>(kind.paper.path, kind.paper.fields, { loading: '请稍候' })
      if (!pd?.QUESTIONLIST?.length) throw new NotDone('no questions')
      begun = Date.now()
      form.value = { ...openExam(pd, kind.paper.fields), [kind.begun]: formatDate(new Date(begun), 'yyyy-MM-dd hh:mm:ss') }
      state.value = 'running'
    } finally {
      if (!form.value) state.value = 'failed'
    }
  }
  void getData()

  // Ticks stand still while the phone sleeps, and its clock can be set back: whichever is further counts.
  every(1000, () => {
    if (state.value !== 'running') return
    seconds.value = Math.max(seconds.value + 1, Math.floor((Date.now() - begun) / 1000))
    const limit = Number(form.value!.ANSWERSHEETTIME)
    if (Number.isInteger(limit) && limit >= 1 && seconds.value >= limit * 60) void timeUp()
  })

  async function timeUp() {
    state.value = 'over'
    for (const close of [...open]) close()
    await dialog.open({ message: '计时时间已到提交试卷！', cancel: false, page })
    await submitForm()
  }

  const done = ({ result, pd }: Envelope & Fields) => result === 'success' && (pd as Fields | undefined)?.EXAMSCORE !== undefined

  async function taken(server: Server, sheet: Fields) {
    const EXAMSCORE = await kind.arrived?.(server, sheet)
    return EXAMSCORE === undefined ? undefined : { pd: { EXAMSCORE } }
  }

  async function submitForm() {
    const fields = { ...answerSheet(form.value!, kind.lists), ...kind.own, CORPINFO_ID: store.corpinfoId, USER_ID: store.loginUserId, USERNAME: store.loginUser?.USERNAME }
    state.value = 'sending'
    const write = { path: kind.submit, fields, options: { loading: '处理中', done } }
    const { pd } = await page.keepBusy(() => writeOnce<{ pd: { EXAMSCORE: unknown } }>(write, server => taken(server, fields)))
      .catch((error: unknown) => {
        state.value = error instanceof Undelivered ? 'unanswered' : 'unsent'
        throw error
      })
    const score = pd!.EXAMSCORE
    state.value = 'done'
    await dialog.open({ title: '考试结果', message: `本次考试成绩${score}分${kind.verdict?.(Number(score)) ?? ''}`, cancel: false, page })
    kind.finish()
  }

  async function confirm() {
    const open = unanswered(form.value!)
    const message = open.length ? `试卷试题第${open.join(',')}题还没有作答，确定要提交试卷吗？` : '确定要提交试卷吗？'
    if (await ask({ message }) && ['running', 'unsent', 'unanswered'].includes(state.value)) await submitForm()
  }

  page.leave = kind.leave
  onBackKey(() => {
    const message = {
      running: kind.exitQuestion,
      unsent: '试卷还没有提交成功，离开后答案不会保留。确定要退出考试么？',
      unanswered: '试卷没有得到确认，可能已经提交，离开后答案不会保留。确定要退出考试么？',
    }[state.value as string]
    if (!message) return false
    void ask({ message }).then(leaves => { if (leaves) kind.leave() })
    return true
  })

  return {
    state, form, getData, confirm,
    title: computed(() => (form.value ? clockText(seconds.value) : kind.title)),
  }
}
