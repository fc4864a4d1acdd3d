// The items of a part while the inspector judges them. Results stay on the page until they are saved, hazards don't.
import { store } from '@/common/tool'
import { useWholeList } from '@/components/lists/wholeList'
import { useUnsavedChanges } from '@/components/saving/useUnsavedChanges'
import { useRemoval } from '@/components/saving/useRemoval'
import { dialog } from '@/kit/feedback'
import { useServer } from '@/kit/request'
import { type CheckItem, FAILED, resultOf, type SavedItem, withResults } from './checkItems'

export function useCheckItems(part: { LISTMANAGER_ID?: string, IDENTIFICATIONPARTS_ID?: string }) {
  const { post } = useServer()
  const department = { DEPARTMENT_ID: store.loginUser?.DEPARTMENT_ID }
  const remove = useRemoval()

  async function load() {
    const { varList = [], records } = await post<{ varList: CheckItem[], records: SavedItem[] }>(
      'app/listmanager/goCheck', { ...part, USER_NAME: store.loginUser?.NAME, ...department }, { loading: '请稍候' })
    return withResults(varList, records)
  }
  const items = useWholeList<CheckItem>(load)
  void items.getQuery()
  useUnsavedChanges(() => (items.state === 'shown' ? items.rows.map(resultOf) : undefined))

  function setResult(item: CheckItem, result: number, hazardId = '') {
    item.ISNORMAL = result
    item.HIDDEN_ID = hazardId
  }

  const isHeld = async (hazardId: string) => (await load()).some(({ HIDDEN_ID }) => HIDDEN_ID === hazardId)

  /** Gives a failed item another result: its hazard goes first. */
  async function dropHazard(item: CheckItem, result: number) {
    if (!await dialog.ask({ title: '提示', message: '确定删除隐患信息吗？' })) return
    const HIDDEN_ID = item.HIDDEN_ID ?? ''
    await remove(HIDDEN_ID, { path: 'app/hidden/delete', fields: { HIDDEN_ID, ...department }, options: { refused: '系统错误' } }, () => isHeld(HIDDEN_ID))
    setResult(item, result)
  }

  /** Fails the items whose hazards the server has, though no answer said so. The other results stay as they are here. */
  async function findHazards() {
    for (const { LISTCHECKITEM_ID, HIDDEN_ID } of await load()) {
      const item = items.rows.find(row => row.LISTCHECKITEM_ID === LISTCHECKITEM_ID)
      if (item && HIDDEN_ID && !item.HIDDEN_ID) setResult(item, FAILED, HIDDEN_ID)
    }
  }

  return { items, setResult, dropHazard, findHazards }
}
