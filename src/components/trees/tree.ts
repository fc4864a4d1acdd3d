// Trees as the server sends them: departments and hazard types.
import { type Page, usePage } from '@/kit/pages'
import { type Fields, useServer } from '@/kit/request'

export interface TreeNode { id: string, name: string, children?: TreeNode[] }

interface SentNode { id: string, name: string, children?: SentNode[], nodes?: SentNode[] }

/** Reads the JSON text of a tree; its child lists stand under `children` or `nodes`. */
export function readTree(zTreeNodes = '[]'): TreeNode[] {
  const clean = (sent: SentNode[]): TreeNode[] =>
    sent.map(({ id, name, children, nodes }) => ({ id, name, children: clean(children || nodes || []) }))
  return clean(JSON.parse(zTreeNodes) as SentNode[])
}

const trees = new WeakMap<Page, () => Promise<TreeNode[]>>()

/** The enterprise's departments, asked once a page, when one is first to be chosen; the page itself may say for whom. */
export function useDepartments(fields?: Fields): () => Promise<TreeNode[]> {
  const page = usePage()
  const { post } = useServer()
  let asked: Promise<TreeNode[]> | undefined

  function departments() {
    asked ??= post<{ zTreeNodes: string }>('app/sys/listTree', fields, { loading: '请稍候' }).then(reply => readTree(reply.zTreeNodes))
    asked.catch(() => { asked = undefined })
    return asked
  }
  if (!trees.has(page)) trees.set(page, departments)
  return trees.get(page)!
}
