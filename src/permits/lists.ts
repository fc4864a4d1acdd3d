// The lists of a kind in the order of its hub: whose permits each one shows, and where a tapped permit opens.
import { chain, isVoid } from './chain'
import type { Gate } from './gates'
import type { Kind, ListWords, Step } from './kind'
import { type TextFields, idField, statusOf } from './record'
import { fieldSigners } from './signatures'

export interface PermitList extends ListWords {
  /** Its word in the routes. */
  word: string
  title: string
  tile: string
  /** Its key among the pending counts. */
  count: string
  path: string
  /** The field that holds the user's id on the permits of this list. */
  whose: string
  filter?: TextFields
  /** Statuses that the user may ask for. */
  choices?: readonly { id: string, name: string }[]
  /** Tested before a tapped permit opens. */
  opens?: readonly Gate[]
  place: (pd: TextFields) => Place
  /** The user signs the permits of this list in the field; this says when he has. */
  signed?: string
  /** The applicant's list: he starts permits here, and deletes those that are his again. */
  own?: true
  /** Its permits show their road. */
  hasFlow?: boolean
}

export interface Place { route: string, query: TextFields }

type Page = 'list' | 'detail' | 'alldetail'
export const pageOf = (kind: Kind, word: string, page: Page) =>
  `/pages/application/${kind.folder}/${kind.folder}-${word}/${kind.folder}-${word}-${page}`

const permitQuery = (kind: Kind, pd: TextFields): TextFields => ({ [idField(kind)]: pd[idField(kind)] ?? '' })

export const gasPageOf = (kind: Kind, page: string) => `/pages/application/${kind.folder}/${kind.folder}-gas/${page}`

/** Where the gas analyses of a permit are kept up, or only read. */
export function gasPlace(kind: Kind, pd: TextFields, who: 'analyst' | 'reader'): Place | undefined {
  const entry = kind.gas?.[who]
  return entry && { route: gasPageOf(kind, entry.page), query: { ...permitQuery(kind, pd), ...entry.query } }
}

const countOf = (role: string) => `COUNT${role.replaceAll('_', '')}`

function choices(kind: Kind, withVoid: boolean) {
  const offered = kind.statuses.filter(([status]) => withVoid || !isVoid(status))
  return [{ id: '', name: '请选择' }, ...offered.map(([status, text, filter]) => ({ id: String(status), name: filter ?? text }))]
}

const applicantsList = (kind: Kind): PermitList => ({
  word: 'apply', title: `${kind.name}申请`, tile: kind.applicant?.tile ?? `${kind.name}申请`, count: 'COUNTBACK', path: `app/${kind.server}/list`, whose: 'CREATOR',
  own: true, choices: choices(kind, true), hasFlow: !kind.plain,
  place: pd => ({ route: pageOf(kind, 'apply', 'detail'), query: permitQuery(kind, pd) }),
})

const queue = (kind: Kind, step: Step): PermitList => ({
  word: step.word, title: step.title, tile: step.tile ?? step.title, count: countOf(step.role), path: `app/${kind.server}/list`, whose: `${step.role}_USER_ID`,
  filter: { APPLY_STATUS: String(step.queue) }, opens: step.opens, card: step.card, texts: step.texts, hasFlow: !kind.plain && !step.apart,
  place: pd => ({ route: pageOf(kind, step.word, statusOf(pd) === step.queue ? 'detail' : 'alldetail'), query: permitQuery(kind, pd) }),
})

function analystsList(kind: Kind): PermitList[] {
  const { gas } = kind
  return gas ? [{
    word: 'gas', title: gas.title, tile: gas.tile, count: 'COUNTANALYZE', path: `app/${kind.server}/list`, whose: 'ANALYZE_USER_ID',
    filter: gas.filter, card: gas.card, texts: gas.texts, hasFlow: true,
    place: pd => gasPlace(kind, pd, 'analyst')!,
  }] : []
}

function signOffList(kind: Kind, { word, role, list }: ReturnType<typeof fieldSigners>[number]): PermitList {
  const signOff = kind.fieldSignatures![word]
  const { status } = signOff
  return {
    word, title: signOff.list ?? kind.name, tile: kind.roles[role]!.person, count: countOf(role), path: `app/${kind.server}/${list}`, whose: `${role}_USER_ID`,
    filter: typeof status === 'number' ? { APPLY_STATUS: String(status) } : undefined, choices: status === 'chosen' ? choices(kind, false) : undefined,
    opens: signOff.opens, card: signOff.card, texts: signOff.texts, signed: `${role}_USER_SIGNER_TIME`, hasFlow: true,
    place: pd => ({ route: pageOf(kind, word, 'detail'), query: permitQuery(kind, pd) }),
  }
}

export const hubLists = (kind: Kind): PermitList[] => [
  applicantsList(kind),
  ...chain(kind).map(step => queue(kind, step)),
  ...analystsList(kind),
  ...fieldSigners(kind).map(signer => signOffList(kind, signer)),
]

/** All lists, with those that no tile leads to. */
export const allLists = (kind: Kind): PermitList[] => [...hubLists(kind), ...kind.steps.filter(({ apart }) => apart).map(step => queue(kind, step))]
