// Whose permits a list holds, and how many wait there.
import { isApplicants, stepAt } from '../../src/permits/chain'
import type { Kind } from '../../src/permits/kind'
import { hubLists } from '../../src/permits/lists'
import { statusOf } from '../../src/permits/record'
import { fieldRoles, type FieldWord } from '../../src/permits/signatures'
import type { Call } from '../http/call'
import type { Person } from '../enterprise/people'
import { permitsOf, type StoredPermit } from './store'

export const list = (kind: Kind) => ({ fields }: Call) => {
  const whose = Object.entries(fields).filter(([name]) => name === 'CREATOR' || name.endsWith('_USER_ID'))
  // Without an owner field nothing matches. The keywords are looked for in the texts of the card,
  // some of which are computed from the permit, and in WORK_CONTENT; without keywords any text
  // present matches, even an empty one.
  const varList = permitsOf(kind.server).map(({ pd }) => pd).filter(pd =>
    whose.length > 0 && whose.every(([name, userId]) => pd[name] === userId)
    && (!fields.APPLY_STATUS || pd.APPLY_STATUS === fields.APPLY_STATUS)
    && [...kind.card.map(([, field]) => (typeof field === 'function' ? field(pd) : pd[field])), pd.WORK_CONTENT].some(text => text?.includes(fields.KEYWORDS ?? '')))
  return { varList, page: { totalPage: 1, totalResult: varList.length } }
}

function waits(kind: Kind, word: string, { pd }: StoredPermit, { USER_ID }: Person): boolean {
  const status = statusOf(pd)
  const isOpen = status >= 1 && status < kind.archived
  if (word === 'apply') return pd.CREATOR === USER_ID && status < 0 && isApplicants(status)
  // A kind can say through `when` which permits need an analysis. If it says nothing, each open
  // permit without an analysis time waits for its analyst.
  if (word === 'gas') return pd.ANALYZE_USER_ID === USER_ID && isOpen && !pd.ANALYZE_TIME && (kind.gas?.when?.(pd) ?? true)
  // For a kind without field signatures these words fall through to the chain below.
  if (kind.fieldSignatures && word in fieldRoles) {
    const { role } = fieldRoles[word as FieldWord]
    // A number ties the signature to that one status; otherwise it is awaited as long as the
    // permit is open.
    const at = kind.fieldSignatures[word as FieldWord].status
    return pd[`${role}_USER_ID`] === USER_ID && !pd[`${role}_USER_SIGNER_TIME`] && (typeof at === 'number' ? status === at : isOpen)
  }
  const step = stepAt(kind, status)
  return step?.word === word && pd[`${step.role}_USER_ID`] === USER_ID
}

export const countCheck = (kind: Kind) => ({ user }: Call) => ({
  count: Object.fromEntries(hubLists(kind).map(({ word, count }) =>
    [count, permitsOf(kind.server).filter(permit => waits(kind, word, permit, user)).length])),
})
