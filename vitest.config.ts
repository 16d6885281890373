import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { displayTextTransform } from './build/display-text-transform'

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [vue({ template: { compilerOptions: { nodeTransforms: [displayTextTransform] } } })],
  test: {
    environment: 'happy-dom',
    include: ['{src,local-backend,local-shell,build}/**/*.test.ts'],
    setupFiles: ['build/unit-setup.ts'],
    restoreMocks: true,
    testTimeout: 20_000,
    retry: process.env.CI ? 2 : 0,
  },
})
