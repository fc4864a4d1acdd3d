// The sample enterprise: its departments and the people who work there.
export type Flag = '0' | '1'

/** A user as the server keeps him; its fields in capitals are the signed-in user record. */
export interface Person {
  /**
   * Unique across all enterprises, because some lookups use it without CORPINFO_ID.
   */
  USER_ID: string
  CORPINFO_ID: string
  DEPARTMENT_ID: string
  /**
   * Name and level are copied from the department when the person is built, so a later change to
   * the department doesn't reach them.
   */
  DEPARTMENT_NAME: string
  DEPARTMENT_LEVEL: string
  /** Display name. */
  NAME: string
  /** Mobile number, with which the user signs in. */
  USERNAME: string
  POST_NAME: string
  /**
   * Flags are text, and "0" is truthy in a condition: compare them with "1".
   */
  ISMAIN: Flag
  ISSUPERVISE: Flag
  ISLEADER: Flag
  ISREST: Flag
  PROVINCE: string
  /**
   * Frozen people drop out of the lists to choose from, but personOf still finds them.
   */
  frozen: boolean
}

/**
 * `parent` is the id of the department above, empty for the top one. `level` is written by hand
 * and isn't checked against the depth.
 */
interface Department { id: string, name: string, parent: string, level: number }
interface DepartmentNode { id: string, name: string, children?: DepartmentNode[] }

/**
 * Serves both as the key of the open enterprise below and as the default for each sample person.
 */
export const corpinfoId = 'corp-chengwan'
export const enterprises: Record<string, { name: string, state: 'open' | 'disabled' | 'maintenance' }> = {
  [corpinfoId]: { name: '澄湾精细化工有限公司', state: 'open' },
  'corp-lanting': { name: '岚汀助剂厂', state: 'disabled' },
  'corp-yunzhi': { name: '云沚新材料有限公司', state: 'maintenance' },
}

/**
 * A flat list from which the tree is derived; siblings appear in the order they have here. Parents
 * must not form a circle, or departmentsWithin would recurse without end.
 */
export const departments: Department[] = [
  { id: 'dept-company', name: '澄湾精细化工', parent: '', level: 1 },
  { id: 'dept-safety', name: '安全环保部', parent: 'dept-company', level: 2 },
  { id: 'dept-fire', name: '消防气防站', parent: 'dept-safety', level: 3 },
  { id: 'dept-production', name: '生产技术部', parent: 'dept-company', level: 2 },
  { id: 'dept-laboratory', name: '分析室', parent: 'dept-production', level: 3 },
  { id: 'dept-power', name: '设备动力部', parent: 'dept-company', level: 2 },
  { id: 'dept-electric', name: '电气班', parent: 'dept-power', level: 3 },
  { id: 'dept-synthesis', name: '合成车间', parent: 'dept-company', level: 2 },
  { id: 'dept-synthesis-a', name: '合成甲班', parent: 'dept-synthesis', level: 3 },
  { id: 'dept-synthesis-b', name: '合成乙班', parent: 'dept-synthesis', level: 3 },
  { id: 'dept-storage', name: '储运车间', parent: 'dept-company', level: 2 },
  { id: 'dept-tanks', name: '罐区班', parent: 'dept-storage', level: 3 },
  // Nobody works here yet: a person picker finds an empty list.
  { id: 'dept-project', name: '扩建项目组', parent: 'dept-company', level: 2 },
]

/**
 * What a sample person may have different from the defaults; the other fields follow from the
 * arguments of `person`.
 */
type Rights = Partial<Pick<Person, 'ISMAIN' | 'ISSUPERVISE' | 'ISLEADER' | 'ISREST' | 'frozen' | 'CORPINFO_ID'>>

/**
 * Builds a person from a running number: 7 gives "user-07" and the mobile number 13800000007.
 * Numbers must be unique and have at most two digits, since a third would make the mobile number
 * too long.
 */
