// Before the browser tests: builds the app if it has changed, and starts one browser that all test files share.
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import type { TestProject } from 'vitest/node'
import { findChromium } from '../../scripts/chromium.mjs'
import { build } from '../../scripts/setup.mjs'

declare module 'vitest' {
  export interface ProvidedContext {
    browser: string
    app: string
  }
}

export default async function setup({ provide }: TestProject) {
  await build()
  const executablePath = await findChromium()
  if (!executablePath) throw new Error('No Chromium found. `npm test` installs one.')
  // A copy of its own, which stays as it is when the app is built anew meanwhile.
  const folder = mkdtempSync(join(tmpdir(), 'valdro-app-'))
  cpSync('dist/app', folder, { recursive: true })
  const browser = await chromium.launchServer({
    executablePath,
    args: ['--disable-quic', '--disable-background-networking', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  })
  provide('browser', browser.wsEndpoint())
  provide('app', folder)
  return async () => {
    await browser.close()
    rmSync(folder, { recursive: true, force: true })
  }
}
