import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig, loadEnv, type Plugin } from 'vite'
import { ADDRESSES, checkServer } from './scripts/release.mjs'

/** While developing, the demo server answers on the app's own address and starts afresh when its code changes. */
const demoServer = (): Plugin => ({
  name: 'demo-server',
  apply: 'serve',
  configureServer(vite) {
    vite.middlewares.use((request, response, next) => {
      vite.ssrLoadModule('/server/http/answer.ts').then(module => module.answer(request, response, next)).catch(next)
    })
  },
})

/** Every build but the demo's own, which is made with `--mode demo`, has to know its server. */
const ownServer = (settings: Record<string, string>): Plugin => ({
  name: 'own-server',
  apply: (_config, { command, mode }) => command === 'build' && mode !== 'demo',
  config: () => checkServer(settings),
})

/**
 * What the pages may run and reach: the app itself, and the servers that its settings name. Pictures, films and embedded
 * pages come from wherever the enterprise keeps them.
 */
function contentPolicy(settings: Record<string, string>): Plugin {
  const servers = ADDRESSES.flatMap(name => /^https?:\/\/[^/]+/.exec(settings[name] ?? '') ?? [])
  // On an iPhone, the packaged app's own address begins with capacitor:.
  const app = `'self' capacitor:`
  const policy = {
    'default-src': app,
    'style-src': `${app} 'unsafe-inline'`,
    'font-src': `${app} data:`,
    'worker-src': `${app} blob:`,
    'connect-src': [app, 'blob:', ...new Set(servers)].join(' '),
    'img-src': `${app} data: blob: http: https:`,
    'media-src': `${app} blob: http: https:`,
    'frame-src': `${app} http: https:`,
    'object-src': `'none'`,
    'base-uri': `'none'`,
    'form-action': `'none'`,
  }
  const text = Object.entries(policy).map(([name, sources]) => `${name} ${sources}`).join('; ')
  return { name: 'content-policy', transformIndexHtml: page => page.replace('%CONTENT_POLICY%', text) }
}

/** The component library's icon font names a second source on a foreign host, which the content policy would refuse. */
const ownFonts = (): Plugin => ({
  name: 'own-fonts',
  enforce: 'pre',
  transform: (code, id) => (id.endsWith('/icon/index.css') ? code.replace(/,\s*url\(\/\/[^)]*\) format\([^)]*\)/g, '') : undefined),
})

export default defineConfig(({ isSsrBuild, mode }) => ({
  envPrefix: 'APP_',
  // Every component here and in the component library is written with `setup`: the older way to write them needn't travel.
  define: { __VUE_OPTIONS_API__: false },
  resolve: { alias: { '@': new URL('src', import.meta.url).pathname } },
  plugins: [
    vue(),
    // An icon stands beside its text, or in a button that has a name; read out, it would only be in the way.
    icons({ compiler: 'vue3', scale: 1, iconCustomizer: (_collection, _icon, props) => { props['aria-hidden'] = 'true' } }),
    components({ dirs: [], resolvers: [VantResolver()], dts: false }),
    demoServer(),
    ownServer(loadEnv(mode, import.meta.dirname, 'APP_')),
    ownFonts(),
    contentPolicy(loadEnv(mode, import.meta.dirname, 'APP_')),
  ],
  server: { port: Number(process.env.PORT ?? 5173), strictPort: true },
  // The demo server is built apart from the app: `vite build --mode demo --ssr server/main.ts`.
  build: {
    // Many phones in the field have an old web view.
    target: isSsrBuild ? 'node20' : ['chrome92', 'safari15.4'],
    outDir: isSsrBuild ? 'dist/server' : mode === 'demo' ? 'dist/app' : 'dist/release',
    copyPublicDir: !isSsrBuild,
    emptyOutDir: true,
    reportCompressedSize: false,
  },
}))
