// What the app tells the user above any page: a short text, a question, and that it is working.
import { reactive, shallowReactive } from 'vue'

interface Toast { text: string, success: boolean }
export interface Question {
  title?: string
  message: string
  confirm?: string
  /** The cancel button's text; false leaves the button out. */
  cancel?: string | false
  /** The page that the question is about; when it closes, there is nothing left to answer. */
  page?: { whenClosed: (act: () => void) => () => void }
}
/** "back": closed with the back key. */
type Answer = 'confirm' | 'cancel' | 'back'

export const shown = reactive({ toast: undefined as Toast | undefined })
export const questions = shallowReactive<(Question & { id: number, answer: (answer: Answer) => void })[]>([])
let asked = 0
interface Work {
  text: string
  /** Keeps touches off the page meanwhile. */
  holds?: boolean
  /** Whose work it is; while another page is shown, the indicator is not. */
  page?: { readonly visible: boolean }
}
export const works = shallowReactive<Work[]>([])

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Shows a text for a while, in place of the one before. Nobody waits for it: a page that only tells something isn't at work. */
export function toast(text: string, ms = 1500, { success = false } = {}): void {
  clearTimeout(toastTimer)
  shown.toast = text ? { text, success } : undefined
  toastTimer = setTimeout(() => { shown.toast = undefined }, ms)
}

/** Names that head the questions of some screens before a picture goes or something is submitted. Users know them; they say nothing else. */
export const RUZE = 'ruze'
export const VARARODE = 'Vararode'

export const dialog = {
  /** Asks a question above everything else. */
  open(question: Question): Promise<Answer> {
    return new Promise(resolve => {
      const entry = {
        ...question,
        id: ++asked,
        answer(answer: Answer) {
          detach?.()
          questions.splice(questions.indexOf(entry), 1)
          resolve(answer)
        },
      }
      const detach = question.page?.whenClosed(() => entry.answer('back'))
      questions.push(entry)
    })
  },

  /** True when the user confirms. */
  async ask(question: Question | string): Promise<boolean> {
    return await dialog.open(typeof question === 'string' ? { message: question } : question) === 'confirm'
  },

  /** Tells something that has to be read. */
  async tell(message: string, title?: string): Promise<void> {
    await dialog.open({ title, message, cancel: false })
  },

  /** The back key closes the question on top. */
  takeBackKey(): boolean {
    const top = questions.at(-1)
    top?.answer('back')
    return Boolean(top)
  },
}

/** Shows that the app is working, until the returned function is called. */
export function loading(text: string, whose: Omit<Work, 'text'> = {}): () => void {
  const work = { text, ...whose }
  works.push(work)
  return () => {
    const place = works.indexOf(work)
    if (place >= 0) works.splice(place, 1)
  }
}
