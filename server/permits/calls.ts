// The calls of every permit kind, made from the definitions that the app reads too.
import { newPermit } from '../../src/permits/application'
import { isApplicants, isVoid } from '../../src/permits/chain'
import type { Kind } from '../../src/permits/kind'
import { idField, statusOf } from '../../src/permits/record'
import { fieldRoles, type FieldWord } from '../../src/permits/signatures'
import { type Calls, newId, now, Refusal } from '../http/call'
import { gasCalls } from './gas'
import { countCheck, list } from './lists'
import { blankMeasures, nextNumber, openMeasures } from './sampling'
import { pictureCalls } from './pictures'
import { permitSpaces } from './spaces'
import { kinds, mustBe, namedPermit, permitNumbers, permitOf, permitsOf, type StoredPermit } from './store'
import { decide, signOff, writeApplication } from './writes'

/**
 * The names are short here; `callsOf` puts the path of the kind in front of them.
 */
const applicationCalls = (kind: Kind): Calls => ({
  add: call => {
    const permit: StoredPermit = {
      pd: { ...newPermit(kind, call.user), [idField(kind)]: newId(), CREATOR: call.user.USER_ID },
      measuresList: openMeasures(kind), imgList: [], imgList1: [], gasList: [], parts: [], gasNames: {},
    }
    // If this throws, the lines below do not run: no number is taken and no permit is added.
    writeApplication(kind, permit, call)
    Object.assign(permit.pd, nextNumber(kind))
    // In front, so that the newest permit leads the lists. This and the `splice` in `delete` work
    // only on the array that `permitsOf` hands out, so that has to be the stored one.
    permitsOf(kind.server).unshift(permit)
  },
  edit: call => {
    const permit = namedPermit(kind, call)
    mustBe(call.user, permit.pd, 'CREATOR')
    if (!isApplicants(statusOf(permit.pd))) throw new Refusal('这张作业票已经提交，不能再修改')
    writeApplication(kind, permit, call)
  },
  delete: call => {
    const permit = namedPermit(kind, call)
    mustBe(call.user, permit.pd, 'CREATOR')
    // The limit is the status, not who holds the permit: 0 and negative statuses may be deleted, 1
    // and above may not.
    if (Number(permit.pd.APPLY_STATUS) >= 1) throw new Refusal('这张作业票正在审批，不能删除')
    permitsOf(kind.server).splice(permitsOf(kind.server).indexOf(permit), 1)
  },
})

/**
 * The gas and picture calls bring their full paths with them. The others are listed by short name
 * and prefixed at the end, so `edit` of a kind served as `hotwork` becomes `app/hotwork/edit`. A
 * later entry with the same name replaces an earlier one.
 */
const callsOf = (kind: Kind): Calls => ({
  ...gasCalls(kind),
  ...pictureCalls(kind),
  ...Object.fromEntries(Object.entries({
    ...applicationCalls(kind),
    ...Object.fromEntries(Object.entries(fieldRoles).flatMap(([word, role]) => [[role.list, list(kind)], [role.save, signOff(kind, word as FieldWord)]])),
    list: list(kind),
    countCheck: countCheck(kind),
    goAdd: () => ({ measuresList: blankMeasures(kind) }),
    goEdit: (call => {
      // Parts are stored under one name for every kind but sent under the name that the kind gives
      // them. A kind without parts sends none.
      const { parts, ...permit } = namedPermit(kind, call)
      return { ...permit, ...(kind.parts && { [kind.parts.list]: parts }) }
    }) satisfies Calls[string],
    editStatus: decide(kind),
    editAcceptStatus: decide(kind),
  } satisfies Calls).map(([name, act]) => [`app/${kind.server}/${name}`, act])),
})

export const calls: Calls = {
  ...permitSpaces,
  ...Object.assign({}, ...kinds.map(callsOf)),
  'app/eightwork/list': () => ({ varList: permitNumbers().map(CHECK_NO => ({ CHECK_NO })) }),
  /** Voids a permit, as the enterprise's server does on its own: with `kind`, `id` and the void `status`. */
  'demo/void': ({ fields }) => {
    const permit = permitOf(fields.kind ?? '', fields.id)
    // Only a void status is accepted, so this call cannot move a permit along its chain.
    if (!isVoid(Number(fields.status))) throw new Refusal('不是作废状态')
    permit.pd = { ...permit.pd, APPLY_STATUS: fields.status!, OPERATTIME: now() }
  },
}
export const openCalls = ['app/eightwork/list', 'demo/void', ...kinds.filter(({ checklist }) => checklist?.template === 'anonymous').map(({ server }) => `app/${server}/goAdd`)]
