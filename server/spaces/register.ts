// The register of the enterprise's confined spaces: how dangerous each one is, and who answers for it.
import { dictionaries } from '../../src/common/settings'
import { wordLists } from '../enterprise/dictionaries'
import { people } from '../enterprise/people'
import { type Calls, newId, now, Refusal } from '../http/call'

const spaceFields = [
  'NUMBER', 'NAME', 'LIMITSPACETYPE', 'POSITIONSCOPE', 'PRIMARYHAZARD', 'RISKGRADE', 'MAXPERSON', 'HASINSTRUCTOR', 'DESCR', 'INFORMANT', 'PRINCIPAL', 'COMPILETIME',
] as const
type Space = Record<(typeof spaceFields)[number] | 'LIMITSPACE_ID', string>

export const nameOf = (id = '') => people.find(({ USER_ID }) => USER_ID === id)?.NAME ?? ''

/** Permits name these ids. */
const sample = (place: number, NUMBER: string, NAME: string, type: number, grade: number, informant: string, more: Partial<Space>): Space => ({
  LIMITSPACE_ID: `space-${place}`, NUMBER, NAME, LIMITSPACETYPE: `spaceType000${type}`, RISKGRADE: `riskGrade000${grade}`, POSITIONSCOPE: '', PRIMARYHAZARD: '',
  MAXPERSON: '2', HASINSTRUCTOR: '1', DESCR: '进入前隔离、置换并检测', INFORMANT: informant, PRINCIPAL: 'user-04', COMPILETIME: now().slice(0, 10), ...more,
})
const register: Space[] = [
  sample(1, 'SX-01-001', 'R-102 反应釜', 1, 1, 'user-01', { POSITIONSCOPE: '合成车间二层，容积 12 m³', PRIMARYHAZARD: '甲苯蒸气、缺氧、机械伤害' }),
  sample(2, 'SX-02-001', '污水处理调节池', 2, 2, 'user-01', { POSITIONSCOPE: '污水站东侧，深 4.5 m', PRIMARYHAZARD: '硫化氢中毒、淹溺、缺氧', MAXPERSON: '3', PRINCIPAL: 'user-11' }),
  sample(3, 'SX-03-001', 'V-201 甲醇储罐', 1, 1, 'user-04', { POSITIONSCOPE: '甲醇罐区，容积 500 m³', PRIMARYHAZARD: '甲醇中毒、火灾爆炸、缺氧', MAXPERSON: '4', PRINCIPAL: 'user-11' }),
  sample(4, 'SX-02-002', '循环水地下阀井', 2, 3, 'user-04', { POSITIONSCOPE: '循环水泵房南侧，深 2.8 m', PRIMARYHAZARD: '缺氧、坠落', MAXPERSON: '1', HASINSTRUCTOR: '0', PRINCIPAL: 'user-07' }),
]

const wordOf = (list: string, code: string) => wordLists[list]?.find(({ BIANMA }) => BIANMA === code)?.NAME ?? ''
const shown = (space: Space) => ({
  ...space, LIMITSPACETYPENAME: wordOf(dictionaries.confinedSpaceType, space.LIMITSPACETYPE), RISKGRADENAME: wordOf(dictionaries.riskGrade, space.RISKGRADE),
  INFORMANTNAME: nameOf(space.INFORMANT), PRINCIPALNAME: nameOf(space.PRINCIPAL),
})

export function spaceOf(id = ''): Space {
  const space = register.find(({ LIMITSPACE_ID }) => LIMITSPACE_ID === id)
  if (!space) throw new Refusal('台账中没有这个受限空间')
  return space
}

function written(fields: Record<string, string>) {
  const own = Object.fromEntries(spaceFields.map(name => [name, fields[name] ?? ''])) as Omit<Space, 'LIMITSPACE_ID'>
  if (Object.values(own).includes('') || !/^[1-9]\d*$/.test(own.MAXPERSON)) throw new Refusal('受限空间信息不完整')
  return own
}

export const registerCalls: Calls = {
  'app/limitspace/list': ({ fields }) => ({
    page: { totalPage: 1 }, varList: register.filter(({ NUMBER, NAME }) => `${NUMBER} ${NAME}`.includes((fields.KEYWORDS ?? '').trim())).map(shown),
  }),
  'app/limitspace/listAllSpace': () => ({ varList: register.map(({ LIMITSPACE_ID, NAME }) => ({ LIMITSPACE_ID, NAME })) }),
  'app/limitspace/goEdit': ({ fields }) => ({ pd: shown(spaceOf(fields.LIMITSPACE_ID)) }),
  'app/limitspace/add': ({ fields }) => void register.unshift({ LIMITSPACE_ID: newId(), ...written(fields) }),
  'app/limitspace/edit'({ fields, user }) {
    const space = spaceOf(fields.LIMITSPACE_ID)
    if (space.INFORMANT !== user.USER_ID) throw new Refusal('只有填报人可以修改')
    Object.assign(space, written(fields))
  },
  // The names stand under `USERNAME` here.
  'app/user/listUserByCorp': ({ user }) => ({
    userList: people.filter(person => person.CORPINFO_ID === user.CORPINFO_ID && !person.frozen).map(({ USER_ID, NAME }) => ({ USER_ID, USERNAME: NAME })),
  }),
}
