// The app for an enterprise's own server: what has to be known of that server, and the build.
import { root, Trouble, vite } from './setup.mjs'

export const ADDRESSES = ['APP_BASE_PATH', 'APP_FILE_PATH', 'APP_UPDATE_NOTICE_PATH']
const SIGN_IN = ['APP_PUBLIC_KEY', 'APP_CLIENT_MARKER', 'APP_SHORT_MARKER']

/**
 * Stops a build that doesn't know its server. Without a key of its own the app would take the demo server's, whose
 * private half anybody can read, and with it the passwords.
 * @param {Record<string, string>} settings
 * @param {string[]} [addresses] those that have to be known too
 */
export function checkServer(settings, addresses = []) {
  const vague = addresses.filter(name => !/^https?:\/\/[^/]/.test(settings[name] ?? ''))
  const missing = SIGN_IN.filter(name => !settings[name])
  if (!vague.length && !missing.length) return
  throw new Trouble([
    'The app has to know its server. Set these as environment variables or in .env.local, and run the command again:',
    ...vague.map(name => `  ${name}  a full address (https://…)`),
    ...missing.map(name => `  ${name}  as the server has it, for signing in`),
  ].join('\n'))
}

/** @param {string[]} [addresses] */
export async function serverSettings(addresses) {
  const { loadEnv } = await import('vite')
  const settings = loadEnv('production', root, 'APP_')
  checkServer(settings, addresses)
  return settings
}

/** Builds the app into `dist/release`, apart from the one for the demo server. */
export async function buildRelease() {
  console.log('Building the app …')
  await vite()
}
