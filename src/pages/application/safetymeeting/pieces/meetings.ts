// What the list of safety meetings and a meeting's own page both show.
export interface Meeting {
  SAFETY_MEETING_ID: string
  MEETING_TITLE: string
  MEETING_TYPE: string
  /** "0" not begun, "1" in progress; otherwise it has ended. */
  MEETING_STATUS: string
  MEETING_DATE_START: string
}

const types: Record<string, string> = { 1: '安全生产例会', 2: '安全生产委员会会议' }
export const typeOf = ({ MEETING_TYPE }: Meeting) => types[MEETING_TYPE] ?? ''
