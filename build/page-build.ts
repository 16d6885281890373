import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Plugin } from 'vite'
import { asciiScripts } from './ascii-scripts'
import { contentSecurityPolicy } from './content-security-policy'
import { buildFirstFrameScript } from './first-frame-script'
import { iconFont } from './icon-font'
import { legacyStyles } from './legacy-styles'
import { preloadLinks } from './preload-links'
import { keepBuiltFiles, refuseMissingFiles, serveSiteRoot, serveVersion } from './page-server'

/** Web views of phones that are still in use; what they lack at run time is added by the entry. */
const OLDEST_BROWSERS = ['chrome80', 'safari14']

/** All that the page needs beside its modules: first frame, security policy, build id, version, icons. */
export function pageBuild(): Plugin[] {
  const buildId = new Date().toISOString()
  return [buildIdentity(buildId), pageHead(), siteRoot(), iconFont(), legacyStyles(), asciiScripts()]
}

function buildIdentity(buildId: string): Plugin {
  return {
    name: 'page-build-identity',
    config: () => ({
      define: { 'import.meta.env.VITE_BUILD_ID': JSON.stringify(buildId) },
      // The one large chunk is the dictionary of Traditional Chinese, which few ever load.
      build: { target: OLDEST_BROWSERS, chunkSizeWarningLimit: 1200 },
    }),
    configureServer: (server) => void server.middlewares.use(serveVersion(buildId)),
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'version.json', source: JSON.stringify({ buildId }) })
    },
  }
}

function pageHead(): Plugin {
  let root = ''
  let servers: unknown[] = []
  return {
    name: 'page-head',
    configResolved: (config) => {
      root = config.root
      servers = [config.env.VITE_API_ORIGIN, config.env.VITE_API_TEST_ORIGIN]
    },
    transformIndexHtml: {
      order: 'post',
      async handler(html, { bundle }) {
        const script = await buildFirstFrameScript(root, OLDEST_BROWSERS)
        const page = html.replace('<!-- first frame -->', () => `<script>${script}</script>`)
        const policy = contentSecurityPolicy(page, servers.flatMap(connections))
        const meta = `<meta http-equiv="Content-Security-Policy" content="${policy}" />`
        return {
          html: page.replace('<!-- security policy -->', meta),
          tags: preloadLinks(bundle),
        }
      },
    },
  }
}

function siteRoot(): Plugin {
  return {
    name: 'site-root',
    configureServer({ middlewares, config }) {
      middlewares.use(serveSiteRoot(`${config.publicDir}/brand-icon.png`))
      // By then every module and file that exists has been served.
      return () => void middlewares.use(refuseMissingFiles(() => false))
    },
    configurePreviewServer({ middlewares, config }) {
      const built = resolve(config.root, config.build.outDir)
      middlewares.use(serveSiteRoot(`${built}/brand-icon.png`))
      middlewares.use(refuseMissingFiles((path) => existsSync(`${built}/${path}`)))
      middlewares.use(keepBuiltFiles)
    },
  }
}

/** The page in a phone has an origin of its own and speaks to the server's. */
function connections(server: unknown): string[] {
  if (typeof server !== 'string' || !server) return []
  const { origin } = new URL(server)
  return [origin, origin.replace(/^http/, 'ws')]
}
