// Keeps secrets in the phone's keystore or keychain. A browser has none, so there nothing is kept.
import { platform } from './device'

const store = async () => (await import('@aparajita/capacitor-secure-storage')).SecureStorage

export async function keepSecret(name: string, text: string): Promise<void> {
  if (platform !== 'web') await (await store()).setItem(name, text)
}

export async function readSecret(name: string): Promise<string | undefined> {
  // A keystore that was restored from another phone can't be read; the user then types the secret again.
  return platform === 'web' ? undefined : (await store()).getItem(name).then(text => text ?? undefined, () => undefined)
}
