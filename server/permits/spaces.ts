// What confined-space permits need beside the permit itself: the registry of spaces, and the gases to be measured.
import { type Calls, newId, Refusal } from '../http/call'
import { permitOf } from './store'

const spaces = [['space-1', 'R-102 反应釜'], ['space-2', '污水处理调节池'], ['space-3', 'V-201 甲醇储罐'], ['space-4', '循环水地下阀井']]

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
  'app/limitspace/listAllSpace': () => ({ varList: spaces.map(([LIMITSPACE_ID, NAME]) => ({ LIMITSPACE_ID, NAME })) }),
  'app/confinedspacegaswh/goEdit': ({ fields }) => {
    const { gasNames } = permitOf('confinedspace', fields.CONFINEDSPACE_ID)
    return Object.keys(gasNames).length ? { pd: { CONFINEDSPACEGASWH_ID: 'sample', CONFINEDSPACE_ID: fields.CONFINEDSPACE_ID, ...gasNames } } : {}
  },
  // One record a permit, whichever of the two is called.
  'app/confinedspacegaswh/add': keepNames,
  'app/confinedspacegaswh/edit': keepNames,
}
