// Forms as data: the rows that a form shows, and the checks that it runs before it is sent.
import type { TreeNode } from '../trees/tree'

export interface Option { id: string, name: string }
export type FormRecord = Record<string, unknown>

/** The record's fields that hold a department and a person of it. */
export interface PersonFields<F extends string = string> { departmentId: F, departmentName: F, userId: F, userName: F }

type Input<F extends string> =
  /** `keys` names the keyboard; "digits" takes no unit behind the number, all else that is typed stays. */
  | { input: 'text' | 'area', field: F, placeholder?: string, max?: number, keys?: 'digits' | 'decimal' }
  /** One of a list; `nameField` keeps the shown name beside the id; `emptyHint` is read when there is none. */
  | { input: 'choice', field: F, nameField?: F, options: readonly Option[] | (() => Promise<readonly Option[]>), emptyHint?: string }
  /** A node of a tree. Its id and name are kept, or what `keep` makes of the way to it, top first. */
  | { input: 'tree', field: F, nameField: F, nodes: () => Promise<TreeNode[]>, keep?: (path: readonly TreeNode[]) => { id: unknown, name: string } }
  /** A few options that stand side by side; the screen decides which can be taken now. */
  | { input: 'switch', field: F, options: readonly Option[] | ((record: FormRecord) => readonly (Option & { disabled?: boolean })[]) }
  /** Something that is so or not: 1 or 0. */
  | { input: 'tick', field: F }
  /** `after` names the start of the period that ends here: where the wheels stand as long as there is no end. */
  | { input: 'date' | 'minute', field: F, earliest?: () => Date | undefined, latest?: () => Date | undefined, after?: F }
  | { input: 'period', from: F, to: F }
  /** A department, then a person of it. `label` names the department's line; `clears` offers to name nobody. */
  | { input: 'person', fields: PersonFields<F>, personLabel: string, missingUnit?: string, withoutSelf?: boolean, clears?: boolean }
  /** The record's field holds a list of pictures, also while the rest can only be read: files may follow a saved record. */
  | { input: 'pictures', field: F, max?: number, deleteTitle?: string, explains?: boolean }
  /** One picture that is sent as soon as it is chosen; the field holds its stored path. `calls` names the server's module that takes it. */
  | { input: 'picture', field: F, calls?: string }
  | { input: 'show', field: F }

/** `F` names the fields that a form may write, where it wants to be checked against them. */
export type Row<F extends string = string> = Input<F> & { label: string, when?: (record: FormRecord) => boolean }

/** The fields that a row writes. */
export function fieldsOf(row: Row): string[] {
  if (row.input === 'period') return [row.from, row.to]
  if (row.input === 'person') return Object.values(row.fields)
  return 'nameField' in row && row.nameField ? [row.field, row.nameField] : [row.field]
}

/** A row's label as the title of what opens from it. */
export const titleOf = (label: string) => label.replace(/[：:]$/, '')

/**
 * What is read of a choice: its name, or else what its code stands for. Where the list holds plain texts, the field says it itself.
 */
export function nameOf({ field, nameField, options }: { field: string, nameField?: string, options: unknown }, record: FormRecord): string {
  const code = textOf(record[field])
  const known: readonly Option[] = Array.isArray(options) ? options : []
  const isText = !nameField && known.every(({ id, name }) => id === name)
  return textOf(nameField && record[nameField]) || (known.find(({ id }) => id === code)?.name ?? (isText ? code : ''))
}

/** A field that must be filled, or hold what `holds` asks for, and what the user reads when it doesn't. */
export type Check<F extends string = string> = readonly [
  field: F, message: string, when?: (record: FormRecord) => boolean, holds?: (value: unknown, record: FormRecord) => boolean,
]

/** Something that is missing or wrong in a form, and the field to which the form then leads. */
export interface Fault { field: string, message: string }

export const isFilled = (value: unknown) => value !== undefined && value !== null && value !== '' && value !== 0 && !(Array.isArray(value) && !value.length)

/** All checks that fail, in their own order. */
export const missing = <R extends FormRecord>(record: R, checks: readonly Check<Extract<keyof R, string>>[]): Fault[] =>
  checks.filter(([field, , when, holds = isFilled]) => (when?.(record) ?? true) && !holds(record[field], record)).map(([field, message]) => ({ field, message }))

export const textOf = (value: unknown): string => (value === undefined || value === null ? '' : String(value))
