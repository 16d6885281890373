/*
 * Splits the tests into two projects, one with a simulated DOM and one in plain Node, which both
 * extend the shared settings.
 */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { displayTextTransform } from './build/display-text-transform'

/**
 * Vitest reads this config instead of `vite.config.ts`, so the alias and the template transform
 * are repeated here and have to change together.
 */
export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [vue({ template: { compilerOptions: { nodeTransforms: [displayTextTransform] } } })],
  test: {
    // The server's side has no page, and is spared from building one.
    projects: [
      {
        extends: true,
        test: { name: 'page', environment: 'happy-dom', include: ['{src,local-shell}/**/*.test.ts'] },
      },
      {
        extends: true,
        test: { name: 'server', environment: 'node', include: ['{local-backend,build}/**/*.test.ts'] },
      },
    ],
    setupFiles: ['build/unit-setup.ts'],
    restoreMocks: true,
    testTimeout: 20_000,
    hookTimeout: 60_000,
  },
})
