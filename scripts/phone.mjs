// npm run phone: builds the app for the enterprise's server and prepares the Android and iOS projects, in `android/` and
// `ios/`. What they need beyond Capacitor's own projects stands in `phone/`. Run it again after every change.
import { cpSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { build, installPackages, needNode, root, run, tool, Trouble } from './setup.mjs'

const ADDRESSES = ['APP_BASE_PATH', 'APP_FILE_PATH', 'APP_UPDATE_NOTICE_PATH']
const FIREBASE = 'phone/android/app/google-services.json'

function edit(file, change) {
  writeFileSync(file, change(readFileSync(file, 'utf8')))
}

function checkSettings(settings) {
  const missing = ADDRESSES.filter(name => !/^https?:\/\/[^/]/.test(settings[name] ?? ''))
  if (missing.length) {
    throw new Trouble(`An app on a phone has to know where its server is. Set ${missing.join(', ')} to full addresses `
      + '(https://…), as environment variables or in .env.local, and run the command again.')
  }
  if (settings.APP_PUSH && !existsSync(FIREBASE)) {
    throw new Trouble(`APP_PUSH is set, but the push service's own settings are missing. Put them at ${FIREBASE}, or unset APP_PUSH.`)
  }
}

async function capacitor(...given) {
  const { ok, output } = await tool('@capacitor/cli/bin/capacitor', ...given)
  if (!ok) throw new Trouble(`${output}\n\nThe phone projects can't be prepared. The lines above say what stands in the way.`)
}

/** Removes the pictures that Capacitor puts into a new project; ours come in their place. */
function removePictures() {
  const resources = 'android/app/src/main/res'
  for (const folder of readdirSync(resources).filter(name => /^(drawable|mipmap)/.test(name))) {
    rmSync(`${resources}/${folder}`, { recursive: true })
  }
  rmSync('ios/App/App/Assets.xcassets/Splash.imageset', { recursive: true, force: true })
}

await run(async () => {
  needNode()
  await installPackages()
  const { loadEnv } = await import('vite')
  const settings = loadEnv('production', root, 'APP_')
  checkSettings(settings)
  Object.assign(process.env, settings)
  await build()

  console.log('Preparing the phone projects …')
  for (const platform of ['android', 'ios']) {
    await capacitor(existsSync(platform) ? 'sync' : 'add', platform)
  }
  removePictures()
  for (const platform of ['android', 'ios']) cpSync(`phone/${platform}`, platform, { recursive: true })

  const plainHttp = ADDRESSES.some(name => settings[name].startsWith('http:'))
  for (const file of ['android/app/src/main/AndroidManifest.xml', 'ios/App/App/Info.plist']) {
    edit(file, text => text.replace('{{plainHttp}}', String(plainHttp)))
  }
  const { version, versionCode } = JSON.parse(readFileSync('package.json', 'utf8'))
  edit('android/app/build.gradle', text => text
    .replace(/versionCode .*/, `versionCode ${versionCode}`)
    .replace(/versionName .*/, `versionName "${version}"`))
  edit('ios/App/App.xcodeproj/project.pbxproj', text => text
    .replace(/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${versionCode};`)
    .replace(/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`))

  console.log('Done. Open android/ in Android Studio, and ios/App/App.xcworkspace in Xcode (on a Mac), to build the apps.')
})
