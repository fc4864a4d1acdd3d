// The calls behind the app's frame: menu, badges, home screen, user, departments and the shared selectors.
import { version } from '../../package.json'
import { projectCode } from '../../src/common/settings'
import { permitKinds } from '../../src/components/session/permitKinds'
import { type Calls, Refusal } from '../http/call'
import { hazardCounts, inspectionFigures, latestHazards, openSurvey } from './counts'
import { libraryEntries, namedLists, wordLists, wordTree } from '../enterprise/dictionaries'
import { departments, departmentsWithin, departmentTree, people, peopleOf, type Person } from '../enterprise/people'
import { keepFile } from '../enterprise/files'
import { drawing } from '../enterprise/sampleFiles'
import { isOffDuty } from '../leave/record'
import { notices } from './notices'
import portrait from '../samples/portrait.svg?raw'
import { barred, signin } from './signin'

/**
 * The full set, in the order in which menuList returns it; a name in menusOf takes effect only if
 * it matches an entry here exactly.
 */
const everyMenu = ['安全承诺', ...permitKinds.map(({ entry }) => entry), '在线学习与考试', '设备设施管理']
/** Whoever isn't named here may open everything. */
const menusOf: Record<string, string[]> = {
  郑晓雯: ['动火作业管理', '受限空间作业管理', '临时用电作业管理', '在线学习与考试'],
  丁伟: [],
}
const commitments = ['公司级承诺公告', '车间级承诺公告', '班组级承诺公告']

/**
 * Returns all menus for every user and marks those he may open with hasMenu, instead of leaving
 * the others out. Only 安全承诺 has entries below it, and they share its flag.
 */
function menuList(user: Person) {
  // An empty list isn't nullish, so 丁伟 is granted nothing, while a name without an entry gets
  // everything.
  const granted = menusOf[user.NAME] ?? everyMenu
  return everyMenu.map(menu_NAME => ({
    menu_NAME, hasMenu: granted.includes(menu_NAME),
    subMenu: menu_NAME === '安全承诺' ? commitments.map(name => ({ menu_NAME: name, hasMenu: granted.includes(menu_NAME) })) : [],
  }))
}

/** Some calls name the user by his id alone. */
export function named(userId?: string): Person {
  // A missing or unknown id ends in a refusal, so callers always get a person back.
  const user = people.find(({ USER_ID }) => USER_ID === userId)
  if (!user) throw new Refusal('登录信息无效，请重新登录')
  // Finding the user isn't enough: a reason from `barred` is passed on with its message and its
  // result.
  const refusal = barred(user)
  if (refusal) throw new Refusal(refusal.msg, refusal.result)
  return user
}

/**
 * Stored once at start-up, so each request gets the same path. Users without an entry get an empty
 * text as their photo.
 */
const portraits: Record<string, string> = {
  周启明: keepFile(drawing('portrait', portrait)),
}

/**
 * HTML, with the version taken from package.json, the same value that getVersion reports.
 */
const updateNotice = `<p><b>${version} 版更新内容</b></p><ol><li>待整改隐患可以改派给其他部门</li><li>作业票流程图显示每一步的签字时间</li><li>照片上传中断后可以继续</li></ol>`

/**
 * Handlers that take `user` work for the signed-in person; those that call `named` look him up by
 * the USER_ID field. The supervisor's figures cover his department and all below it, for 林秀兰
 * dept-storage and dept-tanks; for anyone without ISSUPERVISE the list of departments is empty and
 * nobody is counted. The two spreads come first, so an equal key further down would replace
 * theirs.
 */
export const calls: Calls = {
  ...signin,
  ...notices,

  'app/main/index': ({ fields }) => ({ menuList: menuList(named(fields.USER_ID)) }),
  'app/offduty/isRest': ({ user }) => ({ ISREST: isOffDuty(user) }),
  'app/user/updatePushCid': ({ fields }) => void named(fields.USER_ID),
  'app/user/getUserPhoto': ({ user }) => ({ userPhoto: portraits[user.NAME] ? `FennoryFile${portraits[user.NAME]}` : '' }),
  'app/versionmanager/getVersion': () => ({ pd: { VERSION: version } }),
  'app/survey/goEdit': ({ user }) => ({ pd: { SURVEY_ID: openSurvey(user) } }),
  'kv-projectManage/projectDetails/findUpdate': ({ query }) =>
    (query.code === projectCode && query.type === 'APP' ? { pd: { UPLOAD_CONTENT: updateNotice } } : {}),
  'fhlog/add': () => {},

  'app/hidden/getCountByUserId': ({ user }) => ({ hidCount: hazardCounts(user) }),
  'app/hidden/getUserIndexData': ({ user }) => ({ pd: inspectionFigures({ user }) }),
  'app/hidden/getDeptIndexData': ({ user }) => ({ pd: inspectionFigures({ departments: [user.DEPARTMENT_ID] }) }),
  'app/hidden/getSuperviseDeptIndexData': ({ user }) =>
    ({ pd: inspectionFigures({ departments: user.ISSUPERVISE === '1' ? departmentsWithin(user.DEPARTMENT_ID) : [] }) }),
  'app/hidden/getHiddenByCorp': ({ user }) => ({ hiddenList: latestHazards(user) }),

  'app/sys/listTree': () => ({ zTreeNodes: JSON.stringify(departmentTree()) }),
  'app/sys/listUser': ({ fields }) => {
    // Tells an unknown department from an empty one: dept-project exists and returns an empty
    // list, while an unlisted id is refused.
    if (!departments.some(({ id }) => id === fields.DEPARTMENT_ID)) throw new Refusal('部门不存在')
    // Undefined equals no USER_ID, so without NOSELF the filter below drops nobody.
    const without = fields.NOSELF === '1' ? fields.LOGINUSERID : undefined
    return { userList: peopleOf(fields.DEPARTMENT_ID).filter(({ USER_ID }) => USER_ID !== without).map(({ USER_ID, NAME }) => ({ USER_ID, NAME })) }
  },
  'app/personnelmanagement/list': ({ user }) => ({
    varList: people.filter(person => person.CORPINFO_ID === user.CORPINFO_ID && !person.frozen).map(({ USER_ID, NAME }) => ({ USER_ID, NAME })),
  }),

  'dictionaries/getLevels': ({ fields }) => ({ list: wordLists[fields.DICTIONARIES_ID ?? ''] ?? [] }),
  'dictionaries/listAllDictToParId': ({ fields }) => ({ zTreeNodes: JSON.stringify(wordTree(fields.parentId ?? '')) }),
  'app/eightwork/getInfo': ({ fields }) => {
    // `||` also covers an empty text, on which JSON.parse would throw.
    const names = JSON.parse(fields.vectors || '[]') as string[]
    // The reply has one key for each name asked for; an unknown name gets an empty list instead of
    // an error.
    return Object.fromEntries(names.map(name => [name, (namedLists[name] ?? []).map(NAME => ({ NAME }))]))
  },
  'app/hiddenLibrary/list': ({ fields }) => ({ varList: libraryEntries(fields.RISK_UNIT_NAME, fields.HIDDEN_PART) }),
}

/**
 * The handlers above that are listed here, and the one that deletes a notice, work from `fields`
 * or `query` alone and don't read `user`.
 */
export const openCalls = [
  'admin/check', 'app/main/index', 'app/user/updatePushCid', 'app/notice/delete',
  'app/eightwork/getInfo', 'app/hiddenLibrary/list', 'kv-projectManage/projectDetails/findUpdate',
]
