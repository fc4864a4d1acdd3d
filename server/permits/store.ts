// The enterprise's permits of every kind that the app defines, and the checks that stand before each write.
import { type Attempt, firstObstacle, type Gate } from '../../src/permits/gates'
import { type Definition, type Kind, kindAt } from '../../src/permits/kind'
import { type TextFields, idField, type Permit } from '../../src/permits/record'
import { type Call, Refusal } from '../http/call'
import type { Person } from '../enterprise/people'
import { samples } from './sampling'

export interface StoredPermit extends Permit {
  /** Names of the gases that the analyses of this permit measure. */
  gasNames: TextFields
}

export const kinds = Object.entries(import.meta.glob<Definition>('../../src/pages/application/*/kind.ts', { eager: true, import: 'default' }))
  .map(([path, definition]) => kindAt(path, definition))
/** The kind in a folder. */
export const kindIn = (folder: string): Kind => kinds.find(kind => kind.folder === folder)!
const stored = new Map<string, StoredPermit[]>(kinds.map(kind => [kind.server, samples(kind)]))

export const permitsOf = (server: string) => stored.get(server) ?? []
export const permitNumbers = () => [...stored.values()].flat().flatMap(({ pd }) => pd.CHECK_NO || [])

export function permitOf(server: string, id = ''): StoredPermit {
  const found = permitsOf(server).find(({ pd }) => pd[`${server.toUpperCase()}_ID`] === id)
  if (!found) throw new Refusal('作业票不存在，可能已被删除')
  return found
}
export const namedPermit = (kind: Kind, { fields }: Call) => permitOf(kind.server, fields[idField(kind)])

export const pick = (fields: TextFields, names: readonly string[]): TextFields => Object.fromEntries(names.map(name => [name, fields[name] ?? '']))

export function mustBe(user: Person, pd: TextFields, whose: string) {
  if (pd[whose] !== user.USER_ID) throw new Refusal('您不是这一步的办理人')
}

/** Questions are the user's to answer; whatever else is shut refuses the write. */
export function mustPass(gates: readonly Gate[], attempt: Omit<Attempt, 'now'>) {
  const withoutQuestions = gates.map((gate): Gate => given => {
    const obstacle = gate(given)
    return obstacle?.as === 'question' ? undefined : obstacle
  })
  const obstacle = firstObstacle(withoutQuestions, { ...attempt, now: Date.now() })
  if (obstacle) throw new Refusal(obstacle.text)
}
