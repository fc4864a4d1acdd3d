// The signed-in user's session: the menus that the server grants, and signing out.
import { clearUser, store, type User } from '@/common/tool'
import type { Page } from '@/kit/pages'
import { keepSecret } from '@/kit/phone/secrets'
import { read, remove } from '@/kit/phone/storage'
import type { CallOptions, Server } from '@/kit/request'
import { permitKinds } from './permitKinds'

interface MenuRow { menu_NAME: string, hasMenu: boolean, subMenu?: MenuRow[] }

const menus: Record<string, string[]> = {
  安全承诺: ['commitment'],
  在线学习与考试: ['education'],
  设备设施管理: ['speEquip'],
  ...Object.fromEntries(permitKinds.map(({ entry, key }) => [entry, ['eightWork', key]])),
}
const commitmentMenus: Record<string, string> = {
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
export async function loadPermissions({ post }: Server, options: CallOptions) {
  const { menuList = [] } = await post<{ menuList: MenuRow[] }>('app/main/index', { USER_ID: store.loginUserId }, { identity: false, loading: '请稍候', ...options })
  store.premission = permissionsOf(menuList)
}

export async function signOut() {
  clearUser()
  await remove('USER')
}

/** A damaged record of the user is worth nothing: the phone forgets all that it has kept of him, and he signs in anew. */
export async function checkStoredUser(page: Page) {
  if ((await read<User>('USER'))?.USER_ID) return
  await signOut()
  await Promise.all([remove('remember'), remove('previousSetLogDate'), keepSecret('remember', '')])
  page.restart('/pages/login/home')
}
