import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { displayTextTransform } from './build/display-text-transform'
import { localBackend } from './local-backend/plugin'

export default defineConfig({
  base: '/app/',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    vue({ template: { compilerOptions: { nodeTransforms: [displayTextTransform] } } }),
    localBackend(),
  ],
  test: {
    environment: 'happy-dom',
    include: ['{src,local-backend,local-shell,build}/**/*.test.ts'],
    setupFiles: ['build/unit-setup.ts'],
    restoreMocks: true,
  },
})
