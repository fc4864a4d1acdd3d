// npm run build: builds the app for the enterprise's own web server.
import { buildRelease, serverSettings } from './release.mjs'
import { installPackages, needNode, run } from './setup.mjs'

await run(async () => {
  needNode()
  await installPackages()
  await serverSettings()
  await buildRelease()
  console.log('Done. The app is in dist/release.')
})
