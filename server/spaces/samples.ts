// Sample approvals at every status, so that each queue has something to show.
import { statuses, type Step, steps } from '../../src/components/entry-approval/approval'
import { attach } from '../enterprise/attachments'
import { signature } from '../enterprise/signatures'
import { newId, timeText } from '../http/call'
import { approvals, sheets } from './approvals'
import { spaceOf } from './register'

const hoursAgo = (hours: number) => timeText(new Date(Date.now() - hours * 3_600_000)).slice(0, 16)
const sign = (id: string, { fileKind }: Step) => attach(id, fileKind, signature('周启明'))

/** The main account holds every role but the guardian's, unless others are named. */
function sample(number: number, status: number, space: string, work: string, others: Record<string, string> = {}) {
  const LIMITSPACEAPPROVE_ID = newId()
  const reached = status === statuses.returned ? statuses.confirmed : status
  const taken = Object.values(steps).filter(({ queue }) => queue < reached)
  for (const step of taken) sign(LIMITSPACEAPPROVE_ID, step)
  return {
    LIMITSPACEAPPROVE_ID, APPROVENUMBER: `SXSP-${String(number).padStart(3, '0')}`, STATUS: String(status), CREATTIME: `${hoursAgo(number)}:00`,
    LIMITSPACE_ID: space, LIMITSPACENAME: spaceOf(space).NAME, UNIT: '合成车间', CONTONT: work, STARTTIME: hoursAgo(-1), ENDTIME: hoursAgo(-5),
    HARMFULFACTOR: spaceOf(space).PRIMARYHAZARD, WORKER: '陈大勇、丁伟', OTHERPERSON: '无', ISFLOW: '1', ISTRAIN: '1', ISEQUIPMENT: '1', ISRESCUE: '1',
    PRINCIPAL: 'user-01', GUARDIAN: 'user-09', SITESUPERVISOR: 'user-01', APPROVER: 'user-01', INSPECTOR: 'user-01', ...others,
    ...Object.fromEntries(taken.flatMap(step => [[step.time, step === steps.archive ? hoursAgo(number) : hoursAgo(number).slice(0, 10)], ...'opinion' in step ? [[step.opinion, '1']] : []])),
    ...status === statuses.returned && { APPROVEROPINION: '0', APPROVERTIME: hoursAgo(number).slice(0, 10) },
  }
}

function gas(id: string, TYPE: string, LOCATION: string, OXYGEN: string, DECIDE: string) {
  return {
    GASDETECTION_ID: newId(), LIMITSPACEAPPROVE_ID: id, TYPE, LOCATION, OXYGEN, DECIDE, TESTINGTIME: hoursAgo(0.5), COMBUSTIBLEGAS: '0', HYDROTHIONSTART: '2',
    HYDROTHIONEND: '2.8', CARBONICOXIDESTART: '5', CARBONICOXIDEEND: '5.8', OTHERGASESSTART: '0', OTHERGASESEND: '0',
  }
}

// In place of what is there: while developing, this module may run anew beside lists that stay.
approvals.splice(0, approvals.length, ...[
  sample(1, statuses.stored, 'space-2', '调节池清淤', { PRINCIPAL: 'user-03', SITESUPERVISOR: 'user-04', APPROVER: 'user-06', INSPECTOR: 'user-09' }),
  sample(2, statuses.stored, 'space-4', '更换阀井内蝶阀'),
  sample(3, statuses.submitted, 'space-1', '反应釜内壁清理'),
  sample(4, statuses.confirmed, 'space-3', '储罐罐底测厚'),
  sample(5, statuses.approved, 'space-2', '更换潜污泵'),
  sample(6, statuses.archived, 'space-1', '搅拌桨检查'),
  sample(7, statuses.returned, 'space-4', '阀井排水'),
])
const [measuring, archived] = [statuses.approved, statuses.archived].map(status => approvals.find(({ STATUS }) => STATUS === String(status))!.LIMITSPACEAPPROVE_ID!)
sheets.splice(0, sheets.length,
  gas(measuring!, '1', '池底北侧', '18.1', '0'), gas(measuring!, '1', '池底北侧，通风 30 分钟后', '20.8', '1'),
  gas(archived!, '1', '人孔下 1 m', '20.9', '1'), gas(archived!, '2', '釜底', '20.7', '1'), gas(archived!, '3', '釜底', '20.8', '1'))
