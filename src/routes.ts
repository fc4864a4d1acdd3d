// Every page by its route. A page is loaded when it is first opened.
import type { Component } from 'vue'
import { permitPage } from './permits/routes'

const pages = import.meta.glob<{ default: Component }>(['./pages/**/*.vue', '!./pages/**/pieces/**'])

/** Undefined for a route that the app doesn't have. */
export async function pageAt(route: string): Promise<Component | undefined> {
  const page = await pages[`.${route}.vue`]?.()
  return page ? page.default : permitPage(route)
}
