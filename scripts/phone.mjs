// npm run phone: builds the app for the enterprise's server and prepares the Android and iOS projects, in `android/` and
// `ios/`. What they need beyond Capacitor's own projects stands in `phone/`. Run it again after every change.
import { createHash } from 'node:crypto'
import { cpSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { build, installPackages, needNode, root, run, tool, Trouble } from './setup.mjs'

const ADDRESSES = ['APP_BASE_PATH', 'APP_FILE_PATH', 'APP_UPDATE_NOTICE_PATH']
const SIGN_IN = ['APP_PUBLIC_KEY', 'APP_CLIENT_MARKER', 'APP_SHORT_MARKER']
const RESOURCES = 'android/app/src/main/res'
const XCODE_PROJECT = 'ios/App/App.xcodeproj/project.pbxproj'
const FIREBASE = 'phone/android/app/google-services.json'

function edit(file, change) {
  writeFileSync(file, change(readFileSync(file, 'utf8')))
}

function checkSettings(settings) {
  const vague = ADDRESSES.filter(name => !/^https?:\/\/[^/]/.test(settings[name] ?? ''))
  const missing = SIGN_IN.filter(name => !settings[name])
  if (vague.length || missing.length) {
    throw new Trouble([
      'An app on a phone has to know its server. Set these as environment variables or in .env.local, and run the command again:',
      ...vague.map(name => `  ${name}  a full address (https://…)`),
      ...missing.map(name => `  ${name}  as the server has it, for signing in`),
    ].join('\n'))
  }
  if (settings.APP_PUSH && !existsSync(FIREBASE)) {
    throw new Trouble(`APP_PUSH is set, but the push service's own settings are missing. Put them at ${FIREBASE}, or unset APP_PUSH.`)
  }
}

async function capacitor(...given) {
  const { ok, output } = await tool('@capacitor/cli/bin/capacitor', ...given)
  if (!ok) throw new Trouble(`${output}\n\nThe phone projects can't be prepared. The lines above say what stands in the way.`)
}

async function prepare(platform) {
  await capacitor(existsSync(platform) ? 'sync' : 'add', platform)
  // Our own pictures come in place of those that Capacitor puts into a new project.
  const pictures = platform === 'ios'
    ? ['ios/App/App/Assets.xcassets/Splash.imageset']
    : readdirSync(RESOURCES).filter(name => /^(drawable|mipmap)/.test(name)).map(name => `${RESOURCES}/${name}`)
  for (const folder of pictures) rmSync(folder, { recursive: true, force: true })
  cpSync(`phone/${platform}`, platform, { recursive: true })
}

/**
 * What an iPhone may fetch without a certificate: films and web pages, which come from wherever the enterprise keeps them.
 * Where a server has none either, the one key that covers everything has to stand alone, or it doesn't count.
 */
function plainHttp(settings) {
  const keys = ADDRESSES.some(name => settings[name].startsWith('http:'))
    ? ['NSAllowsArbitraryLoads']
    : ['NSAllowsArbitraryLoadsForMedia', 'NSAllowsArbitraryLoadsInWebContent']
  return keys.map(key => `<key>${key}</key><true/>`).join('')
}

/** Makes a file part of the iPhone app: the Xcode project names it wherever it names another file of its kind. */
function addToProject(file, like) {
  const naming = new RegExp(`^.* ${like}\\b.*\\n`, 'gm')
  const ownId = id => createHash('sha256').update(file + id).digest('hex').slice(0, id.length).toUpperCase()
  const asFile = line => line.replaceAll(like, file).replace(/\b[0-9A-F]{24}\b/g, ownId)
  edit(XCODE_PROJECT, project => {
    if (project.includes(file)) return project
    if (!naming.test(project)) throw new Trouble(`${file} can't become part of the iPhone app: its Xcode project has no ${like}.`)
    return project.replace(naming, line => line + asFile(line))
  })
}

await run(async () => {
  needNode()
  await installPackages()
  const { loadEnv } = await import('vite')
  const settings = loadEnv('production', root, 'APP_')
  checkSettings(settings)
  Object.assign(process.env, settings)
  await build()

  const { version, versionCode } = JSON.parse(readFileSync('package.json', 'utf8'))

  console.log('Preparing the Android project …')
  await prepare('android')
  edit('android/app/build.gradle', text => text
    .replace(/versionCode .*/, `versionCode ${versionCode}`)
    .replace(/versionName .*/, `versionName "${version}"`))

  console.log('Preparing the iOS project …')
  await prepare('ios')
  edit('ios/App/App/Info.plist', text => text.replace('{{plainHttp}}', plainHttp(settings)))
  for (const file of ['SceneDelegate.swift', 'MainViewController.swift', 'DocumentsPlugin.swift']) addToProject(file, 'AppDelegate.swift')
  addToProject('PrivacyInfo.xcprivacy', 'config.xml')
  edit(XCODE_PROJECT, text => text
    .replace(/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${versionCode};`)
    .replace(/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`))

  console.log('Done. Open android/ in Android Studio, and ios/App/App.xcworkspace in Xcode (on a Mac), to build the apps.')
})
