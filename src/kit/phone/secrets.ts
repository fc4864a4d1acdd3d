// Keeps secrets in the phone's keystore or keychain. A browser has none, so there nothing is kept.
import { platform } from './device'

// Only the module may pass through a promise: a plugin takes `then` for one of its own methods and never answers it.
const storage = () => import('@aparajita/capacitor-secure-storage')

/** Where the keystore fails, nothing older stays in its place, and the user types the secret again. */
export async function keepSecret(name: string, text: string): Promise<void> {
  if (platform === 'web') return
  const { SecureStorage } = await storage()
  await SecureStorage.setItem(name, text).catch(() => SecureStorage.removeItem(name)).catch(console.error)
}

export async function readSecret(name: string): Promise<string | undefined> {
  if (platform === 'web') return undefined
  const { SecureStorage } = await storage()
  // A keystore that was restored from another phone can't be read; the user then types the secret again.
  return SecureStorage.getItem(name).then(text => text ?? undefined, () => undefined)
}
