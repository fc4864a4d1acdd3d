import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig, type Plugin } from 'vite'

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

export default defineConfig(({ isSsrBuild }) => ({
  envPrefix: 'APP_',
  resolve: { alias: { '@': new URL('src', import.meta.url).pathname } },
  plugins: [
    vue(),
    // An icon stands beside its text, or in a button that has a name; read out, it would only be in the way.
    icons({ compiler: 'vue3', scale: 1, iconCustomizer: (_collection, _icon, props) => { props['aria-hidden'] = 'true' } }),
    components({ dirs: [], resolvers: [VantResolver()], dts: false }),
    demoServer(),
  ],
  server: { port: Number(process.env.PORT ?? 5173), strictPort: true },
  // The demo server is built apart from the app: `vite build --ssr server/main.ts`.
  build: {
    // Many phones in the field have an old web view.
    target: isSsrBuild ? 'node20' : ['chrome92', 'safari15'],
    outDir: isSsrBuild ? 'dist/server' : 'dist/app',
    copyPublicDir: !isSsrBuild,
    emptyOutDir: true,
    reportCompressedSize: false,
  },
}))
