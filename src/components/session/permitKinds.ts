// The eight permit kinds as the menus know them, and how many of their steps wait for the user.
import type { Component } from 'vue'
import type { PermissionKey } from '@/common/tool'
import type { useServer } from '@/kit/request'
import Tower from '~icons/ph/crane-tower-duotone'
import Fire from '~icons/ph/fire-duotone'
import Hole from '~icons/ph/cylinder-duotone'
import Ladder from '~icons/ph/ladder-duotone'
import Lightning from '~icons/ph/lightning-duotone'
import Pipe from '~icons/ph/pipe-duotone'
import Road from '~icons/ph/traffic-cone-duotone'
import Shovel from '~icons/ph/shovel-duotone'
import type { Entry } from '../frame/EntryGrid.vue'

interface PermitKind { key: PermissionKey, text: string, word: string, icon: Component, tone: Entry['tone'] }

export const permitKinds: readonly PermitKind[] = [
  { key: 'confinedspace', text: '受限空间\n安全作业', word: 'confinedspace', icon: Hole, tone: 'violet' },
  { key: 'blind-board', text: '盲板抽堵作业', word: 'blindboard', icon: Pipe, tone: 'teal' },
  { key: 'break-ground', text: '动土作业', word: 'breakground', icon: Shovel, tone: 'orange' },
  { key: 'high-work', text: '高处作业', word: 'highwork', icon: Ladder, tone: 'blue' },
  { key: 'hoisting', text: '吊装作业', word: 'hoisting', icon: Tower, tone: 'green' },
  { key: 'electricity', text: '临时用电作业', word: 'electricity', icon: Lightning, tone: 'orange' },
  { key: 'hotwork', text: '动火作业', word: 'hotwork', icon: Fire, tone: 'red' },
  { key: 'open-circuit', text: '断路作业', word: 'cutroad', icon: Road, tone: 'teal' },
]

/** The steps of one kind that wait for the user; 0 when the server doesn't say. */
export async function pendingSteps({ post }: ReturnType<typeof useServer>, { word }: PermitKind): Promise<number> {
  try {
    const { result, count = {} } = await post<{ count: Record<string, number | null> }>(
      `app/${word}/countCheck`, { tm: Date.now() }, { refused: '', undelivered: '' })
    return result === 'success' ? Object.values(count).reduce<number>((sum, waiting) => sum + Number(waiting ?? 0), 0) : 0
  } catch {
    return 0
  }
}
