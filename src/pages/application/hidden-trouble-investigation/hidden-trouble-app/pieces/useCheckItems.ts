// The items of a part while the inspector judges them. Results stay on the page until they are saved, hazards don't.
import { ref } from 'vue'
import { store } from '@/common/tool'
import { useWholeList } from '@/components/lists/wholeList'
import { dialog } from '@/kit/feedback'
import { useServer } from '@/kit/request'
import { type CheckItem, type SavedItem, withResults } from './checkItems'

export function useCheckItems(part: { LISTMANAGER_ID?: string, IDENTIFICATIONPARTS_ID?: string }) {
  const { post } = useServer()
  const department = { DEPARTMENT_ID: store.loginUser?.DEPARTMENT_ID }
  /** A result has been chosen that isn't saved yet. */
  const isChanged = ref(false)
  /** Items whose hazard was to be deleted, without an answer: it may be gone already. */
  const unclear = new Set<string>()

  async function load() {
    const { varList = [], records } = await post<{ varList: CheckItem[], records: SavedItem[] }>(
      'app/listmanager/goCheck', { ...part, USER_NAME: store.loginUser?.NAME, ...department }, { loading: '请稍候' })
    return withResults(varList, records)
  }
  const items = useWholeList<CheckItem>(load)
  void items.getQuery()

  function setResult(item: CheckItem, result: number, hazardId = '') {
    item.ISNORMAL = result
    item.HIDDEN_ID = hazardId
    isChanged.value = true
  }

  const isHeld = async (hazardId: CheckItem['HIDDEN_ID']) => (await load()).some(({ HIDDEN_ID }) => HIDDEN_ID === hazardId)

  /** Gives a failed item another result: its hazard goes first. */
  async function dropHazard(item: CheckItem, result: number) {
    if (!await dialog.ask({ title: '提示', message: '确定删除隐患信息吗？' })) return
    if (!unclear.has(item.LISTCHECKITEM_ID) || await isHeld(item.HIDDEN_ID)) {
      unclear.add(item.LISTCHECKITEM_ID)
      await post('app/hidden/delete', { HIDDEN_ID: item.HIDDEN_ID, ...department }, { loading: '请稍候', refused: '系统错误' })
    }
    unclear.delete(item.LISTCHECKITEM_ID)
    setResult(item, result)
  }

  return { items, isChanged, setResult, dropHazard }
}
