import { createReadStream } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'

/** The server strips the app's own path from `url` on the way; `originalUrl` keeps it. */
type PageRequest = IncomingMessage & { originalUrl?: string }
type Handler = (request: PageRequest, response: ServerResponse, next: () => void) => void

const APP = '/app/'
const FILE_PATH = /\.(?!html$)[a-z0-9]+$/i

/** What lies at the server's root, outside the app's own path: the way to the app and its icon. */
export function serveSiteRoot(iconFile: string): Handler {
  return (request, response, next) => {
    const path = pathOf(request)
    if (path === '/' || path === '/app') {
      response.writeHead(302, { Location: `/app/${queryOf(request)}` }).end()
    } else if (path === '/brand-icon.png') {
      response.writeHead(200, { 'Content-Type': 'image/png' })
      createReadStream(iconFile).pipe(response)
    } else {
      next()
    }
  }
}

/** A file that doesn't exist isn't a page of the app: scripts and versions must fail, not read HTML. */
export function refuseMissingFiles(exists: (path: string) => boolean): Handler {
  return (request, response, next) => {
    const path = pathOf(request)
    if (!FILE_PATH.test(path) || !path.startsWith(APP) || exists(path.slice(APP.length))) next()
    else response.writeHead(404).end()
  }
}

/** The name of a built file changes with what it holds, so the browser needn't ask for it again. */
export function keepBuiltFiles(request: PageRequest, response: ServerResponse, next: () => void): void {
  if (pathOf(request).startsWith(`${APP}assets/`)) {
    response.setHeader('Cache-Control', 'public, max-age=31536000, immutable')
  }
  next()
}

export function serveVersion(buildId: string): Handler {
  return (request, response, next) => {
    if (pathOf(request) !== '/app/version.json') return next()
    response.writeHead(200, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' })
    response.end(JSON.stringify({ buildId }))
  }
}

function pathOf({ originalUrl, url = '/' }: PageRequest): string {
  return (originalUrl ?? url).split(/[?#]/, 1)[0] ?? '/'
}

function queryOf({ url = '/' }: PageRequest): string {
  const at = url.indexOf('?')
  return at < 0 ? '' : url.slice(at)
}
