// The signed-in user's session: the menus that the server grants, and signing out.
import { clearUser, type PermissionKey, store } from '@/common/tool'
import { remove } from '@/kit/phone/storage'
import type { useServer, CallOptions } from '@/kit/request'

interface MenuRow { menu_NAME: string, hasMenu: boolean, subMenu?: MenuRow[] }

const menus: Record<string, PermissionKey[]> = {
  安全承诺: ['commitment'],
  受限空间作业管理: ['eightWork', 'confinedspace'],
  动火作业管理: ['eightWork', 'hotwork'],
  高处作业管理: ['eightWork', 'high-work'],
  吊装作业管理: ['eightWork', 'hoisting'],
  盲板抽堵作业管理: ['eightWork', 'blind-board'],
  动土作业管理: ['eightWork', 'break-ground'],
  临时用电作业管理: ['eightWork', 'electricity'],
  断路作业管理: ['eightWork', 'open-circuit'],
  在线学习与考试: ['education'],
  设备设施管理: ['speEquip'],
}
const commitmentMenus: Record<string, PermissionKey> = {
  公司级承诺公告: 'commitment-company',
  车间级承诺公告: 'commitment-workshop',
  班组级承诺公告: 'commitment-team',
}

export function permissionsOf(menuList: MenuRow[]): typeof store.premission {
  const granted = menuList.filter(row => row.hasMenu)
  const keys = [
    ...granted.flatMap(row => menus[row.menu_NAME] ?? []),
    ...granted.filter(row => row.menu_NAME === '安全承诺')
      .flatMap(row => (row.subMenu ?? []).filter(sub => sub.hasMenu).map(sub => commitmentMenus[sub.menu_NAME])),
  ]
  return Object.fromEntries(keys.filter(key => key !== undefined).map(key => [key, true]))
}

/** Asks which menus the user may open, and keeps them in the sign-in store. */
export async function loadPermissions({ post }: ReturnType<typeof useServer>, options: CallOptions) {
  const { menuList = [] } = await post<{ menuList: MenuRow[] }>('app/main/index', { USER_ID: store.loginUserId }, { identity: false, loading: '请稍候', ...options })
  store.premission = permissionsOf(menuList)
}

export async function signOut() {
  clearUser()
  await remove('USER')
}