function person(number: number, NAME: string, departmentId: string, POST_NAME: string, rights: Rights = {}): Person {
  // An id that isn't in the list is allowed: the people of the two other enterprises have such
  // departments and get the name 办公室 and level "1".
  const department = departments.find(({ id }) => id === departmentId)
  const two = String(number).padStart(2, '0')
  // The rights are spread last so that they override the defaults, including the enterprise.
  return {
    USER_ID: `user-${two}`, CORPINFO_ID: corpinfoId, NAME, USERNAME: `138000000${two}`, POST_NAME,
    DEPARTMENT_ID: departmentId, DEPARTMENT_NAME: department?.name ?? '办公室', DEPARTMENT_LEVEL: String(department?.level ?? 1),
    ISMAIN: '0', ISSUPERVISE: '0', ISLEADER: '0', ISREST: '0', PROVINCE: '江苏', frozen: false,
    ...rights,
  }
}

/**
 * The frame calls pick menus and the portrait by NAME, so renaming someone here changes what he
 * sees there.
 */
export const people: Person[] = [
  person(1, '周启明', 'dept-safety', '安全总监', { ISMAIN: '1', ISSUPERVISE: '1', ISLEADER: '1' }),
  person(2, '陈大勇', 'dept-synthesis-a', '操作工'),
  person(3, '李国强', 'dept-synthesis-a', '班长'),
  person(4, '王建平', 'dept-synthesis', '车间主任', { ISLEADER: '1' }),
  person(5, '赵静怡', 'dept-safety', '安全管理员'),
  person(6, '孙立诚', 'dept-production', '生产审批人', { ISLEADER: '1' }),
  person(7, '吴海峰', 'dept-power', '设备动力审批人', { ISLEADER: '1' }),
  person(8, '郑晓雯', 'dept-laboratory', '气体分析人'),
  person(9, '何志远', 'dept-fire', '作业监护人'),
  person(10, '沈博文', 'dept-company', '总经理', { ISLEADER: '1' }),
  person(11, '林秀兰', 'dept-storage', '车间主任、监管人', { ISSUPERVISE: '1', ISLEADER: '1' }),
  person(12, '马永刚', 'dept-synthesis-b', '操作工（离岗中）', { ISREST: '1' }),
  person(13, '谢文静', 'dept-synthesis-b', '操作工（安全承诺未签署）'),
  person(14, '高磊', 'dept-electric', '电工'),
  person(15, '丁伟', 'dept-tanks', '装卸工'),
  person(16, '罗成', 'dept-tanks', '装卸工（账号已冻结）', { frozen: true }),
  person(17, '许莉', 'dept-lanting', '厂长（企业已停用）', { CORPINFO_ID: 'corp-lanting' }),
  person(18, '方涛', 'dept-yunzhi', '安全员（企业维护停用）', { CORPINFO_ID: 'corp-yunzhi' }),
]

/**
 * Both ids must match: user-17 is found only together with corp-lanting. A missing id counts as
 * empty text and finds nobody.
 */
export const personOf = (corpinfoId = '', userId = ''): Person | undefined =>
  people.find(person => person.USER_ID === userId && person.CORPINFO_ID === corpinfoId)

/** Those who can be chosen from a department: its own people, not those of the departments below it. */
export const peopleOf = (departmentId = ''): Person[] =>
  people.filter(person => person.DEPARTMENT_ID === departmentId && !person.frozen)

/** A department with all those below it, as ids. */
export const departmentsWithin = (id: string): string[] =>
  [id, ...departments.filter(({ parent }) => parent === id).flatMap(child => departmentsWithin(child.id))]

/**
 * Collects the children of one parent and calls itself for each of them. Without an argument it
 * starts at the top, whose parent is empty; "dept-synthesis" would give its two shifts.
 */
export function departmentTree(parent = ''): DepartmentNode[] {
  return departments.filter(department => department.parent === parent).map(({ id, name }) => {
    const children = departmentTree(id)
    // A department with none below it has no `children` key at all, rather than an empty list.
    return children.length ? { id, name, children } : { id, name }
  })
}
