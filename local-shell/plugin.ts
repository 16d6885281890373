/*
 * Bundles the simulated phone into one script and puts it first in the head of the page, for both
 * the development and the preview server. The script is built at the first request and kept in
 * memory. In development a changed source file drops it, and the next request builds it anew. In
 * preview the plugin also answers page requests itself, reading the built index.html and adding
 * the tag.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { resolve } from 'node:path'
import { build, type Plugin } from 'vite'

const SCRIPT_PATH = '/local-shell/phone.js'
const SCRIPT_TAG = `<script src="${SCRIPT_PATH}"></script>`

type Next = (error?: unknown) => void

/**
 * The phone around the page, on the servers of a developer's machine. Its script comes before all others,
 * as a real phone's does. A build holds nothing of it: previewing one adds the script on the way out.
 */
export function localShell(): Plugin {
  let root = ''
  let outDir = ''
  let script: Promise<string> | null = null

  async function serveScript(response: ServerResponse): Promise<void> {
    // The promise is kept and not its text, so requests that arrive during a build share that
    // build.
    script ??= buildPhoneScript(root)
    response.writeHead(200, { 'Content-Type': 'text/javascript', 'Cache-Control': 'no-store' })
    response.end(await script)
  }

  async function servePage(response: ServerResponse): Promise<void> {
    const page = await readFile(resolve(root, outDir, 'index.html'), 'utf8')
    response.writeHead(200, { 'Content-Type': 'text/html', 'Cache-Control': 'no-store' })
    // A function as the replacement keeps dollar signs in the tag from being read as replacement
    // patterns.
    response.end(page.replace('<head>', () => `<head>${SCRIPT_TAG}`))
  }

  return {
    name: 'local-shell',
    apply: 'serve',
    // Both paths are known only once the configuration is resolved; the handlers below read them
    // at request time.
    configResolved(config) {
      root = config.root
      outDir = config.build.outDir
    },
    configureServer(server) {
      server.watcher.on('all', (_event, file) => {
        if (file.includes('/local-shell/')) script = null
      })
      // Registered directly in the hook, this runs before Vite's own middlewares, which therefore
      // never get to answer the script's path.
      server.middlewares.use((request, response, next: Next) => {
        if (pathOf(request) === SCRIPT_PATH) serveScript(response).catch(next)
        else next()
      })
    },
    configurePreviewServer(server) {
      server.middlewares.use((request, response, next: Next) => {
        if (pathOf(request) === SCRIPT_PATH) serveScript(response).catch(next)
        else if (asksForPage(request)) servePage(response).catch(next)
        else next()
      })
    },
    transformIndexHtml: (page) => page.replace('<head>', () => `<head>${SCRIPT_TAG}`),
  }
}

/**
 * Builds without the project's configuration and writes nothing to disk. The iife format makes one
 * classic script, which the plain script tag runs at once, ahead of the page's deferred modules.
 */
async function buildPhoneScript(root: string): Promise<string> {
  const result = await build({
    root,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    build: {
      write: false,
      minify: false,
      modulePreload: false,
      rolldownOptions: { input: resolve(root, 'local-shell/phone.ts'), output: { format: 'iife' } },
    },
  })
  // A build may return one result, a list of them or a watcher; only a result has an output to
  // read.
  const [output] = [result].flat()
  if (!output || !('output' in output)) throw new Error('the phone script was not built')
  return output.output[0].code
}

function asksForPage(request: IncomingMessage): boolean {
  const path = pathOf(request)
  // A path with a file extension is no page, unless the file is called index: /app/chat and
  // /app/index.html pass, /app/main.js does not.
  const isPage = path.startsWith('/app/') && !/(?<!\/index)\.[a-z0-9]+$/i.test(path)
  return request.method === 'GET' && isPage && Boolean(request.headers.accept?.includes('text/html'))
}

function pathOf({ url = '/' }: IncomingMessage): string {
  // Cuts the query and the fragment off, so /app/chat?x=1 gives /app/chat.
  return url.split(/[?#]/, 1)[0] ?? '/'
}
