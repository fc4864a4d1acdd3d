// Who has signed a permit: the people of its steps, and the three who sign in the field.
import type { User } from '@/common/tool'
import type { Kind } from './kind'
import type { TextFields } from './record'

/** The three who sign in the field: their lists, their calls, and whether several of them sign. */
export const fieldRoles = {
  guardian: { role: 'GUARDIAN', list: 'jhlist', save: 'editGuardian', several: false },
  confess: { role: 'CONFESS', list: 'aqlist', save: 'editConfess', several: false },
  acceptconfess: { role: 'ACCEPT_CONFESS', list: 'jslist', save: 'editAcceptconfess', several: true },
} as const
export type FieldWord = keyof typeof fieldRoles
export type FieldRole = (typeof fieldRoles)[FieldWord]['role']

/** Those of them who sign permits of this kind: all or none. */
export const fieldSigners = (kind: Kind) =>
  (kind.fieldSignatures ? Object.entries(fieldRoles) : []).map(([word, signer]) => ({ word: word as FieldWord, ...signer }))

export const signatureFields = (role: string) => ({ path: `${role}_USER_SIGNER_PATH`, time: `${role}_USER_SIGNER_TIME` })

/** A signature counts with its picture or its time. Where several people sign, each has a row of his own, and one is enough. */
export function isSigned(pd: TextFields, role: string, rows: readonly TextFields[] = []): boolean {
  const { path, time } = signatureFields(role)
  return Boolean(pd[path] || pd[time] || rows.length)
}

/** Only who is named signs. The list from which he comes may be old. */
export const isNamedHere = (pd: TextFields, role: string, { USER_ID }: Pick<User, 'USER_ID'>) => pd[`${role}_USER_ID`] === USER_ID

export function signatureOf(pd: TextFields, role: string, rows: readonly TextFields[] = []) {
  const { path, time } = signatureFields(role)
  const pictures = rows.map(row => ({ path: row[path] ?? '', time: row[time] }))
  return { name: pd[`${role}_USER_NAME`], time: pd[time], pictures: pictures.length ? pictures : [{ path: pd[path] ?? '' }] }
}
