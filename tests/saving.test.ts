// @vitest-environment happy-dom
// A record that is saved on a line that breaks, without a screen.
import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { useDraft } from '@/components/saving/useDraft'
import { useSaving } from '@/components/saving/useSaving'
import { questions } from '@/kit/feedback'
import { Page, pageKey } from '@/kit/pages'
import { type Fields, Refused } from '@/kit/request'

/**
 * 'refuse' answers with an error and stores nothing. 'drop' breaks before the record is stored,
 * 'lose' after it. The app sees the same TypeError for both, so it can't tell them apart without
 * looking.
 */
type Fault = 'none' | 'refuse' | 'drop' | 'lose'

/** A server with one list. The fault spoils what is written, not what is read. */
function startServer() {
  const records: string[] = []
  const calls: string[] = []
  // A test changes the fault on this object between tries; the stub reads it anew at each call.
  const server = { records, calls, fault: 'none' as Fault }
  vi.stubGlobal('fetch', async (address: string, { body }: { body: URLSearchParams }) => {
    const call = address.split('/').at(-1)!
    calls.push(call)
    // Answered before any fault is considered, so a look at the list works even while writing
    // fails.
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

/**
 * Composables need a running setup, so this mounts a component that draws nothing. Mounting runs
 * setup at once, which is why saving is set by the time it is returned.
 */
function openForm(setup = () => {}) {
  let saving!: ReturnType<typeof useSaving>
  const page = new Page('/form', {})
  createApp({ setup: () => { saving = useSaving(); setup(); return () => null } }).provide(pageKey, page).mount(document.createElement('div'))
  return { page, saving }
}

// Each row gives the tries, the calls they should cost and what the server holds at the end. In
// the longest, the add of 'a' is stored but its answer lost; the second try lists once, finds 'a'
// and edits it to 'b'. The last two tries edit without another look.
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
    // sent holds the fields of the earlier try, not of this one: after 'a' was lost and 'b' typed,
    // it is 'a' that has to be found. An object means the record is there, undefined that it
    // isn't.
    const saved = saving.writeOnce({ path: 'add', fields: { NAME } }, async ({ post }, sent: Fields) => {
      const { records = [] } = await post<{ records: string[] }>('list')
      return records.includes(String(sent.NAME)) ? {} : undefined
    }, { edit: () => ({ path: 'edit', fields: { NAME } }) }).then(() => 'saved', () => 'not saved')
    expect(await saved).toBe(fault === 'none' ? 'saved' : 'not saved')
    // Who leaves now has to know whether it may count.
    expect([...page.warnings].map(warning => Boolean(warning()))).toEqual([['drop', 'lose'].includes(fault)])
  }
  // The calls are compared in order and in full, so one needless look fails the row.
  expect(server).toMatchObject({ calls: calls.split(' '), records })
})

test('where a gateway turns the look away, nobody knows whether the record is there: it isn\'t sent again', async () => {
  const server = startServer()
  const { saving } = openForm()
  const save = () => saving.writeOnce({ path: 'add', fields: { NAME: 'a' } }, async ({ post }) => (await post<{ records: string[] }>('list')).records?.[0] ? {} : undefined)
  server.fault = 'lose'
  await expect(save()).rejects.toThrow()
  // Takes the place of the server, which by now holds 'a'. From here on each call, the look
  // included, gets code 401.
  const gateway = vi.fn(async () => Response.json({ code: 401 }))
  vi.stubGlobal('fetch', gateway)
  await expect(save()).rejects.toThrow(Refused)
  // The one call is the look; a second would be the record sent again.
  expect(gateway).toHaveBeenCalledTimes(1)
})

type Typed = Partial<Record<'NAME' | 'DAY', string>>
const RESTORED = '已恢复上次填写的内容'

// The ending is a fault to save under, 'closed' for leaving the form, or undefined for neither.
// Then come the message on reopening, if one is due, and what is left in the record.
test.each<[string, Fault | 'closed' | undefined, message: string | undefined, typed: Typed]>([
  ['while something is typed', undefined, RESTORED, { NAME: 'a', DAY: '' }],
  ['after a lost answer', 'lose', `请先查看记录，以免重复提交。\n${RESTORED}`, { NAME: 'a', DAY: '' }],
  ['while the files of a saved record go up', 'none', '已经保存，但照片可能没有上传完', {}],
  ['after the form has been left', 'closed', undefined, {}],
])('a phone that ends the app %s', async (_, ending, message, typed) => {
  const server = startServer()
  // The rows share one storage, so a draft from the row before would be restored here.
  localStorage.clear()
  // Stands for a new start of the app: a new page, an empty record to resume, and no questions
  // left from the opening before.
  const open = async () => {
    let resume!: (record: Typed) => Promise<Typed>
    const { saving, page } = openForm(() => { resume = useDraft<Typed>(typed => typed) })
    questions.splice(0)
    return { saving, page, record: await resume({}) }
  }
  const { saving, page, record } = await open()
  Object.assign(record, { NAME: 'a', DAY: '2025-01-01' })
  // Vue puts watchers off until the next tick, so the typing has to get through before the form is
  // left or saved.
  await nextTick()
  if (ending === 'closed') Page.close(page)
  else if (ending) {
    server.fault = ending
    // After 'lose' this rejects, which is expected; what matters is what the next opening finds.
    await saving.writeOnce({ path: 'add', fields: record }, async () => undefined).catch(() => {})
    await nextTick()
  }
  // Who leaves the form before it has shown anything loses nothing.
  Page.close(openForm(() => { useDraft<Typed>(typed => typed) }).page)
  const again = await open()
  expect(questions.map(({ message }) => message)).toEqual(message ? [expect.stringContaining(message)] : [])
  expect(again.record).toEqual(typed)
  if (ending !== 'lose') return
  again.record.NAME = 'b'
  await nextTick()
  await open()
  // open has emptied the questions, so the first one belongs to this third opening. Typing 'b' in
  // between must not have settled the doubt.
  expect(questions[0]?.message, 'the doubt is told each time').toContain(message)
})
