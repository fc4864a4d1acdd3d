// Finds a Chromium for the browser tests, or installs one.
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { command, tool, Trouble, withoutStack } from './setup.mjs'

/** The first is the lightest: a whole browser draws its own address bar too, once more for every page. */
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome']

/**
 * A missing file and one without permission to run both give false, since `accessSync` throws for
 * either.
 */
function runs(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** @returns {Promise<string | undefined>} */
export async function findChromium() {
  const chosen = process.env.CHROMIUM
  if (chosen) {
    // A wrong setting stops the run instead of falling back, so that nobody tests in another
    // browser than the one they named.
    if (!runs(chosen)) throw new Trouble(`The setting CHROMIUM names ${chosen}, which can't be run. Name a Chromium, or leave the setting out.`)
    return chosen
  }
  const folders = (process.env.PATH ?? '').split(delimiter)
  // Names come before folders: a headless shell in the last folder of the PATH wins over a
  // `chromium` in the first.
  const onPath = names.flatMap(name => folders.map(folder => join(folder, name))).find(runs)
  if (onPath) return onPath
  const { chromium } = await import('playwright-core')
  // Playwright names the place of its own Chromium whether or not it is installed, hence the look
  // at the disk.
  return existsSync(chromium.executablePath()) ? chromium.executablePath() : undefined
}

export async function needChromium() {
  if (await findChromium()) return
  console.log('Installing Chromium for the browser tests …')
  const tries = []
  // Installing system packages takes root, so anyone else goes straight to Playwright's own
  // download.
  if (runs('/usr/bin/apt-get') && process.getuid?.() === 0) {
    await command('apt-get', ['update'])
    for (const name of ['chromium-headless-shell', 'chromium']) {
      // A failed install doesn't throw. Its output is kept for the final message, and the next way
      // is tried only if there is still no Chromium.
      if (!await findChromium()) tries.push(await command('apt-get', ['install', '-y', '--no-install-recommends', name]))
    }
  }
  if (!await findChromium()) tries.push(await tool('playwright-core/cli.js', 'install', 'chromium'))
  if (await findChromium()) return
  const said = tries.map(({ output }) => withoutStack(output)).join('\n')
  throw new Trouble(`${said}\n\nThe browser tests need Chromium, and it can't be installed. Install it yourself, and if it isn't on the PATH, name it: CHROMIUM=/where/it/is npm test`)
}
