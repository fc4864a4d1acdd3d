// Which screen stands at a route of a kind.
import { type Component, defineComponent, h } from 'vue'
import PageNotice from '@/kit/PageNotice.vue'
import { usePage } from '@/kit/pages'
import type { Kind, LazyComponent } from '../kind'
import { allLists } from '../lists'
import { fieldRoles, type FieldWord } from '../signatures'

async function withProps(load: LazyComponent, props: object): Promise<Component> {
  const { default: screen } = await load()
  return () => h(screen, props)
}

function detailOf(kind: Kind, word: string): Promise<Component> | undefined {
  const step = kind.steps.find(entry => entry.word === word)
  if (step) return withProps(() => import('./StepPage.vue'), { kind, step })
  if (kind.fieldSignatures && word in fieldRoles) return withProps(() => import('./SignOffPage.vue'), { kind, word: word as FieldWord })
  return word === 'apply' ? withProps(() => import('./ApplicationPage.vue'), { kind }) : undefined
}

export const noScreen = defineComponent(() => {
  const page = usePage()
  return () => h(PageNotice, { text: '页面不存在', onBack: () => page.back() })
})

/** The screen at a path below the kind's folder; undefined for a path that it doesn't have. */
export function screenOf(kind: Kind, path: string): Promise<Component> | undefined {
  if (path === 'home') return withProps(() => import('./HubPage.vue'), { kind })
  const own = kind.pages?.[path]
  if (own) return withProps(own, { kind })

  const [folder = '', page = ''] = path.split('/')
  const word = folder.slice(kind.folder.length + 1)
  const { gas } = kind
  if (gas && word === 'gas' && page === 'gas-list') return withProps(() => import('./GasRecordsPage.vue'), { kind, gas })
  if (gas && word === 'gas' && page === 'gas-detail') return withProps(() => import('./GasRecordPage.vue'), { kind, gas })
  if (page === `${folder}-detail`) return detailOf(kind, word)
  if (page === `${folder}-alldetail`) return kind.steps.some(step => step.word === word) ? withProps(() => import('./ViewPage.vue'), { kind }) : undefined
  const list = allLists(kind).find(entry => entry.word === word)
  return list && page === `${folder}-list` ? withProps(() => import('./PermitsPage.vue'), { kind, list }) : undefined
}
