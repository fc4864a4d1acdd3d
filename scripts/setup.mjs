// What has to stand before anything runs: a current Node.js, the packages, and the built app and demo server. Uses
// nothing but Node.js itself, since the packages may not be there yet.
import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** Something that the person at the keyboard can mend; its text says how. */
export class Trouble extends Error {}

/** Runs the steps, and ends with plain words instead of a stack trace when one of them can't be done. */
export async function run(steps) {
  process.chdir(root)
  try {
    await steps()
  } catch (error) {
    console.error(`\n${error instanceof Trouble ? error.message : error.stack}\n`)
    process.exitCode = 1
  }
}

/**
 * Runs a program and gathers what it prints.
 * @param {string} program
 * @param {string[]} given
 * @returns {Promise<{ ok: boolean, output: string }>}
 */
export function command(program, given) {
  return new Promise(resolve => {
    // Called from a test, the build would otherwise hold everything that helps while developing.
    const child = spawn(program, given, { cwd: root, env: { ...process.env, NODE_ENV: '' }, stdio: ['ignore', 'pipe', 'pipe'], shell: process.platform === 'win32' && program === 'npm' })
    let output = ''
    child.stdout.on('data', part => { output += part })
    child.stderr.on('data', part => { output += part })
    child.on('error', error => resolve({ ok: false, output: error.message }))
    child.on('close', code => resolve({ ok: code === 0, output: output.trim() }))
  })
}

/** Runs a package's own program with this Node.js. */
export const tool = (path, ...given) => command(process.execPath, [join(root, 'node_modules', path), ...given])

/** What a program said of its failure, without the stack trace. */
export const withoutStack = text => text.split(/\n(?:npm error)?\s+at .+/)[0].trimEnd()

export function needNode(wanted = JSON.parse(readFileSync('package.json', 'utf8')).engines.node.match(/[\d.]+/)[0]) {
  const [major, minor = 0] = wanted.split('.').map(Number)
  const [ownMajor, ownMinor] = process.versions.node.split('.').map(Number)
  if (ownMajor < major || (ownMajor === major && ownMinor < minor)) {
    throw new Trouble(`This needs Node.js ${wanted} or newer, and you have ${process.versions.node}. Install a newer Node.js and run the command again.`)
  }
}

/** Whether every package of the lock file is installed in its version; those for other systems may be missing. */
function packagesStand() {
  if (!existsSync('node_modules/.package-lock.json')) return false
  const wanted = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages
  const installed = JSON.parse(readFileSync('node_modules/.package-lock.json', 'utf8')).packages
  return Object.entries(wanted).every(([path, { version, optional }]) =>
    path === '' || (installed[path] ? installed[path].version === version : optional))
}

export async function installPackages() {
  if (packagesStand()) return
  console.log('Installing the packages …')
  const given = ['ci', '--no-audit', '--no-fund']
  const npm = process.env.npm_execpath
  const { ok, output } = npm ? await command(process.execPath, [npm, ...given]) : await command('npm', given)
  if (!ok) throw new Trouble(`${withoutStack(output)}\n\nThe packages can't be installed. Check that this computer reaches the npm registry, then run the command again.`)
}

const filesIn = path => (statSync(path).isDirectory() ? readdirSync(path).sort().flatMap(name => filesIn(join(path, name))) : [path])

/** Changes whenever a built file could. */
function sourceMark() {
  const mark = createHash('sha256')
  const sources = ['src', 'server', 'public', 'index.html', 'vite.config.ts', 'package-lock.json', 'package.json', '.env.local'].filter(existsSync)
  for (const file of sources.flatMap(filesIn).filter(path => !path.endsWith('.d.ts'))) mark.update(file).update(readFileSync(file))
  mark.update(JSON.stringify(Object.entries(process.env).filter(([name]) => name.startsWith('APP_')).sort()))
  return mark.digest('hex')
}

/** @param {string[]} given */
export async function vite(...given) {
  const { ok, output } = await tool('vite/bin/vite.js', 'build', '--logLevel', 'warn', ...given)
  if (!ok) throw new Trouble(`${withoutStack(output)}\n\nThe app can't be built. The lines above say which file stands in the way.`)
}

/** Builds the demo server and the app that calls it, if anything has changed since. */
export async function build() {
  const mark = sourceMark()
  const markFile = 'dist/built-from'
  if (existsSync(markFile) && readFileSync(markFile, 'utf8') === mark) return
  console.log('Building the app …')
  // Built aside and then put in place, so that a running server never finds half an app. Each build writes to a folder
  // of its own, so none needs Vite's lock, which keeps two builds out of one folder.
  const aside = `dist/${process.pid}`
  const demo = (...given) => vite('--mode', 'demo', '--bypass-lock', ...given)
  const results = await Promise.allSettled([demo('--outDir', `${aside}/app`), demo('--ssr', 'server/main.ts', '--outDir', `${aside}/server`)])
  const failed = results.find(({ status }) => status === 'rejected')
  if (failed) {
    rmSync(aside, { recursive: true, force: true })
    throw failed.reason
  }
  mkdirSync('dist', { recursive: true })
  for (const part of ['app', 'server']) {
    rmSync(`dist/${part}`, { recursive: true, force: true })
    renameSync(`${aside}/${part}`, `dist/${part}`)
  }
  rmSync(aside, { recursive: true, force: true })
  writeFileSync(markFile, mark)
}
