/*
 * Starts a Vite server from settings given in code and returns the address of the stage page
 * together with a function that stops the server. The caller has to call that function when done.
 */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { createServer } from 'vite'

const root = fileURLToPath(new URL('../..', import.meta.url))

/** Serves the page stack with sample pages in it, without the rest of the phone. */
export async function startStage(): Promise<{ url: string; close: () => Promise<void> }> {
  const server = await createServer({
    root,
    configFile: false,
    cacheDir: `${root}/node_modules/.vite-stage`,
    logLevel: 'error',
    resolve: { alias: { '@': `${root}/src` } },
    optimizeDeps: { entries: ['e2e/navigation/stage.html'] },
    server: { host: '127.0.0.1', port: 0, watch: null, hmr: { overlay: false } },
    plugins: [vue()],
  })
  await server.listen()
  // Port 0 lets the system choose a free port, so the real number is known only once listen has
  // finished.
  const address = server.httpServer?.address()
  if (!address || typeof address === 'string') throw new Error('The stage has no port')
  return { url: `http://127.0.0.1:${address.port}/e2e/navigation/stage.html`, close: () => server.close() }
}
