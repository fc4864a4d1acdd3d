// The permit kinds as the menus know them, and how many of their steps wait for the user. Each kind's entry lies in its own
// folder, apart from its definition: the home screen needs the one without the other.
import type { Component } from 'vue'
import type { Server } from '@/kit/request'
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

/** The steps of one kind that wait for the user; 0 when the server doesn't say. */
export async function pendingSteps({ post }: Server, { server }: PermitKind): Promise<number> {
  try {
    const { result, count = {} } = await post<{ count: Record<string, number> }>(
      `app/${server}/countCheck`, { tm: Date.now() }, { refused: '', undelivered: '' })
    return result === 'success' ? Object.values(count).reduce<number>((sum, waiting) => sum + Number(waiting), 0) : 0
  } catch {
    return 0
  }
}
