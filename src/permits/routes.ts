// The routes of every permit kind. A kind is a folder with a definition; it is read when one of its pages first opens.
import type { Component } from 'vue'
import type { Kind } from './kind'

const kinds = import.meta.glob<Kind>('../pages/application/*/kind.ts', { import: 'default' })

/** The page at a route, if the route belongs to a permit kind. */
export function permitPage(route: string): Promise<Component> | undefined {
  const [, folder, path = ''] = /^\/pages\/application\/([^/]+)\/(.+)$/.exec(route) ?? []
  const definition = kinds[`../pages/application/${folder}/kind.ts`]
  return definition && Promise.all([definition(), import('./screens')]).then(([kind, { noScreen, screenOf }]) => screenOf(kind, path) ?? noScreen)
}
