import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from './vite.config.ts'

export default defineConfig(environment => mergeConfig(viteConfig(environment), {
  test: {
    projects: [
      { extends: true, test: { name: 'unit', include: ['tests/**/*.test.ts'], exclude: ['tests/browser/**'] } },
      // These drive the built app in a real browser; the set-up builds it and starts one browser for all files.
      {
        extends: true,
        test: {
          name: 'browser', include: ['tests/browser/**/*.test.ts'], globalSetup: 'tests/browser/setup.ts',
          // A machine may have other work to do.
          testTimeout: 180_000, hookTimeout: 120_000, expect: { poll: { timeout: 15_000 } },
        },
      },
    ],
  },
}))
