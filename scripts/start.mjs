// npm start: sets up what is missing, builds what has changed, and starts the app with its demo server.
import { build, installPackages, needNode, run } from './setup.mjs'

await run(async () => {
  needNode()
  await installPackages()
  await build()
  await import('../dist/server/main.js')
})
