// What Enter does in a field for one line of text.
import { useScrollArea } from '../frame/scrollArea'

/** Leads on to the next field for typing, past choices and dates; after the last one the keyboard closes. */
export function useNextField() {
  const scroller = useScrollArea()
  return function toNextField(event: KeyboardEvent) {
    if (event.isComposing) return
    event.preventDefault()
    // Where the key has ended Chinese input, WebKit tells it by this code alone.
    if (event.keyCode === 229) return
    const field = event.target as HTMLElement
    const fields = [...scroller.value!.querySelectorAll<HTMLElement>('textarea, input')]
    const next = fields[fields.indexOf(field) + 1]
    if (next) next.focus()
    else field.blur()
  }
}
