/*
 * Sets up Vite for an app served under `/app/`, with `@` standing for `src`. Vue's options API is
 * switched off, so components have to use the composition API.
 */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { builtFiles } from './build/chunks'
import { displayTextTransform } from './build/display-text-transform'
import { pageBuild } from './build/page-build'
import { localBackend } from './local-backend/plugin'
import { localShell } from './local-shell/plugin'
import { sitePages } from './src/settings/legal/site/site-pages'

/**
 * The folder's path ends with a slash, which `slice` cuts off: `/work/app/` becomes `/work/app`.
 */
const root = fileURLToPath(new URL('.', import.meta.url)).slice(0, -1)

export default defineConfig({
  base: '/app/',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  build: {
    rolldownOptions: { output: builtFiles(root) },
  },
  plugins: [
    vue({
      features: { optionsAPI: false },
      template: { compilerOptions: { nodeTransforms: [displayTextTransform] } },
    }),
    pageBuild(),
    sitePages(),
    localBackend(),
    localShell(),
  ],
})
