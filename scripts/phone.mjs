// npm run phone: builds the app for the enterprise's server and prepares the Android and iOS projects, in `android/` and
// `ios/`. What they need beyond Capacitor's own projects stands in `phone/`. Run it again after every change.
import { createHash } from 'node:crypto'
import { cpSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { ADDRESSES, buildRelease, serverSettings } from './release.mjs'
import { installPackages, needNode, run, tool, Trouble } from './setup.mjs'

const RESOURCES = 'android/app/src/main/res'
const XCODE_PROJECT = 'ios/App/App.xcodeproj/project.pbxproj'
const FIREBASE = 'phone/android/app/google-services.json'

/** The least that today's tools and stores take. A project keeps what it was made for. */
const TARGETS = [
  { platform: 'android', file: 'android/variables.gradle', target: /targetSdkVersion = (\d+)/, least: 36 },
  { platform: 'ios', file: XCODE_PROJECT, target: /IPHONEOS_DEPLOYMENT_TARGET = ([\d.]+)/, least: 15 },
]

function needCurrentProjects() {
  const old = TARGETS.filter(({ platform, file, target, least }) => {
    const [, found] = target.exec(existsSync(file) ? readFileSync(file, 'utf8') : '') ?? []
    return existsSync(platform) && !(Number(found) >= least)
  })
  if (!old.length) return
  const folders = old.map(({ platform }) => `${platform}/`).join(' and ')
  throw new Trouble(`An older version has made ${folders}, and today's tools and stores refuse what comes of that. Move ${folders} away and run the command again, which starts anew.`)
}

/** Where a change finds nothing to replace, the app would be built without it. */
function edit(file, ...changes) {
  const edited = changes.reduce((text, [old, by]) => {
    if (!text.match(old)) throw new Trouble(`${file} can't be prepared: nothing in it looks like ${old}.`)
    return text.replace(old, by)
  }, readFileSync(file, 'utf8'))
  writeFileSync(file, edited)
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
  if (readFileSync(XCODE_PROJECT, 'utf8').includes(file)) return
  const ownId = id => createHash('sha256').update(file + id).digest('hex').slice(0, id.length).toUpperCase()
  const asFile = line => line.replaceAll(like, file).replace(/\b[0-9A-F]{24}\b/g, ownId)
  edit(XCODE_PROJECT, [new RegExp(`^.* ${like}\\b.*\\n`, 'gm'), line => line + asFile(line)])
}

await run(async () => {
  needNode('22')
  needCurrentProjects()
  await installPackages()
  const settings = await serverSettings(ADDRESSES)
  if (settings.APP_PUSH && !existsSync(FIREBASE)) {
    throw new Trouble(`APP_PUSH is set, but the push service's own settings are missing. Put them at ${FIREBASE}, or unset APP_PUSH.`)
  }
  await buildRelease()

  const { version, versionCode } = JSON.parse(readFileSync('package.json', 'utf8'))

  console.log('Preparing the Android project …')
  await prepare('android')
  edit('android/app/build.gradle', [/versionCode .*/, `versionCode ${versionCode}`], [/versionName .*/, `versionName "${version}"`])

  console.log('Preparing the iOS project …')
  await prepare('ios')
  edit('ios/App/App/Info.plist', [/{{plainHttp}}/, plainHttp(settings)])
  for (const file of ['MainViewController.swift', 'DocumentsPlugin.swift', 'UploadPlugin.swift']) addToProject(file, 'AppDelegate.swift')
  addToProject('PrivacyInfo.xcprivacy', 'config.xml')
  edit(XCODE_PROJECT,
    [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${versionCode};`],
    [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`])

  console.log('Done. Open android/ in Android Studio, and ios/App/App.xcodeproj in Xcode (on a Mac), to build the apps.')
})
