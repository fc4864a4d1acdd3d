// A personal safety letter: what one person promises another, to be signed or signed already.
export interface Letter {
  PROMISE_ID?: string
  PROMISEPEOPLE_ID?: string
  /** "0" is a letter of commitment, "1" one of responsibility. */
  TYPE?: string | number
  TEXT?: string
  PROMISE_TERM_START?: string
  PROMISE_TERM_END?: string
  /** When it was issued. */
  CREATTIME?: string
  DETAIL: { value?: string, id?: string }[]
  /** To whom it is made. */
  COVERPEOPLE: string
  SIGNTIME?: string
  FILEPATH?: string
}

export interface ItemRow { COLLATERAL?: string, PROMISEDETAIL_ID?: string }
export interface PersonRow { USERNAME?: string }

/** The server hands out a letter in parts. Without items, an empty text may stand in their place. */
export const letterOf = (fields: Partial<Letter>, items?: readonly ItemRow[] | '', people: readonly PersonRow[] = []): Letter => ({
  ...fields, DETAIL: (items || []).map(({ COLLATERAL, PROMISEDETAIL_ID }) => ({ value: COLLATERAL, id: PROMISEDETAIL_ID })), COVERPEOPLE: people[0]?.USERNAME ?? '',
})
