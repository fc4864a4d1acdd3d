// What confined-space permits need beside the permit itself: the gases to be measured.
import { type Calls, newId, Refusal } from '../http/call'
import { permitOf } from './store'

function keepNames({ fields, user }: Parameters<Calls[string]>[0]) {
  const permit = permitOf('confinedspace', fields.CONFINEDSPACE_ID)
  if (permit.pd.ANALYZE_USER_ID !== user.USER_ID) throw new Refusal('您不是这张作业票的分析人')
  const names = [1, 2, 3, 4].flatMap(place => [`GAS_NAME${place}`, `GAS_STANDARD${place}`])
  permit.gasNames = {
    CONFINEDSPACEGASWH_ID: permit.gasNames.CONFINEDSPACEGASWH_ID ?? newId(), CONFINEDSPACE_ID: permit.pd.CONFINEDSPACE_ID!,
    ...Object.fromEntries(names.map(name => [name, fields[name] ?? ''])),
  }
}

export const permitSpaces: Calls = {
  'app/confinedspacegaswh/goEdit': ({ fields }) => {
    const { gasNames } = permitOf('confinedspace', fields.CONFINEDSPACE_ID)
    return Object.keys(gasNames).length ? { pd: { CONFINEDSPACEGASWH_ID: 'sample', CONFINEDSPACE_ID: fields.CONFINEDSPACE_ID, ...gasNames } } : {}
  },
  // One record a permit, whichever of the two is called.
  'app/confinedspacegaswh/add': keepNames,
  'app/confinedspacegaswh/edit': keepNames,
}
