// The calls around the register of confined spaces and the approval to enter them.
import type { Calls } from '../http/call'
import { approvalCalls } from './approvals'
import { registerCalls } from './register'
import './samples'

export const calls: Calls = { ...registerCalls, ...approvalCalls }
