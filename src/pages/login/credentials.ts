// The sign-in text: markers, number and password, encrypted for the server alone.
import { clientMarker, publicKey, shortMarker } from '@/common/tool'
import { lazily } from '@/kit/lazy'

/** Loaded ahead, so that the first tap on the sign-in button doesn't wait for it. */
export const encryption = () => import('jsencrypt')

/** The encrypted text, or undefined when number and password are too long for the key. */
export async function encrypt(userName: string, userPwd: string): Promise<string | undefined> {
  const { JSEncrypt } = await lazily(encryption)
  const rsa = new JSEncrypt()
  rsa.setPublicKey(publicKey)
  return rsa.encrypt(`${clientMarker}${userName},${shortMarker},${userPwd}`) || undefined
}
