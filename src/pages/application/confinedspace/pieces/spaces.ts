// The confined spaces of the enterprise's registry, to choose from.
import { post } from '@/kit/request'

export async function spaces() {
  const { varList = [] } = await post<{ varList: { LIMITSPACE_ID: string, NAME: string }[] }>(
    'app/limitspace/listAllSpace', {}, { query: { tm: Date.now() }, loading: '请稍候' })
  return varList.map(({ LIMITSPACE_ID: id, NAME: name }) => ({ id, name }))
}
