// What a permit kind is: all that tells hot work from work at height, as data. The engine makes the hub, the lists, the
// form, the sign-offs, the approval steps and the read-only sheet from it; the demo server reads it too.
import type { Component } from 'vue'
import type { Check, Row } from '@/components/forms/form'
import type { Query } from '@/kit/pages'
import type { Gate } from './gates'
import type { TextFields } from './record'

/** Loaded when it is first shown, so that a definition can be read without any screen. */
export type LazyComponent = () => Promise<{ default: Component }>

type Named<P extends string> = `${P}_${'DEPARTMENT_ID' | 'DEPARTMENT_NAME' | 'USER_ID' | 'USER_NAME'}`
/** What every permit holds beside the fields of its kind's own rows. */
type Common = 'CHECK_NO' | 'APPLY_USER' | Named<'APPLY'>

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

/** What the applicant chooses about the work, and which roles work of that sort doesn't have. */
export interface Level<Prefix extends string = string> {
  /** Stands in the level's field. */
  id: string
  name: string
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

export type PermitRow<F extends string = string> =
  /** On the form and on the sheet. */
  | Row<F> & {
    /** On the form alone. */
    formOnly?: true
    /** "选择其它" beside the label: numbers of other permits, or types of accident. */
    others?: 'assignments' | 'identification'
    /** Who signs or decides may add it while the permit has none. */
    late?: true
    /** Another way to fill the field, beside its label; it writes one more field. */
    picker?: { load: LazyComponent, writes: string }
  }
  /** On the sheet alone. */
  | { label: string, show: (pd: TextFields) => string }
  /** A new section begins, which may be that of the listed parts. */
  | { section: string, parts?: true }

/** A label and what it stands for: a field, or what is made of several. */
export type Line<F extends string = string> = readonly [label: string, field: F | ((pd: TextFields) => string)]

/** A list of permits, as far as a definition may set it apart from the others. */
export interface ListWords {
  /** Two lines on the hub's tile. */
  tile?: string
  /** Lines of its cards, if not the kind's own. */
  card?: readonly Line[]
  /** Texts after "审核状态：" that differ from the kind's own. */
  texts?: Readonly<Record<number, string>>
}

/** The applicant's own part, beyond the form. */
export interface Applicant extends ListWords {
  /** The field with his name, if it isn't `APPLY_USER_NAME`. */
  nameField?: 'APPLY_USER'
  /** He signs what he submits, after these checks have been passed one by one. */
  signs?: { label: string, message: string, after?: readonly Check[] }
  sendsChecklist?: true
}

/** Under these names the server keeps the texts of "其他安全措施"; they don't always follow the roles. */
type Writer = 'APPLY' | 'CONFIRM' | 'CONSTRUCTION' | 'GUARDIAN' | 'PRODUCTION' | 'SAFETY' | 'LEADER' | 'AUDIT' | 'APPROVE' | 'MONITOR'

/** One approval: a queue of permits that wait for a person's opinion, signature and decision. */
export interface Step<Prefix extends string = string> extends ListWords {
  /** `APPLY_STATUS` while a permit waits here. */
  queue: number
  /** Its word in the routes. */
  word: string
  role: Prefix
  /** `STATUS` of a pass: the permit goes on to the first step whose `queue` is that or higher. */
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
  /** Above the opinion, if it isn't the title; false when the step gives none. */
  opinion?: string | false
  /** Beside the pad, if it isn't how the person is called. */
  signs?: string
  /** In the flow: while the permit waits here, and after. */
  states?: readonly [waiting: string, done: string]
  /** The step's place among the texts under "其他安全措施". */
  slot?: number
  /** What stands in that text's empty field. */
  hint?: string
  /** The step goes on with the text that it wrote before; else it begins anew. */
  resumes?: true
  /** The step writes no text there and leaves what the others have written. */
  measures?: false
  /** The step marks the checklist and sends it with its pass. */
  marksChecklist?: true
  /** The step sends it as it is. */
  sendsChecklist?: true
  /** Its page names these people too, also those whom the applicant has left out: only he can add them. */
  names?: readonly Prefix[]
  /** Tested before a permit of the queue opens, even to read it. */
  opens?: readonly Gate[]
  /** Tested before a pass. */
  gates: readonly Gate[]
  /** Completion acceptance: several people sign, and a pass archives the permit. */
  archives?: true
  /**
   * No permit comes here by itself, and no tile leads here: the server may still send one. A "skipping" one passes over everybody
   * who isn't named.
   */
  apart?: true | 'skipping'
}

// What reads the same in nearly every kind.

/** Numbers of other permits for the same work. */
export const relatedPermits = {
  label: '关联的其他特殊作业及安全作业票编号', field: 'SPECIAL_WORK', input: 'area', max: 255,
  placeholder: '请输入关联的其他特殊作业及安全作业票编号', others: 'assignments',
} as const

export const identification = <F extends string>(field: F) =>
  ({ label: '风险辨识结果', field, input: 'area', max: 255, placeholder: '请输入风险辨识结果', others: 'identification' } as const)

/** Who signs in the field. */
export const fieldPeople = {
  GUARDIAN: { unit: '监护人单位', person: '监护人' },
  CONFESS: { unit: '安全交底人单位', person: '安全交底人' },
  ACCEPT_CONFESS: { unit: '接受交底人单位', person: '接受交底人' },
} as const

/** Completion acceptance. */
export const acceptance = <S extends Pick<Step, 'queue' | 'pass' | 'gates'> & Partial<Step>>(step: S) => ({
  word: 'accept', role: 'ACCEPT', title: '完工验收', node: '完成验收', states: ['待验收', '已验收'], archives: true, ...step,
} as const)

/** A signature in the field; it moves no status. */
export interface SignOff extends ListWords {
  /** Title of its list, if it isn't the kind's name. */
  list?: string
  title: string
  send: '确 定' | '通 过'
  /** The status that its list asks for: a fixed one, or one that the user chooses; all of them without this. */
  status?: number | 'chosen'
  opens?: readonly Gate[]
  gates: readonly Gate[]
}

/** The guardian, who briefed, and those who were briefed. Their roles are GUARDIAN, CONFESS and ACCEPT_CONFESS. */
export interface FieldSignatures {
  guardian: SignOff
  confess: SignOff
  acceptconfess: SignOff
  /** Drafts and returned permits can't be signed. */
  onceSubmitted?: true
  sendChecklist?: true
}

export interface Gas extends ListWords {
  tile: string
  /** Titles of the analyst's list and of a permit's records. */
  title: string
  recordsTitle: string
  /** Asked before a record is deleted. */
  deletes?: string
  /** Whether a permit needs an analysis at all. */
  when?: (pd: TextFields) => boolean
  /** Filter of the analyst's list beside the analyst himself. */
  filter: TextFields
  /** Where the analyst enters, and where everybody else reads: a page of this kind's gas folder with its query. */
  analyst: { page: string, query?: TextFields }
  reader: { page: string, query?: TextFields }
  /** Whether the records that were opened with this query may be changed. */
  mayChange: (query: Query) => boolean
  /** Rows and checks of a new record, and the lines that show a saved one. */
  rows: (query: Query) => readonly Row[]
  checks: (query: Query) => readonly Check[]
  lines: (query: Query) => readonly (readonly [label: string, field: string])[]
}

/** Several alike things that a permit lists, such as the plates of a pipe: at least one, each filled in whole. A section shows them. */
export interface Parts {
  /** The list's name beside the record. */
  list: string
  columns: readonly (readonly [label: string, field: string])[]
  /** Follows "第N项,". */
  message: string
}

export interface Tile { text: string, route: string }

/** What a kind's own `kind.ts` says. `F` are the fields of its rows, `P` the prefixes of its roles. */
export interface Definition<F extends string = string, P extends string = string> {
  /** Title of its hub, and the beginning of many others. */
  name: string
  /** Title of the permit itself. */
  permit: string
  /** Its word on the wire: in the calls, and in capitals in its id fields. */
  server: string

