import { createHash } from 'node:crypto'

const INLINE_SCRIPT = /<script(?![^>]*\ssrc=)[^>]*>([\s\S]*?)<\/script>/g

/**
 * Only the page's own scripts run: those of its origin, and the inline ones that the build put there.
 * Pictures, sound, film and fonts may also come from the store where people's files lie.
 */
export function contentSecurityPolicy(html: string, connectTo: string[]): string {
  const inline = [...html.matchAll(INLINE_SCRIPT)].map(([, code = '']) => `'sha256-${sha256(code)}'`)
  const files = "'self' data: blob: https:"
  return Object.entries({
    'default-src': "'self'",
    'script-src': ["'self'", ...inline].join(' '),
    'style-src': "'self' 'unsafe-inline'",
    'img-src': files,
    'media-src': files,
    'font-src': files,
    'connect-src': ["'self'", 'data:', 'blob:', ...connectTo].join(' '),
    'worker-src': "'self' blob:",
    'object-src': "'none'",
    'base-uri': "'none'",
    'form-action': "'self'",
  })
    .map(([directive, sources]) => `${directive} ${sources}`)
    .join('; ')
}

function sha256(code: string): string {
  return createHash('sha256').update(code).digest('base64')
}
