// Signing in: reads the encrypted sign-in text, judges the account and keeps the passwords.
import { constants, privateDecrypt } from 'node:crypto'
import { clientMarker, shortMarker } from '../../src/common/settings'
import type { Calls } from '../http/call'
import key from './demo-key.pem?raw'
import { enterprises, people, type Person } from '../enterprise/people'

const firstPassword = process.env.DEMO_PASSWORD || 'demo1234'
const changed = new Map<string, string>()
const passwordFits = (person: Person, password?: string) => password === (changed.get(person.USER_ID) ?? firstPassword)

/** The signed-in user record: what the app knows of a user. */
export function userRecord({ frozen: _, ...record }: Person) {
  return record
}

/** Takes the PKCS #1 padding off by hand: Node.js 20 no longer does it for a private key. */
function decrypt(text: string): string | undefined {
  try {
    const block = privateDecrypt({ key, padding: constants.RSA_NO_PADDING }, Buffer.from(text, 'base64'))
    const end = block.indexOf(0, 2)
    return block[0] === 0 && block[1] === 2 && end >= 10 ? block.subarray(end + 1).toString() : undefined
  } catch {
    return undefined
  }
}

/** User name and password from the sign-in text. */
function readCredentials(keyData: string): [string, string] | undefined {
  const text = decrypt(keyData)
  const between = `,${shortMarker},`
  const at = text?.indexOf(between) ?? -1
  if (!text?.startsWith(clientMarker) || at < 0) return undefined
  return [text.slice(clientMarker.length, at), text.slice(at + between.length)]
}

/** Why an account may not be used at present, if so. */
export function barred(person: Person): { result: string, msg: string } | undefined {
  const state = enterprises[person.CORPINFO_ID]?.state
  if (state === 'disabled') return { result: 'usercorperror', msg: '您的企业已停用，请联系管理员' }
  if (state === 'maintenance') return { result: 'maintainDeactivateError', msg: '企业处于维护停用阶段，暂时无法登录' }
  if (person.frozen) return { result: 'invalid', msg: '账号已被冻结，请联系管理员' }
  return undefined
}

export const signin: Calls = {
  'admin/check'({ fields }) {
    if (!fields.KEYDATA) return { result: 'error', msg: '缺少参数' }
    const credentials = readCredentials(fields.KEYDATA)
    if (!credentials) return { result: 'exception', msg: '登录信息无法识别', exception: '登录信息无法识别' }
    const [number, password] = credentials
    const person = people.find(({ USERNAME }) => USERNAME === number)
    if (!person || !passwordFits(person, password)) return { result: 'usererror', msg: '用户名或密码有误' }
    return barred(person) ?? { ...userRecord(person), msg: '登录成功' }
  },

  'app/user/editUserPwd'({ fields, user }) {
    if (fields.USERNAME !== user.USERNAME || !passwordFits(user, fields.PASSWORD)) return { result: 'usererror' }
    const { length } = [...fields.NOWPASSWORD ?? '']
    if (length < 8 || length > 20) return { result: 'exception', exception: '密码需8-20位字符' }
    changed.set(user.USER_ID, fields.NOWPASSWORD!)
  },
}
