// What a permit kind is: all that tells hot work from work at height, as data. The engine makes the hub, the lists, the
// form, the sign-offs, the approval steps and the read-only sheet from it; the demo server reads it too.
import type { Component } from 'vue'
import type { Check, Row } from '@/components/forms/form'
import type { Query } from '@/kit/pages'
import type { Gate } from './gates'
import type { Fields } from './record'

/** Loaded when it is first shown, so that a definition can be read without any screen. */
export type LazyComponent = () => Promise<{ default: Component }>

/** A person whom the applicant names on the form. */
export interface Role {
  /** Labels of the two lines: the department, and the person of it. */
  unit: string
  person: string
  /** How the person is called where he signs, if otherwise than on the form. */
  signer?: string
  /** What "请先选择…" asks for, if it isn't `unit`. */
  first?: string
  /** The form doesn't offer the role; the server alone may name somebody. */
  apart?: true
}

export interface Level<Prefix extends string = string> {
  /** Stands in the level's field, and on the screen. */
  id: string
  name: string
  /** Roles that work of this level doesn't have. */
  without: readonly Prefix[]
}

/** How long the work may last, for all levels or for those named. */
export interface Span {
  levels?: readonly string[]
  hours: number
  /** Whether the limit itself is still allowed. */
  inclusive: boolean
  message: string
}

export type PermitRow =
  /** On the form and on the sheet. */
  | Row & {
    /** On the form alone. */
    formOnly?: true
    /** "选择其它" beside the label: numbers of other permits, or types of accident. */
    others?: 'assignments' | 'identification'
    /** Another way to fill the field, beside its label; it writes one more field. */
    picker?: { load: LazyComponent, writes: string }
  }
  /** On the sheet alone. */
  | { label: string, show: (pd: Fields) => string }

export type Line = readonly [label: string, field: string]

/** A list of permits, as far as a definition may set it apart from the others. */
export interface ListWords {
  /** Lines of its cards, if not the kind's own. */
  card?: readonly Line[]
  /** Texts after "审核状态：" that differ from the kind's own. */
  texts?: Readonly<Record<number, string>>
}

/** One approval: a queue of permits that wait for a person's opinion, signature and decision. */
export interface Step<Prefix extends string = string> extends ListWords {
  /** `APPLY_STATUS` while a permit waits here. */
  queue: number
  /** Its word in the routes. */
  word: string
  role: Prefix
  /** `STATUS` of a pass. */
  pass: number
  /** `STATUS` of a reject, if it isn't minus the pass. */
  reject?: number
  /** Skipped when nobody is named for it. */
  optional?: true
  /** Title of its queue, and its name in the flow. */
  title: string
  /** Name in the flow, if it isn't the title. */
  node?: string
  /** Title of the page on which the step is decided, if it isn't the queue's. */
  pageTitle?: string
  /** Above the opinion, if it isn't the title. */
  opinion?: string
  /** In the flow: while the permit waits here, and after. */
  states?: readonly [waiting: string, done: string]
  /** The step's place among the texts under "其他安全措施". */
  slot?: number
  /** The step marks the checklist and sends it with its pass. */
  marksChecklist?: true
  /** Tested before a permit of the queue opens, even to read it. */
  opens?: readonly Gate[]
  /** Tested before a pass. */
  gates: readonly Gate[]
  /** Completion acceptance: several people sign, and a pass archives the permit. */
  archives?: true
  /** No permit comes here by itself, and no tile leads here: the server may still send one. */
  apart?: true
}

/** Completion acceptance reads the same in every kind. */
export const acceptance = (step: Pick<Step, 'queue' | 'pass' | 'gates'>) => ({
  word: 'accept', role: 'ACCEPT', title: '完工验收', node: '完成验收', states: ['待验收', '已验收'], archives: true, ...step,
} as const)

/** A signature in the field; it moves no status. */
export interface SignOff extends ListWords {
  title: string
  send: '确 定' | '通 过'
  /** The status that its list asks for: a fixed one, or one that the user chooses; all of them without this. */
  status?: number | 'chosen'
  opens?: readonly Gate[]
  gates: readonly Gate[]
}

export interface Gas extends ListWords {
  tile: string
  /** Titles of the analyst's list and of a permit's records. */
  title: string
  recordsTitle: string
  /** Filter of the analyst's list beside the analyst himself. */
  filter: Fields
  /** Where the analyst enters, and where everybody else reads: a page of this kind's gas folder with its query. */
  analyst: { page: string, query?: Fields }
  reader: { page: string, query?: Fields }
  /** Whether the records that were opened with this query may be changed. */
  mayChange: (query: Query) => boolean
  /** Rows and checks of a new record, and the lines that show a saved one. */
  rows: (query: Query) => readonly Row[]
  checks: (query: Query) => readonly Check[]
  lines: (query: Query) => readonly Line[]
}

export interface Tile { text: string, route: string }

export interface Kind<Prefix extends string = string> {
  /** Title of its hub, and the beginning of many others. */
  name: string
  /** Title of the permit itself. */
  permit: string
  /** Its folder under `pages/application`, with which all its routes begin. */
  folder: string
  /** Its word on the wire: in the calls, and in capitals in its id fields. */
  server: string
  /** The field with the applicant's name, if it isn't `APPLY_USER_NAME`. */
  applicant?: string

  rows: readonly PermitRow[]
  /** Who is named on a permit, in the form's order, by the prefix of his fields. */
  roles: Readonly<Record<Prefix, Role>>
  levels?: { field: string, list: readonly Level<NoInfer<Prefix>>[] }
  /** What 提交 asks for, in its own order. A role that the level doesn't have is not asked for. */
  checks: readonly Check[]
  spans: readonly Span[]

  /** Each status with its text on a card, and in the status filter if that differs. */
  statuses: readonly (readonly [status: number, text: string, filter?: string])[]
  archived: number
  steps: readonly Step<NoInfer<Prefix>>[]
  signOffs: { guardian: SignOff, confess: SignOff, acceptconfess: SignOff }
  /** Fields and labels of the texts under "其他安全措施", by slot. */
  slots: readonly Line[]
  /** Answers in the checklist are quantities. */
  numericAnswers?: true
  gas?: Gas

  /** What a card in a list shows of a permit. */
  card: readonly Line[]
  /** Tiles of the hub that lead elsewhere. */
  elsewhere?: { heading: string, tiles: readonly Tile[] }
  /** Pages that only this kind has, by their path under its folder. */
  pages?: Readonly<Record<string, LazyComponent>>
}

/** Checks a definition as it is written: steps and levels can only name roles that the kind has. */
export const defineKind = <Prefix extends string>(kind: Kind<Prefix>): Kind => kind as Kind
