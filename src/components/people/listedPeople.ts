// Several people named in a form, as they travel: a list, each with his department.
export interface ListedPerson {
  DEPARTMENT_ID: string
  USER_ID: string
  DEPARTMENT_NAME: string
  USER_NAME: string
  /** Place in the department's list of people; -1 before one is chosen, empty after a refused choice. */
  index: number | ''
}

export const listedPerson = (given: Partial<ListedPerson> = {}): ListedPerson =>
  ({ DEPARTMENT_ID: '', USER_ID: '', DEPARTMENT_NAME: '', USER_NAME: '', index: -1, ...given })
