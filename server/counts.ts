// What waits for a user and what has been done, as the home screen, the badges and the selectors ask for it. The
// answers are samples until the module that keeps the records gives them.
import { checksMade, checksToDo } from './checks'
import type { Person } from './enterprise'
import { hazardCounters, hazardsFound, selected, shownHazard } from './hazards-record'

const hasWork = (user: Person) => user.USERNAME === '13800000001'

/** To check, to rectify, overdue, to accept, accepted. */
export const hazardCounts = (user: Person) => ({ dpc: checksToDo(user), ...hazardCounters(user) })

/** Checks made, hazards found and hazards accepted by the people of these departments, or by one user. */
export function inspectionFigures(of: { user: Person } | { departments: string[] }) {
  const counts = (person: Person) => ('user' in of ? person === of.user : of.departments.includes(person.DEPARTMENT_ID))
  return { check_count: checksMade(counts), ...hazardsFound(counts) }
}

/** The enterprise's latest hazards, newest first. */
export const latestHazards = (user: Person) =>
  selected('-1', user).slice(0, 10).map(shownHazard).map(({ HIDDEN_ID, HIDDENDESCR, CREATORNAME, CREATTIME }) => ({ HIDDEN_ID, HIDDENDESCR, CREATORNAME, CREATTIME }))

/** Server words of the permit kinds. */
export const permitKinds = ['hotwork', 'confinedspace', 'highwork', 'hoisting', 'electricity', 'breakground', 'blindboard', 'cutroad']

/** How many permits of a kind wait for the user, by step. */
export const pendingSteps = (_kind: string, user: Person): Record<string, number> => ({ COUNTBACK: Number(hasWork(user)) })

/** Numbers of the enterprise's permits of every kind. */
export const permitNumbers = (_corpinfoId: string) => ['DH-2026-001', 'DH-2026-0012', 'SX-2026-003', 'GC-2026-007']

/** Whether a safety commitment waits for the user's signature. */
export const hasUnsignedCommitment = (user: Person) => user.USERNAME === '13800000013'

/** The questionnaire that is open for the user, if any. */
export const openSurvey = (user: Person) => (hasWork(user) ? 'survey-1' : '')
