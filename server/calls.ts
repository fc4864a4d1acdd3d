// Every call that the demo server knows, by path.
import { attachmentCalls } from './attachments'
import type { Calls } from './call'
import { checks } from './checks'
import { frame, openFrameCalls } from './frame'
import { hazardCalls } from './hazards'
import { openPermitCalls, permits } from './permits'
import { permitSpaces } from './permits-spaces'

export const calls: Calls = { ...frame, ...attachmentCalls, ...checks, ...hazardCalls, ...permits, ...permitSpaces }

/** Calls that the app sends without the identity fields, or before anyone has signed in. */
export const openCalls = new Set<string>([...openFrameCalls, ...openPermitCalls])
