// The approvals to enter a confined space, and their gas sheets: what each one holds, and who may do what with it.
import {
  applicationFields, isApplicants, queues, type Step, statuses, statusOf, steps,
} from '../../src/components/entry-approval/approval'
import { attachedTo, detach } from '../enterprise/attachments'
import { type Call, type Calls, newId, now, Refusal } from '../http/call'
import { nameOf, spaceOf } from './register'

type Fields = Record<string, string>

/** Newest first. */
export const approvals: Fields[] = []
export const sheets: Fields[] = []

const people = ['PRINCIPAL', 'GUARDIAN', 'SITESUPERVISOR', 'APPROVER', 'INSPECTOR']
const shown = (approval: Fields) => ({ ...approval, ...Object.fromEntries(people.map(role => [`${role}NAME`, nameOf(approval[role])])) })
const filesOf = (approval: Fields, { fileKind }: Step) => attachedTo(approval.LIMITSPACEAPPROVE_ID!, fileKind)

function approvalOf(id = ''): Fields {
  const approval = approvals.find(({ LIMITSPACEAPPROVE_ID }) => LIMITSPACEAPPROVE_ID === id)
  if (!approval) throw new Refusal('审批不存在')
  return approval
}

function mustBe(user: Call['user'], approval: Fields, role: string) {
  if (approval[role] !== user.USER_ID) throw new Refusal('您不是这一步的负责人')
}

/** What the work leader may write; everything but the status must be filled in. */
function application(fields: Fields, user: Call['user']): Fields {
  const own = Object.fromEntries(applicationFields.filter(name => !['LIMITSPACEAPPROVE_ID', 'USER'].includes(name)).map(name => [name, fields[name] ?? '']))
  const isReady = ['ISFLOW', 'ISTRAIN', 'ISEQUIPMENT', 'ISRESCUE'].every(measure => own[measure] === '1')
  if (Object.values(own).includes('') || !isReady || own.STARTTIME! > own.ENDTIME!) throw new Refusal('申请信息不完整')
  if (![statuses.stored, statuses.submitted].some(status => status === statusOf(own))) throw new Refusal('状态不正确')
  if (![own.SITESUPERVISOR, own.GUARDIAN].includes(own.INSPECTOR)) throw new Refusal('检测人员应是现场作业负责人或监护人员')
  mustBe(user, own, 'PRINCIPAL')
  return { ...own, LIMITSPACENAME: spaceOf(own.LIMITSPACE_ID).NAME }
}

/** Takes a step; a repeat of the same decision is none. */
function take({ role, queue, opinion, time }: Step, { fields, user }: Call) {
  const approval = approvalOf(fields.LIMITSPACEAPPROVE_ID)
  mustBe(user, approval, role)
  const passes = !opinion || fields[opinion] === '1'
  if (Number(fields.STATUS) !== (passes ? queue + 1 : statuses.returned) || !fields[time]) throw new Refusal('状态不正确')
  const decided = { STATUS: fields.STATUS!, [time]: fields[time], ...opinion && { [opinion]: passes ? '1' : '0' } }
  if (Object.entries(decided).every(([name, value]) => approval[name] === value)) return
  if (statusOf(approval) !== queue) throw new Refusal('审批已有变化')
  Object.assign(approval, decided)
}

/** The gas is measured while the entry is approved, and by its inspector. */
function measured({ user }: Call, id?: string) {
  const approval = approvalOf(id)
  mustBe(user, approval, 'INSPECTOR')
  if (statusOf(approval) !== statuses.approved) throw new Refusal('审批已有变化')
}

function sheetOf(id = ''): Fields {
  const sheet = sheets.find(({ GASDETECTION_ID }) => GASDETECTION_ID === id)
  if (!sheet) throw new Refusal('气体检测单不存在')
  return sheet
}

const sheetFields = [
  'LOCATION', 'TESTINGTIME', 'OXYGEN', 'COMBUSTIBLEGAS', 'HYDROTHIONSTART', 'HYDROTHIONEND', 'CARBONICOXIDESTART', 'CARBONICOXIDEEND', 'OTHERGASESSTART',
  'OTHERGASESEND', 'DECIDE', 'TYPE', 'LIMITSPACEAPPROVE_ID',
]

export const approvalCalls: Calls = {
  'app/limitspaceapprove/list'({ fields, user }) {
    const queue = Object.values(queues).find(({ role, flag }) => fields[role] && flag === fields.PAGEFLAG)
    if (!queue) throw new Refusal('没有说明是谁的审批')
    const asked = fields.STATUS ? [Number(fields.STATUS)] : undefined
    // Only other clients tell the two returns apart.
    if (asked?.[0] === statuses.returnedElsewhere) asked.push(statuses.returned)
    const found = approvals.filter(approval => approval[queue.role] === user.USER_ID && (asked?.includes(statusOf(approval)) ?? true)
      && `${approval.APPROVENUMBER} ${approval.LIMITSPACENAME}`.includes((fields.KEYWORDS ?? '').trim()))
    return { page: { totalPage: 1 }, varList: found.map(shown) }
  },
  'app/limitspaceapprove/goEdit'({ fields }) {
    const approval = approvalOf(fields.LIMITSPACEAPPROVE_ID)
    return { pd: shown(approval), ...Object.fromEntries(Object.values(steps).map(step => [step.files, filesOf(approval, step)])) }
  },
  'app/limitspaceapprove/add': ({ fields, user }) =>
    void approvals.unshift({ ...application(fields, user), LIMITSPACEAPPROVE_ID: newId(), CREATTIME: now() }),
  'app/limitspaceapprove/edit'({ fields, user }) {
    const approval = approvalOf(fields.LIMITSPACEAPPROVE_ID)
    mustBe(user, approval, 'PRINCIPAL')
    if (!isApplicants(approval)) throw new Refusal('申请已提交，不能再修改')
    Object.assign(approval, application(fields, user))
    // What was said and signed was about another application.
    for (const step of [steps.confirm, steps.approve]) {
      Object.assign(approval, { [step.opinion]: '', [step.time]: '' })
      for (const { IMGFILES_ID } of filesOf(approval, step)) detach(IMGFILES_ID)
    }
  },
  'app/limitspaceapprove/editStatus': call => take('APPROVEROPINION' in call.fields ? steps.approve : steps.confirm, call),
  'app/limitspaceapprove/pigeonhole': call => take(steps.archive, call),

  'app/gasdetection/listAllBycondition': ({ fields }) => ({ varList: sheets.filter(sheet => sheet.LIMITSPACEAPPROVE_ID === fields.LIMITSPACEAPPROVE_ID) }),
  'app/gasdetection/goEdit': ({ fields }) => ({ pd: sheetOf(fields.GASDETECTION_ID) }),
  'app/gasdetection/add'(call) {
    measured(call, call.fields.LIMITSPACEAPPROVE_ID)
    const sheet = Object.fromEntries(sheetFields.map(name => [name, call.fields[name] ?? '']))
    if (Object.values(sheet).includes('')) throw new Refusal('气体检测单不完整')
    sheets.push({ GASDETECTION_ID: newId(), ...sheet })
  },
  'app/gasdetection/delete'(call) {
    const sheet = sheetOf(call.fields.GASDETECTION_ID)
    measured(call, sheet.LIMITSPACEAPPROVE_ID)
    sheets.splice(sheets.indexOf(sheet), 1)
  },
}
