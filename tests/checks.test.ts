// The results of a check: what the app sends of them, and how the demo server carries a check to its end.
import { expect, test } from 'vitest'
import { type CheckItem, savedFields, withResults } from '@/pages/application/hidden-trouble-investigation/hidden-trouble-app/pieces/checkItems'
import { calls } from '../server/calls'
import { account, type Reply } from './server/demo'

const item = (id: string, more: Partial<CheckItem> = {}): CheckItem =>
  ({ LISTCHECKITEM_ID: id, RECORDITEM_ID: `record-${id}`, RISK_DESCR: '', CHECK_CONTENT: '', LISTMANAGER_ID: 'list', ...more })

test('saved results are taken up, and only judged or blocked items are sent', () => {
  const items = withResults(
    [item('passed', { ISNORMAL: '0' }), item('failed'), item('open'), item('blocked', { HASHIDDEN: '1' }), item('no-result', { ISNORMAL: '' })],
    [
      { LISTCHECKITEM_ID: 'failed', RECORDITEM_ID: 'older', ISNORMAL: 2 },
      { LISTCHECKITEM_ID: 'failed', RECORDITEM_ID: 'newer', ISNORMAL: '1', HIDDEN_ID: 'hazard' },
    ],
  )
  expect(savedFields(items)).toEqual({
    ITEMS: [
      { LISTCHECKITEM_ID: 'passed', ISNORMAL: 0, RECORDITEM_ID: 'record-passed' },
      { LISTCHECKITEM_ID: 'failed', ISNORMAL: 1, RECORDITEM_ID: 'newer' },
      { LISTCHECKITEM_ID: 'blocked', ISNORMAL: undefined, RECORDITEM_ID: 'record-blocked' },
    ],
    IDS: 'hazard',
  })
})

const as = (number: number, path: string, fields: Record<string, string> = {}): Reply =>
  calls[`app/${path}`]!({ fields, query: {}, files: {}, user: account(number) }) ?? {}

test('the server keeps one record of a check, finishes it only when complete, and sends its hazards on their way', () => {
  const list = { LISTMANAGER_ID: 'checklist-electric' }
  const part = { ...list, IDENTIFICATIONPARTS_ID: 'part-switch-room' }
  const items = () => {
    const { varList, records } = as(14, 'listmanager/goCheck', part)
    return withResults(varList as CheckItem[], records as CheckItem[])
  }
  const save = (results: object[]) => as(14, 'checkrecord/add', { ...list, ITEMS: JSON.stringify(results), LONGITUDE: '118.79', LATITUDE: '32.07' })
  const progress = () => as(14, 'listmanager/getRisk', list)
  const finish = () => as(14, 'checkrecord/finish', {
    CHECKRECORD_ID: progress().CHECKRECORD_ID, CHECK_TIME: '2026-05-01 09:00:00', OTHER: JSON.stringify([{ USER_ID: account(14).USER_ID }]),
  })
  const [first, second, third] = items().map(({ RECORDITEM_ID }) => RECORDITEM_ID)

  expect(() => as(2, 'listmanager/goCheck', part)).toThrow('仅允许检查本人清单')
  expect(() => save([{ RECORDITEM_ID: first, ISNORMAL: 1 }])).toThrow('不合格项没有登记隐患')
  save([{ RECORDITEM_ID: first, ISNORMAL: 0 }])
  const { HIDDEN_ID } = as(14, 'hidden/add', {
    SOURCE: '2', ...list, RECORDITEM_ID: first!, RISKITEM_ID: 'item-switch-room-1', HIDDENDESCR: '柜门未锁', HIDDENPART: '配电室', HIDDENLEVEL: 'hiddenLevel0001', HIDDENTYPE: 'a',
    RECTIFICATIONTYPE: '2', RECTIFICATIONOR: account(7).USER_ID, RECTIFICATIONDEADLINE: '2099-01-01',
  }).pd
  expect(items()[0]).toMatchObject({ ISNORMAL: '1', HIDDEN_ID })

  const { CHECKRECORD_ID } = progress()
  save([{ RECORDITEM_ID: second, ISNORMAL: 0 }])
  expect(progress()).toMatchObject({ CHECKRECORD_ID, checkmap: { 'part-switch-room': 2 } })
  expect(finish).toThrow('清单未全部检查')

  save([{ RECORDITEM_ID: third, ISNORMAL: 2 }])
  finish()
  expect(as(14, 'hidden/goEdit', { HIDDEN_ID }).pd.STATE).toBe('1')
  expect(as(14, 'checkrecord/goEdit', { CHECKRECORD_ID }).varList.map(({ ISNORMAL }: CheckItem) => ISNORMAL)).toEqual(['1', '0', '2'])
  expect(progress()).toMatchObject({ CHECKRECORD_ID: '', checkmap: { 'part-switch-room': 0 } })
  expect(items()[0]).toMatchObject({ HASHIDDEN: 1 })
})
