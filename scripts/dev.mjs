// npm run dev: sets up what is missing, then starts Vite, which shows every change at once.
import { installPackages, needNode, run } from './setup.mjs'

await run(async () => {
  needNode()
  await installPackages()
  await import('../node_modules/vite/bin/vite.js')
})
