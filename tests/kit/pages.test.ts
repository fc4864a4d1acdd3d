// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { startPages } from '@/kit/address'
import { questions } from '@/kit/feedback'
import { pressBack } from '@/kit/leaving'
import { comeBack, onShow, openPages, openWaiting, pageKey } from '@/kit/pages'

/**
 * Shared by all tests and not reset in beforeEach, while the test of the back key counts on a
 * single call.
 */
const quit = vi.fn()
/**
 * Read anew at each question whether a route may open, so a test can sign the user in or out after
 * the start.
 */
let signedIn = true
/**
 * Looked up at each call. A test that needs a page after another has covered it must keep it in a
 * constant.
 */
const top = () => openPages.at(-1)!
const routes = () => openPages.map(page => page.route)

function start(address = '') {
  // The address has to stand in the hash before the pages start, because they read it from there;
  // without one, the hash of the test before is removed.
  history.replaceState(null, '', address ? `#${address}` : location.pathname)
  startPages({ entry: '/sign-in', home: '/home', load: async () => ({}), mayOpen: route => route === '/sign-in' || signedIn, quit })
}

// Every test begins with /home as its only page, put in the place of the one that the start has
// opened.
beforeEach(() => {
  signedIn = true
  start()
  top().replace('/home')
})

test('a query arrives as it was sent, also through the address', () => {
  const query = { name: '1#反应釜 A&B 100%_?=+', empty: '' }
  top().open('/part', { ...query, missing: undefined })
  expect(top().query).toEqual(query)
  // Starting again from the hash alone is what a reload does, so the query must survive both the
  // writing and the reading of characters that have a meaning in an address.
  start(location.hash.slice(1))
  expect(top()).toMatchObject({ route: '/part', query })
})

test('going back closes one\'s own page, however late it is asked', () => {
  const home = top()
  home.open('/list')
  const list = top()
  list.open('/form')
  const form = top()
  form.goback()
  // The form is closed by now, so asking again must not close the list beneath it.
  form.back()
  expect(routes()).toEqual(['/home', '/list'])
  // goback leaves a mark on the page beneath and on no other, and taking the mark uses it up.
  expect([list.takeMark(), list.takeMark(), home.takeMark()]).toEqual([true, false, false])
  form.open('/late')
  form.restart('/late')
  expect(routes()).toEqual(['/home', '/list'])
})

test('a page that is covered opens nothing: two quick taps open one page', () => {
  const home = top()
  home.open('/list')
  home.open('/list')
  expect(routes()).toEqual(['/home', '/list'])
})

test('a closed page\'s timers do nothing', () => {
  vi.useFakeTimers()
  const act = vi.fn()
  top().open('/form')
  top().after(1000, act)
  top().back()
  vi.advanceTimersByTime(2000)
  expect(act).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test('the back key asks a page\'s own handler first, then goes back, and leaves the app from the entry page', async () => {
  top().open('/form')
  // Returning true tells the back key that the press has been dealt with, so the form stays open.
  const layer = vi.fn(() => true)
  top().backKeys.push(layer)
  await pressBack()
  expect(routes()).toEqual(['/home', '/form'])
  top().backKeys.pop()
  await pressBack()
  expect(routes()).toEqual(['/home'])
  top().restart('/sign-in')
  await pressBack()
  expect(quit).toHaveBeenCalledOnce()
})

test('a browser\'s back button closes page after page, without an entry that it would pass over', async () => {
  top().open('/list')
  top().open('/form')
  const added = vi.spyOn(history, 'pushState')
  // Each history entry carries its depth. The events are made by hand with the depths that a
  // browser would report one and two steps back.
  const { depth } = history.state as { depth: number }
  for (const reached of [depth - 1, depth - 2]) {
    dispatchEvent(new PopStateEvent('popstate', { state: { depth: reached } }))
    // The pages must have followed the first event before the next one comes.
    await nextTick()
  }
  expect(routes()).toEqual(['/home'])
  expect(added).not.toHaveBeenCalled()
})

test('work on its way makes the back key ask, and the question goes with its page', async () => {
  top().open('/form')
  const form = top()
  form.busy = {}
  // Not awaited, since the press waits for an answer that never comes in this test.
  void pressBack()
  expect(questions).toHaveLength(1)
  form.back()
  expect(questions).toHaveLength(0)
  expect(routes()).toEqual(['/home'])
})

test('what has failed while the back key asked is not left as if it went on', async () => {
  top().open('/form')
  const form = top()
  form.inputs.add({ touch() {}, isChanged: () => true, settle() {} })
  form.busy = {}
  const pressed = pressBack()
  // The work ends while its question is still open. Confirming that question must not close the
  // page, because the input is unsent, and so a second question follows.
  form.busy = undefined
  questions[0]!.answer('confirm')
  await vi.waitFor(() => expect(questions).toMatchObject([{ message: '填写的内容还没有提交，离开后不会保留' }]))
  questions[0]!.answer('cancel')
  await pressed
  expect(top()).toBe(form)
})

test('who leaves learns what may count without an answer, though he has typed nothing', async () => {
  top().open('/form')
  top().warnings.add(() => '可能已经生效')
  const pressed = pressBack()
  expect(questions).toMatchObject([{ message: '可能已经生效' }])
  questions[0]!.answer('confirm')
  await pressed
  expect(routes()).toEqual(['/home'])
})

test('without a user an address leads to the sign-in page, and to its own page afterwards', () => {
  signedIn = false
  start('/hazard?id=7')
  expect(routes()).toEqual(['/sign-in'])
  signedIn = true
  top().replace('/home')
  // The address that was asked for first is opened on top of the home page, so going back leads
  // somewhere.
  openWaiting()
  expect(routes()).toEqual(['/home', '/hazard'])
  expect(top().query).toEqual({ id: '7' })
})

test('a page is shown anew once for each refresh mark, also while it is on top', async () => {
  const home = top()
  const act = vi.fn()
  // onShow has to be called in the setup of a component that is given its page, so this one draws
  // nothing and only listens.
  createApp({ setup: () => { onShow(act); return () => null } }).provide(pageKey, home).mount(document.createElement('div'))
  home.mark()
  await nextTick()
  // Once for the mounting and once for the mark; the third call below comes from the mark that
  // goback leaves.
  expect(act).toHaveBeenCalledTimes(2)
  home.open('/form')
  await nextTick()
  top().goback()
  await nextTick()
  expect(act).toHaveBeenCalledTimes(3)
})

test('who comes back from another app has his page shown anew, quietly; what he fills in or waits for is left alone', async () => {
  const home = top()
  const quiet: boolean[] = []
  createApp({ setup: () => { onShow(() => quiet.push(home.quiet)); return () => null } }).provide(pageKey, home).mount(document.createElement('div'))
  comeBack()
  // While the page is busy, and again once it holds an input, even an unchanged one, coming back
  // shows nothing anew. That is why only one quiet showing is on record.
  await home.keepBusy(comeBack)
  home.inputs.add({ touch() {}, isChanged: () => false, settle() {} })
  comeBack()
  expect([quiet, home.quiet]).toEqual([[false, true], false])
})
