import type { CreateDomain } from '../context'

const LINKS = {
  xiaohongshuUrl: 'https://example.com/red/velmora',
  douyinUrl: 'https://example.com/video/velmora',
}

/** Where the makers can be found, and which version the app shop has. */
export const officialLinks: CreateDomain = () => ({
  open: ['/v1/official-social-links', '/v1/app-store-metadata'],
  routes(app) {
    app.get('/v1/official-social-links', (context) => context.json(LINKS))
    app.get('/v1/app-store-metadata', (context) => context.json({ storeVersion: '1.11.0' }))
  },
})
