const SAFE_SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:'])
// eslint-disable-next-line no-control-regex -- browsers skip these inside a scheme
const IGNORED = /[\u0000-\u0020]/g

/** The address of a link or picture in someone's text, or "#" when it could run or carry anything. */
export function safeRichTextUrl(url: string): string {
  try {
    // An address without a scheme belongs to this page's own origin.
    const { protocol } = new URL(url.replace(IGNORED, ''), 'https://page.invalid')
    return SAFE_SCHEMES.has(protocol) ? url.trim() : '#'
  } catch {
    return '#'
  }
}
