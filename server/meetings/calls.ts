// The calls around meetings and safety notices. Two modules differ by one capital letter.
import type { Calls } from '../http/call'
import { attendance } from './attendance'
import { feedback } from './feedback'
import { safetyNotices } from './notices'

export const calls: Calls = { ...attendance, ...safetyNotices, ...feedback }

export const openCalls = [
  'app/safetymeeting/listForSafetyMeeting', 'app/safetymeeting/goEdit', 'app/trafficNotice/listForCp', 'app/trafficNotice/goEdit', 'app/trafficNotice/edit',
  'app/safetyMeeting/goEdit', 'app/safetyMeeting/confirm', 'app/safetyMeeting/upload',
]
