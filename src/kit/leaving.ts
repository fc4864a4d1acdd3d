// The back key: what it does on the page that is shown, and what it asks before something is lost.
import { dialog } from './feedback'
import { isEntry, openPages, type Page, quit } from './pages'
import { isUnderway } from './work'

export const holdsInput = (page: Page) => [...page.inputs].some(input => input.isChanged())

/** Asks before what has been filled in is lost. Who only had to choose learns too that it may count without an answer. */
export async function mayDrop(page: Page): Promise<boolean> {
  const warning = [...page.warnings].map(warning => warning()).find(Boolean)
  if (!warning && !holdsInput(page)) return true
  return dialog.ask({ message: warning ?? '填写的内容还没有提交，离开后不会保留', confirm: '离开', cancel: '留下', page })
}

export const pressBack = () => goBack()

/** `leave` leads elsewhere than the phone's key does. */
export async function goBack(leave?: () => void) {
  const page = openPages.at(-1)
  if (!page || dialog.takeBackKey()) return
  if (page.busy?.back) {
    page.busy.back()
  } else if (page.busy) {
    if (!await dialog.ask({ message: '正在处理，现在离开将看不到结果', confirm: '离开', cancel: '继续等待', page })) return
    // While the question stood, it may have ended, or begun to submit.
    if (page.busy && !page.busy.back) (leave ?? page.leave)()
    else await goBack(leave)
  } else if ([...page.backKeys].reverse().some(act => act())) {
    // A part of the page has used the key.
  } else if (isEntry(page)) {
    quit()
  } else if (await mayDrop(page)) {
    (leave ?? page.leave)()
  }
}

/** Whether something that is typed or under way would be lost if the app started afresh. */
export const wouldLose = () => isUnderway() || openPages.some(page => page.busy || holdsInput(page))

/** A browser asks by itself before it reloads the app or closes it; it only has to know that something would be lost. */
export function askBeforeUnload(event: BeforeUnloadEvent) {
  if (!wouldLose()) return
  event.preventDefault()
  // The older way to say so, for browsers of 2023 and before.
  event.returnValue = true
}
