/*
 * Calls a running demo server over HTTP and checks the rules that hold for its users: who may sign
 * in, who may call, and what becomes of passwords, notices and stored files. A new server is
 * started before each test and closed after it, so a changed password or a deleted notice doesn't
 * reach the next test. Most refusals are read from the result field of the JSON answer; those for
 * a foreign origin and an impossible byte range are read from the HTTP status.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { account, keyData, PASSWORD, startServer } from './demo'

let server: Awaited<ReturnType<typeof startServer>>
beforeEach(async () => { server = await startServer() })
afterEach(() => server.close())

const signIn = (number: string, password = PASSWORD) => server.call('admin/check', { KEYDATA: keyData(number, password), SOURCE: '2' })

// The order of the checks shows in the frozen account: with the right password it is 'invalid',
// with a wrong one 'usererror', so the password is looked at before the state.
test.each([
  ['a worker', '13800000002', PASSWORD, 'success'],
  ['a wrong password', '13800000002', 'demo12345', 'usererror'],
  ['an unknown number', '13900000000', PASSWORD, 'usererror'],
  ['a frozen account', '13800000016', PASSWORD, 'invalid'],
  ['a frozen account with a wrong password', '13800000016', 'demo12345', 'usererror'],
  ['a disabled enterprise', '13800000017', PASSWORD, 'usercorperror'],
  ['an enterprise under maintenance', '13800000018', PASSWORD, 'maintainDeactivateError'],
])('signing in: %s', async (_, number, password, result) => {
  const reply = await signIn(number, password)
  expect(reply.result).toBe(result)
  // The id comes with a success alone; any other result must leave it out.
  expect(reply.USER_ID).toBe(result === 'success' ? account(2).USER_ID : undefined)
})

test('a sign-in text that is missing or not encrypted for this server signs nobody in', async () => {
  expect((await server.call('admin/check')).result).toBe('error')
  expect((await server.call('admin/check', { KEYDATA: 'AAAA' })).result).toBe('exception')
})

test('a changed password replaces the old one', async () => {
  const user = account(3)
  // The comma in the new password matters, since the sign-in text separates its parts by commas
  // and has the password last. The Chinese characters test that the text is read as UTF-8.
  const change = (PASSWORD: string, NOWPASSWORD: string) =>
    server.call('app/user/editUserPwd', { USERNAME: user.USERNAME, PASSWORD, NOWPASSWORD }, user)
  expect((await change('wrong-one', 'new,pw,密码1234')).result).toBe('usererror')
  expect((await change(PASSWORD, 'new,pw,密码1234')).result).toBe('success')
  expect((await signIn(user.USERNAME)).result).toBe('usererror')
  expect((await signIn(user.USERNAME, 'new,pw,密码1234')).result).toBe('success')
})

test('a receipt counts as unread until its owner opens the notice, and only then can it be deleted', async () => {
  const [user, other] = [account(2), account(3)]
  const unread = async () => (await server.call('app/notice/getRedPoint', {}, user)).count
  const rows = async () => (await server.call('app/notice/listForCp', { KEYWORDS: '演练' }, user)).varList
  // The keyword has to match a single notice: the first row is taken here, and the same search
  // must be empty after the deletion.
  const [{ NOTICECORPUSERID_ID }] = await rows()
  const before = await unread()

  // This delete and the later one send the same fields. What changes the answer is that the owner
  // opens the notice in between.
  expect((await server.call('app/notice/delete', { NOTICECORPUSERID_ID })).result).toBe('error')
  expect((await server.call('app/notice/goEditForPc', { NOTICECORPUSERID_ID }, other)).result).toBe('error')
  const { pd } = await server.call('app/notice/goEditForPc', { NOTICECORPUSERID_ID }, user)
  expect(await unread()).toBe(before - 1)
  const file = await fetch(`${server.url}/FennoryFile${pd.FILEPATH}`)
  // PDF files begin with these characters, so an error page in place of the file would fail.
  expect(await file.text()).toMatch(/^%PDF/)

  expect((await server.call('app/notice/delete', { NOTICECORPUSERID_ID })).result).toBe('success')
  expect(await rows()).toEqual([])
})

test.each([
  ['a user of another enterprise', 'app/sys/listTree', { ...account(1), CORPINFO_ID: account(17).CORPINFO_ID }, 'error'],
  ['a frozen account', 'app/sys/listTree', account(16), 'invalid'],
  ['a frozen account, named by its id alone', 'app/main/index', { ...account(16), CORPINFO_ID: '' }, 'invalid'],
])('a call is refused from %s', async (_, path, user, result) => {
  expect((await server.call(path, {}, user)).result).toBe(result)
})

test('a stored film can be sought', async () => {
  const { varList: [{ HIDDEN_ID }] } = await server.call('app/hidden/list', { DISPOSESTATE: '-1', HIDDENDESCR: '漏' }, account(1))
  // Each byte has its own position as its value, so the bytes that come back show where the part
  // was cut. The name has a '#', which would cut off the rest of an address if it got into the
  // path unescaped.
  const film = new File([new Uint8Array([0, 1, 2, 3, 4, 5])], '1#罐.mp4', { type: 'video/mp4' })
  await server.call('app/imgfiles/add', { TYPE: '3', FOREIGN_KEY: HIDDEN_ID }, account(1), film)
  // The hidden danger may have files already; the one just added is expected last.
  const { imgs } = await server.call('app/imgfiles/listImgs', { FOREIGN_KEY: HIDDEN_ID, TYPE: '3' }, account(1))
  const part = async (Range: string) => {
    const reply = await fetch(`${server.url}/FennoryFile${imgs.at(-1).FILEPATH}`, { headers: { Range } })
    return [reply.status, reply.headers.get('Content-Range'), ...new Uint8Array(await reply.arrayBuffer())]
  }
  expect(await part('bytes=0-1')).toEqual([206, 'bytes 0-1/6', 0, 1])
  expect(await part('bytes=4-')).toEqual([206, 'bytes 4-5/6', 4, 5])
  // A range without a start counts from the end: the last 2 of 6 bytes are 4 and 5.
  expect(await part('bytes=-2')).toEqual([206, 'bytes 4-5/6', 4, 5])
  // Position 9 lies beyond the 6 bytes, so there is nothing to send and the status is 416.
  expect((await part('bytes=9-'))[0]).toBe(416)
})

test('a page from elsewhere can\'t call, and only what the server offers is a call', async () => {
  const foreign = await fetch(`${server.url}/app/sys/listTree`, { method: 'POST', headers: { Origin: 'https://elsewhere.example' } })
  expect(foreign.status).toBe(403)
  // Plain objects inherit a constructor, so a bare lookup by name would find a function here.
  expect((await server.call('constructor', {}, account(1))).result).toBe('error')
})