  applicant?: Applicant
  rows: readonly PermitRow<F>[]
  /** What a new permit begins with. */
  start?: TextFields
  /** Fields whose text ends before the first ";_;". */
  cut?: readonly NoInfer<F>[]
  /** Who is named on a permit, in the form's order, by the prefix of his fields. */
  roles: Readonly<Record<P, Role>>
  levels?: { field: NoInfer<F>, list: readonly Level<NoInfer<P>>[] }
  parts?: Parts
  /** What 提交 asks for, in its own order. A role that the level doesn't have is not asked for. */
  checks: readonly Check<NoInfer<F> | Common | Named<NoInfer<P>>>[]
  /** The end of the work lies after its start; how long it may last. Without this, nothing is compared. */
  spans?: readonly Span[]

  /** Each status with its text on a card, and in the status filter if that differs. */
  statuses: readonly (readonly [status: number, text: string, filter?: string])[]
  /** Texts of the flow that differ from those of the cards. */
  flowTexts?: Readonly<Record<number, string>>
  archived: number
  steps: readonly Step<NoInfer<P>>[]
  /** Fields and labels of the texts under "其他安全措施", by slot. */
  slots: readonly (readonly [label: string, field: `${Writer}_USER_MEASURES`])[]
  /** What stands above these texts, if not "其他安全措施：". */
  slotsLabel?: string
  /** These texts travel as they are stored, and the applicant's own alone with his form; else both leave them empty. */
  keepsMeasures?: true
  fieldSignatures?: FieldSignatures
  checklist?: {
    /** The applicant of a returned permit reads it also without marks, and the gas analysis with it. */
    onReturn?: true
    /** Heads its measures, if not "主要安全措施". */
    heading?: string
    /** Can be read as soon as the permit has been submitted, not only once it has been marked. */
    atOnce?: true
    /** Its answers are numbers. */
    quantities?: true
    /** Who marks it begins with blank rows, each time anew. The server may want to be asked for them without a user. */
    template?: true | 'anonymous'
  }
  gas?: Gas
  /** A plain flow: its lists don't show the road, and a decision travels in `STATUS` alone. */
  plain?: true

  /** What a card in a list shows of a permit. */
  card: readonly Line<NoInfer<F> | Common | Named<NoInfer<P>>>[]
  /** Its permits don't say when they were made. */
  untimed?: true
  /** The hub says when it can't learn what waits. */
  tellsLostCounts?: true
  /** Tiles of the hub that lead elsewhere. */
  elsewhere?: { heading: string, tiles: readonly Tile[] }
  /** Pages that only this kind has, by their path under its folder. */
  pages?: Readonly<Record<string, LazyComponent>>
}

/** A definition with its folder under `pages/application`, with which all its routes begin. */
export interface Kind extends Definition { folder: string }

/** Checks a definition as it is written: steps, levels, checks and cards can only name what the kind has. */
export const defineKind = <const F extends string, const P extends string>(kind: Definition<F, P>): Definition => kind as unknown as Definition

/** The folder is where the definition lies. */
export const kindAt = (path: string, definition: Definition): Kind => ({ ...definition, folder: path.split('/').at(-2)! })
