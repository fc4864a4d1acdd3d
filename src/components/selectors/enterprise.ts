// What the whole enterprise offers to choose from: its confined spaces and its people.
import { post } from '@/kit/request'
import type { Option } from '../forms/form'

const asked = () => ({ query: { tm: Date.now() }, loading: '请稍候' })

/** The confined spaces of the register. */
export async function spaces(): Promise<Option[]> {
  const { varList = [] } = await post<{ varList: { LIMITSPACE_ID: string, NAME: string }[] }>('app/limitspace/listAllSpace', {}, asked())
  return varList.map(({ LIMITSPACE_ID: id, NAME: name }) => ({ id, name }))
}

/** Everybody of the enterprise. The names stand under `USERNAME` here. */
export async function everybody(): Promise<Option[]> {
  const { userList = [] } = await post<{ userList: { USER_ID: string, USERNAME: string }[] }>('app/user/listUserByCorp', {}, asked())
  return userList.map(({ USER_ID: id, USERNAME: name }) => ({ id, name }))
}
