// Starts a demo server, and calls it as the app does.
import { constants, publicEncrypt } from 'node:crypto'
import { vi } from 'vitest'
import { people, type Person } from '../../server/enterprise/people'
import { clientMarker, publicKey, shortMarker } from '../../src/common/settings'

export const PASSWORD = process.env.DEMO_PASSWORD || 'demo1234'

/** An account by the end of its mobile number: 1 is 13800000001. */
export function account(number: number): Person {
  const person = people.find(({ USERNAME }) => Number(USERNAME.slice(-8)) === number)
  if (!person) throw new Error(`No account ${number}`)
  return person
}

/** The encrypted sign-in text. */
export function keyData(number: string, password: string): string {
  const text = `${clientMarker}${number},${shortMarker},${password}`
  const key = `-----BEGIN PUBLIC KEY-----\n${publicKey}\n-----END PUBLIC KEY-----`
  return publicEncrypt({ key, padding: constants.RSA_PKCS1_PADDING }, Buffer.from(text)).toString('base64')
}

export const drawnSignature = new File(['signature'], 'signature.jpg')

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a test reads whatever the server answers
export type Reply = Record<string, any>

/** Each server has all its records, and no fault that was meant for another. */
export async function startServer(app = 'dist/app') {
  vi.resetModules()
  const { serve } = await import('../../server/http/serve')
  const { url, close } = await serve({ app })
  return {
    url,
    close,
    /** Posts a form, as a user if one is given, and with a file. */
    async call(path: string, fields: Record<string, string> = {}, user?: Person, FFILE?: File): Promise<Reply> {
      const body = FFILE ? new FormData() : new URLSearchParams()
      const identity = user && { CORPINFO_ID: user.CORPINFO_ID, USER_ID: user.USER_ID }
      for (const [name, value] of Object.entries({ ...fields, ...identity })) body.append(name, value)
      if (body instanceof FormData) body.append('FFILE', FFILE!)
      const response = await fetch(`${url}/${path}`, { method: 'POST', body })
      return await response.json() as Reply
    },
  }
}
