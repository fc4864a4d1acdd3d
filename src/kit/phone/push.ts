// The id under which the push service knows this phone.
import { registerPlugin } from '@capacitor/core'
import { privacyConsent } from './consent'
import { platform } from './device'
import { read, write } from './storage'

const TIMEOUT = 10_000

const PushService = registerPlugin<{ check: () => Promise<{ exists: boolean }> }>('PushService')

async function hasPushService(): Promise<boolean> {
  if (platform === 'web' || !import.meta.env.APP_PUSH) return false
  return platform === 'ios' || (await PushService.check()).exists
}

async function madeUpId(): Promise<string> {
  const known = await read<string>('pushClientId')
  if (known) return known
  const id = Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')
  await write('pushClientId', id)
  return id
}

async function registeredId(): Promise<string> {
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const listening: { remove: () => Promise<void> }[] = []
  try {
    return await new Promise<string>((resolve, reject) => {
      setTimeout(() => reject(new Error('the push service has not answered')), TIMEOUT)
      void (async () => {
        listening.push(
          await PushNotifications.addListener('registration', ({ value }) => resolve(value)),
          await PushNotifications.addListener('registrationError', ({ error }) => reject(new Error(error))),
        )
        await PushNotifications.register()
      })().catch(reject)
    })
  } finally {
    for (const listener of listening) void listener.remove()
    // The id is to be had without it, so the sign-in doesn't wait for this answer.
    void PushNotifications.requestPermissions()
  }
}

/**
 * Rejects when the push service fails. Where there is none (in a browser, in an app that was packaged without one, and on an
 * Android phone without Google's services) the phone gets an id of its own, because the automatic sign-in waits for it.
 */
export async function pushClientId(): Promise<string> {
  await privacyConsent()
  return await hasPushService() ? registeredId() : madeUpId()
}
