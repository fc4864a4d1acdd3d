// The hazard types of the user's province, as a tree.
import { dictionaries, store } from '@/common/tool'
import { useServer } from '@/kit/request'
import { textOf } from '../forms/form'
import { readTree, type TreeNode } from '../trees/tree'

export function useHazardTypes() {
  const { post } = useServer()
  let tree: TreeNode[] | undefined

  return async function types(): Promise<TreeNode[]> {
    if (tree) return tree
    const options = { loading: '请稍候' }
    const { list = [] } = await post<{ list: { DICTIONARIES_ID: string, BIANMA?: string }[] }>('dictionaries/getLevels', { DICTIONARIES_ID: dictionaries.hazardType }, options)
    const branch = list.find(({ BIANMA }) => BIANMA && textOf(BIANMA).includes(store.loginUser?.PROVINCE ?? ''))
    if (!branch) return []
    const { zTreeNodes } = await post<{ zTreeNodes: string }>('dictionaries/listAllDictToParId', { parentId: branch.DICTIONARIES_ID }, options)
    return tree = readTree(zTreeNodes)
  }
}
