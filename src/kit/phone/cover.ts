// Shows something of the phone's own above the pages, such as the camera, until the user has answered it.
import { type Component, createApp } from 'vue'
import { openPages } from '../pages'

/** The component emits `answer`; closing it with the back key, or closing the page below it, answers undefined. */
export function cover<Answer>(component: Component, props: Record<string, unknown> = {}): Promise<Answer | undefined> {
  return new Promise(resolve => {
    const page = openPages.at(-1)
    const ground = document.body.appendChild(document.createElement('div'))
    const close = (answer?: Answer) => {
      if (!ground.isConnected) return
      page?.backKeys.splice(page.backKeys.indexOf(takeBackKey), 1)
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
    page?.whenClosed(() => close())
    shown.mount(ground)
  })
}
