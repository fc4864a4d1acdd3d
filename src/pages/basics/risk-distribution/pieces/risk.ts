// Risk points: parts of the enterprise's risk units, with a grade each.
import type { Server } from '@/kit/request'

export const grades = [
  { id: 'levelA', name: '重大风险', letter: 'A' }, { id: 'levelB', name: '较大风险', letter: 'B' },
  { id: 'levelC', name: '一般风险', letter: 'C' }, { id: 'levelD', name: '低风险', letter: 'D' },
] as const
export const gradeOf = (level?: string) => grades.find(({ id }) => id === level)

export const detail = '/pages/basics/risk-distribution/risk-distribution-detail'

/** The server may filter by whatever arrives, so each list names its fields exactly; the search text goes last. */
export async function listRisks<T>({ post }: Server, fields: object, search: object, identity: boolean): Promise<T[]> {
  const { varList = [] } = await post<{ varList: T[] }>('app/riskpoint/list', { ...fields, tm: Date.now(), ...search }, {
    identity, query: { showCount: -1, currentPage: 1 }, loading: '加载中...',
  })
  return varList
}
