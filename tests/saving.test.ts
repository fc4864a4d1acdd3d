// @vitest-environment happy-dom
// A record that is saved on a line that breaks, without a screen.
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { useSaving } from '@/components/saving/useSaving'
import { questions } from '@/kit/feedback'
import { Page, pageKey } from '@/kit/pages'
import { type Fields, Refused } from '@/kit/request'

type Fault = 'none' | 'refuse' | 'drop' | 'lose'

/** A server with one list. The fault spoils what is written, not what is read. */
function startServer() {
  const records: string[] = []
  const calls: string[] = []
  const server = { records, calls, fault: 'none' as Fault }
  vi.stubGlobal('fetch', async (address: string, { body }: { body: URLSearchParams }) => {
    const call = address.split('/').at(-1)!
    calls.push(call)
    if (call === 'list') return Response.json({ records })
    if (server.fault === 'refuse') return Response.json({ result: 'error' })
    if (server.fault === 'drop') throw new TypeError('no line')
    if (call === 'add') records.push(body.get('NAME')!)
    else records[0] = body.get('NAME')!
    if (server.fault === 'lose') throw new TypeError('no line')
    return Response.json({ result: 'success' })
  })
  return server
}

function openForm() {
  let saving!: ReturnType<typeof useSaving>
  const page = new Page('/form', {})
  createApp({ setup: () => { saving = useSaving(); return () => null } }).provide(pageKey, page).mount(document.createElement('div'))
  return { page, saving }
}

test.each<[string, [name: string, fault: Fault][], calls: string, records: string[]]>([
  ['on a good line it costs one call', [['a', 'none']], 'add', ['a']],
  ['a refusal is an answer', [['a', 'refuse'], ['a', 'none']], 'add add', ['a']],
  ['what hasn\'t arrived is sent again', [['a', 'drop'], ['a', 'none']], 'add list add', ['a']],
  ['what has arrived is not', [['a', 'lose'], ['a', 'none']], 'add list', ['a']],
  ['what the user changes between two tries changes the record', [['a', 'lose'], ['b', 'none']], 'add list edit', ['b']],
  ['and does so however often the line breaks', [['a', 'lose'], ['b', 'lose'], ['b', 'drop'], ['c', 'none']], 'add list edit edit edit', ['c']],
])('a new record: %s', async (_, tries, calls, records) => {
  const server = startServer()
  const { saving, page } = openForm()
  for (const [NAME, fault] of tries) {
    server.fault = fault
    const saved = saving.writeOnce({ path: 'add', fields: { NAME } }, async ({ post }, sent: Fields) => {
      const { records = [] } = await post<{ records: string[] }>('list')
      return records.includes(String(sent.NAME)) ? {} : undefined
    }, { edit: () => ({ path: 'edit', fields: { NAME } }) }).then(() => 'saved', () => 'not saved')
    expect(await saved).toBe(fault === 'none' ? 'saved' : 'not saved')
    // Who leaves now has to know whether it may count.
    expect([...page.warnings].map(warning => Boolean(warning()))).toEqual([['drop', 'lose'].includes(fault)])
  }
  expect(server).toMatchObject({ calls: calls.split(' '), records })
})

test('who has left is asked whether to send it again, and learns that files are missing', async () => {
  const server = startServer()
  const { saving, page } = openForm()
  server.fault = 'lose'
  const saved = saving.writeOnce({ path: 'add', fields: { NAME: 'a' } }, async () => ({}), { files: () => [] })
  Page.close(page)
  await vi.waitFor(() => expect(questions.at(-1)?.message).toContain('可能已经提交，但文件还没有上传'))
  questions.at(-1)!.answer('confirm')
  await saved
  expect(server.records).toEqual(['a'])
})

test('where a gateway turns the look away, nobody knows whether the record is there: it isn\'t sent again', async () => {
  const server = startServer()
  const { saving } = openForm()
  const save = () => saving.writeOnce({ path: 'add', fields: { NAME: 'a' } }, async ({ post }) => (await post<{ records: string[] }>('list')).records?.[0] ? {} : undefined)
  server.fault = 'lose'
  await expect(save()).rejects.toThrow()
  const gateway = vi.fn(async () => Response.json({ code: 401 }))
  vi.stubGlobal('fetch', gateway)
  await expect(save()).rejects.toThrow(Refused)
  expect(gateway).toHaveBeenCalledTimes(1)
})

test('who has left while his phone looks for its position is asked; the back key gives nothing up', async () => {
  const found = { coords: { longitude: 118.78, latitude: 32.06 } }
  const getCurrentPosition = vi.fn((_: PositionCallback, fail: () => void) => fail())
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  const { saving, page } = openForm()
  await expect(saving.here()).rejects.toThrow('获取位置失败')

  Page.close(page)
  const place = saving.here()
  await vi.waitFor(() => expect(questions.at(-1)?.message).toBe('没有提交成功\n获取位置失败'))
  getCurrentPosition.mockImplementation(succeed => succeed(found as GeolocationPosition))
  questions.at(-1)!.answer('back')
  expect((await place).LATITUDE).toBeCloseTo(32.06, 1)
})
