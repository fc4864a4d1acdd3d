// The permit kinds as the menus know them. Each kind's entry lies in its own folder, apart from its definition: the home screen needs
// the one without the other.
import type { Component } from 'vue'
import type { Entry } from '../frame/EntryGrid.vue'

export interface PermitMenu {
  /** Its place among the others. */
  place: number
  text: string
  /** How the server's menu names it. */
  entry: string
  /** Its word on the wire. */
  server: string
  icon: Component
  tone: Entry['tone']
}

interface PermitKind extends PermitMenu {
  /** Its folder, which is its permission too. */
  key: string
}

const menus = import.meta.glob<PermitMenu>('../../pages/application/*/menu.ts', { eager: true, import: 'default' })
export const permitKinds: readonly PermitKind[] = Object.entries(menus)
  .map(([path, menu]) => ({ ...menu, key: path.split('/').at(-2)! })).sort((one, other) => one.place - other.place)
