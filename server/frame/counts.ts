// What waits for a user and what has been done, as the home screen and the badges ask for it.
import { checksMade, checksToDo } from '../checks/record'
import type { Person } from '../enterprise/people'
import { hazardCounters, hazardsFound, selected, shownHazard } from '../hazards/record'
import { isAsked, SURVEY_ID } from '../personal/survey'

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

/** The questionnaire that is open for the user, if any. */
export const openSurvey = (user: Person) => (isAsked(user) ? SURVEY_ID : '')
