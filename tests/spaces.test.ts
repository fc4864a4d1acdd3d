// The approval to enter a confined space: what is left to do at each status, and what the demo server lets nobody do.
import { expect, test } from 'vitest'
import { applicationChecks, inspectors } from '@/components/entry-approval/application'
import { steps, taskOf } from '@/components/entry-approval/approval'
import { type FormRecord, missing } from '@/components/forms/form'
import { attach, attachedTo } from '../server/enterprise/attachments'
import { calls } from '../server/calls'
import { account, type Reply } from './server/demo'

/**
 * Complete, and at the edge on purpose: start and end are the same minute, and user-09 is both
 * guardian and inspector.
 */
const application = {
  APPROVENUMBER: 'SX-8', LIMITSPACE_ID: 'space-1', LIMITSPACENAME: 'R-102 反应釜', UNIT: '合成车间', CONTONT: '清釜', STARTTIME: '2026-05-01 08:00', ENDTIME: '2026-05-01 08:00',
  HARMFULFACTOR: '甲苯', WORKER: '陈大勇', OTHERPERSON: '0', ISFLOW: '1', ISTRAIN: '1', ISEQUIPMENT: '1', ISRESCUE: '1',
  PRINCIPAL: 'user-03', GUARDIAN: 'user-09', SITESUPERVISOR: 'user-04', APPROVER: 'user-06', INSPECTOR: 'user-09',
}

test('a step is taken at its own status alone, and a signature that got lost can follow', () => {
  // Gives the task at statuses 1 to 7, so the first entry belongs to status 1. The step's role is
  // held by 'me'; passing another name asks for somebody who doesn't hold it.
  const tasks = (step: keyof typeof steps, signatures: string[], me = 'me') =>
    [1, 2, 3, 4, 5, 6, 7].map(STATUS => taskOf(steps[step], { STATUS: String(STATUS), [steps[step].role]: 'me' }, signatures, me))
  // Confirming is due at status 2. At 3 to 5 the step has been taken, so just the lacking
  // signature is asked for; at 6 and 7 nothing is.
  expect(tasks('confirm', [])).toEqual([undefined, 'take', 'sign', 'sign', 'sign', undefined, undefined])
  // With its signature there, nothing follows once the step is taken.
  expect(tasks('approve', ['signature'])).toEqual([undefined, undefined, 'take', undefined, undefined, undefined, undefined])
  expect(tasks('archive', [], 'somebody')).toEqual(Array(7).fill(undefined))
})

test('the form says what is missing first, and offers each inspector once', () => {
  // Just the first message counts, so the order of the checks is tested too: a late start comes
  // before the empty WORKER. 08:00:00 against an end of 08:00 is no later, though the texts differ
  // in length.
  const first = (change: FormRecord) => missing<FormRecord>({ ...application, ...change }, applicationChecks)[0]?.message
  expect([
    first({}), first({ STARTTIME: '2026-05-01 08:01:00', WORKER: '' }), first({ STARTTIME: '2026-05-01 08:00:00' }), first({ ISRESCUE: 0, INSPECTOR: '' }),
  ]).toEqual([undefined, '作业结束时间不能早于开始时间', undefined, '请选择应急救援装备满足要求'])
  // The supervisor comes first, then user-09 once despite two roles. The approver, user-06, isn't
  // offered.
  expect(inspectors(application).map(({ id }) => id)).toEqual(['user-04', 'user-09'])
  expect(inspectors({ ...application, GUARDIAN: 'user-04' }).map(({ id }) => id)).toEqual(['user-04'])
})

/**
 * Runs the handler directly, without HTTP, so a refusal arrives as a thrown error. A handler that
 * returns nothing gives an empty reply.
 */
const as = (number: number, path: string, fields: Record<string, string> = {}): Reply =>
  calls[`app/${path}`]!({ fields, query: {}, files: {}, user: account(number) }) ?? {}

test('a returned application starts anew: no opinion and no signature is left of the one before', () => {
  as(3, 'limitspaceapprove/add', { ...application, STATUS: '2' })
  const [{ LIMITSPACEAPPROVE_ID }] = as(3, 'limitspaceapprove/list', { PRINCIPAL: 'user-03', PAGEFLAG: '1', KEYWORDS: 'SX-8' }).varList
  const id = { LIMITSPACEAPPROVE_ID }
  const read = () => as(3, 'limitspaceapprove/goEdit', id)
  const confirm = { ...id, SITEOPINION: '1', SITEOPINIONTIME: '2026-05-01', STATUS: '3' }
  const approve = { ...id, APPROVEROPINION: '1', APPROVERTIME: '2026-05-01', STATUS: '4' }
  const refuse = { ...approve, APPROVEROPINION: '0', STATUS: '6' }

  // User 6 is the approver, not the site supervisor. The approval fails as well, because the
  // record is still at 2 and approving starts from 3.
  expect(() => as(6, 'limitspaceapprove/editStatus', confirm)).toThrow('您不是这一步的负责人')
  expect(() => as(6, 'limitspaceapprove/editStatus', approve)).toThrow('审批已有变化')
  as(4, 'limitspaceapprove/editStatus', confirm)
  // The same confirmation again must pass quietly, as when an answer got lost and the phone
  // repeats it.
  as(4, 'limitspaceapprove/editStatus', confirm)
  attach(LIMITSPACEAPPROVE_ID, steps.confirm.fileKind, { name: 'signature.jpg', type: 'image/jpeg', content: new Uint8Array() })
  expect(() => as(3, 'limitspaceapprove/edit', { ...application, ...id, STATUS: '2' })).toThrow('申请已提交，不能再修改')
  as(6, 'limitspaceapprove/editStatus', refuse)
  expect(() => as(6, 'limitspaceapprove/editStatus', approve)).toThrow('审批已有变化')
  // The refusal has left the record at 6, yet the inspector's list asked for with STATUS '7' has
  // to hold it.
  expect(as(9, 'limitspaceapprove/list', { INSPECTOR: 'user-09', PAGEFLAG: '3', STATUS: '7' }).varList).toMatchObject([id])

  // The applicant's edit, turned away while the approval was running, is accepted after the
  // refusal and puts the record back at 2.
  as(3, 'limitspaceapprove/edit', { ...application, ...id, CONTONT: '清釜、测厚', STATUS: '2' })
  expect(read().pd).toMatchObject({ STATUS: '2', CONTONT: '清釜、测厚', SITEOPINION: '', APPROVEROPINION: '' })
  // The signature attached above must be gone, or the old one would seem to cover the changed
  // application.
  expect(attachedTo(LIMITSPACEAPPROVE_ID, steps.confirm.fileKind)).toEqual([])
})
