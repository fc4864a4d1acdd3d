// The routes of every permit kind. A kind is a folder with a definition; it is read when one of its pages first opens.
import type { Component } from 'vue'
import { type Definition, kindAt } from './kind'

const kinds = import.meta.glob<Definition>('../pages/application/*/kind.ts', { import: 'default' })

/** The page at a route, if the route belongs to a permit kind. */
export function permitPage(route: string): Promise<Component> | undefined {
  const [, folder, path = ''] = /^\/pages\/application\/([^/]+)\/(.+)$/.exec(route) ?? []
  const file = `../pages/application/${folder}/kind.ts`
  const definition = kinds[file]
  return definition && Promise.all([definition(), import('./screens/screens')]).then(([found, { noScreen, screenOf }]) => screenOf(kindAt(file, found), path) ?? noScreen)
}
