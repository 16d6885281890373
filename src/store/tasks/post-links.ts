const LONGEST_LINK = 2000
const LONGEST_SHOWN = 42
/** A share text goes on in Chinese right behind its link. */
const LINK = /https?:\/\/[^\s<>"'\u3000-\u303f\u4e00-\u9fff\uff00-\uffef…]+/i
const AFTER_LINK = /[.,;:!?)\]}>]+$/

/** The link in what was pasted, '' without one. */
export function extractPostLink(pasted: string): string {
  const text = pasted.trim()
  if (/^https?:\/\/[^\s\u3000-\u303f\u4e00-\u9fff\uff00-\uffef]+$/i.test(text)) return text
  return LINK.exec(text)?.[0].replace(AFTER_LINK, '') ?? ''
}

export function isValidPostLink(pasted: string): boolean {
  const link = extractPostLink(pasted)
  return link !== '' && link.length <= LONGEST_LINK
}

/** Host and path, without what everybody knows. */
export function shortLinkText(link: string): string {
  const text = link.trim()
  if (!text) return '链接'
  let shown = text
  try {
    const { hostname, pathname, search } = new URL(text)
    const path = `${pathname}${search}`.replace(/\/$/, '')
    shown = hostname.replace(/^www\./, '') + path
  } catch {
    // shown as it was written
  }
  return shown.length > LONGEST_SHOWN ? `${shown.slice(0, LONGEST_SHOWN - 1)}…` : shown
}
