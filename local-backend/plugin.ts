import type { IncomingMessage, ServerResponse } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import type { Plugin, PreviewServer, ViteDevServer } from 'vite'
import { loadForNode } from '../build/load-for-node'
import { settingsFromEnvironment } from './settings'

const OWN_PATHS = /^\/(v1|local|media|corvane)\//
const LOOPBACK = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/

/** The server of a developer's machine, in the same process and on the same address as the page. */
export function localBackend(): Plugin {
  return {
    name: 'local-backend',
    configureServer: (server) => serve(server),
    configurePreviewServer: (server) => serve(server),
  }
}

async function serve(server: ViteDevServer | PreviewServer): Promise<void> {
  if (!server.httpServer) return
  const { createLocalBackend } = await loadForNode<typeof import('./server')>(
    server.config.root,
    'local-backend/server.ts',
  )
  const backend = createLocalBackend(settingsFromEnvironment())
  const listener = getRequestListener((request) => backend.fetch(request), { overrideGlobalObjects: false })
  server.middlewares.use((request: IncomingMessage, response: ServerResponse, next: () => void) => {
    if (!OWN_PATHS.test(request.url ?? '')) return next()
    if (!isOwnPage(request)) {
      response.writeHead(403).end()
      return
    }
    void listener(request, response)
  })
  server.httpServer.on('upgrade', (request: IncomingMessage, socket, head) => {
    if (!request.url?.startsWith('/v1/gateway/ws')) return
    if (isOwnPage(request)) backend.upgrade(request, socket, head)
    else socket.destroy()
  })
  server.httpServer.on('close', () => backend.close())
}

/** No other page in the developer's browser may talk to this server. */
function isOwnPage({ headers }: IncomingMessage): boolean {
  const host = headers.host ?? ''
  if (!LOOPBACK.test(host)) return false
  return !headers.origin || headers.origin === `http://${host}`
}
