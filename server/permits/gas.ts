// The gas analyses of a permit. The permit itself carries the time of the latest one.
import { missing } from '../../src/components/forms/form'
import type { Kind } from '../../src/permits/kind'
import { gasIdField, idField } from '../../src/permits/record'
import { type Calls, newId, Refusal } from '../http/call'
import { mustBe, namedPermit, permitsOf, pick, type StoredPermit } from './store'

function noteLatest(permit: StoredPermit) {
  // Must run after every change to `gasList`, since the lists read the time from `pd`. Analyses of
  // 09:10 and 09:40 on one day give 09:40; deleting the later one brings back 09:10.
  permit.pd = { ...permit.pd, ANALYZE_TIME: permit.gasList.map(({ ANALYZE_TIME = '' }) => ANALYZE_TIME).sort().at(-1) ?? '' }
}

export function gasCalls(kind: Kind): Calls {
  const { gas } = kind
  // A kind without gas analyses gets no such calls at all.
  if (!gas) return {}
  const id = gasIdField(kind)
  return {
    [`app/${kind.server}/gas/list`]: call => ({ varList: namedPermit(kind, call).gasList }),
    [`app/${kind.server}/gas/save`]: call => {
      const permit = namedPermit(kind, call)
      mustBe(call.user, permit.pd, 'ANALYZE_USER_ID')
      // Which fields are required depends on the gases that this permit measures, so the checks
      // are built for each call. Only the first fault is reported.
      const [fault] = missing(call.fields, gas.checks(permit.gasNames))
      if (fault) throw new Refusal(fault.message)
      const fields = gas.rows(permit.gasNames).flatMap(row => ('field' in row ? [row.field] : []))
      permit.gasList.push({ ...pick(call.fields, fields), [id]: newId(), [idField(kind)]: permit.pd[idField(kind)]!, ANALYZE_USER: call.user.NAME })
      noteLatest(permit)
    },
    [`app/${kind.server}/gas/delete`]: ({ fields, user }) => {
      // The call carries the id of the analysis, not of the permit, so the owner is looked up
      // first and then checked against the user.
      const permit = permitsOf(kind.server).find(({ gasList }) => gasList.some(record => record[id] === fields[id]))
      if (!permit) throw new Refusal('记录不存在，可能已被删除')
      mustBe(user, permit.pd, 'ANALYZE_USER_ID')
      permit.gasList = permit.gasList.filter(record => record[id] !== fields[id])
      noteLatest(permit)
    },
  }
}
