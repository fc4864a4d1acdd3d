// Shows something of the phone's own above the pages, such as the camera, until the user has answered it.
import { type Component, createApp } from 'vue'
import { openPages } from '../pages'

/** The component emits `answer`; closing it with the back key, or closing the page below it, answers undefined. */
export function cover<Answer>(component: Component, props: Record<string, unknown> = {}): Promise<Answer | undefined> {
  return new Promise(resolve => {
    const page = openPages.at(-1)
    const busy = page?.busy
    const ground = document.body.appendChild(document.createElement('div'))
    const close = (answer?: Answer) => {
      if (!ground.isConnected) return
      page?.backKeys.splice(page.backKeys.indexOf(takeBackKey), 1)
      detach?.()
      if (page) page.busy = busy
      shown.unmount()
      ground.remove()
      resolve(answer)
    }
    const takeBackKey = () => {
      close()
      return true
    }
    const shown = createApp(component, { ...props, onAnswer: close })
    page?.backKeys.push(takeBackKey)
    // It is the user who is waited for: the back key closes the cover and doesn't ask about work on its way.
    if (page) page.busy = undefined
    const detach = page?.whenClosed(() => close())
    shown.mount(ground)
  })
}
