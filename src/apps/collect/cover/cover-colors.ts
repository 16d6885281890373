/*
 * Derives CSS variables from a cover's colour: the normalized colour itself and two paler mixtures
 * of it with white.
 */
import { COLLECT_COVER_COLOR_HEX } from '../data/collect-records'
import { normalizeCollectHexColor } from '../data/hex-color'

export const DEFAULT_COVER_COLOR_HEX = '#F5E7AE'

/** What covers, pages and editors take from a cover's colour. */
export function coverColorVars(color: string): Record<string, string> {
  const hex = normalizeCollectHexColor(color, COLLECT_COVER_COLOR_HEX.oat)
  return {
    '--collect-cover-source': hex,
    '--collect-paper-alt': towardWhite(hex, 0.86),
    '--collect-accent': towardWhite(hex, 0.56),
  }
}

function towardWhite(hex: string, factor: number): string {
  const channels = [1, 3, 5].map((at) => {
    // Factor 0 keeps the channel, 1 gives white: F5 is 245, and 0.86 makes it 34.3 + 219.3 =
    // 253.6, rounded to FE.
    const mixed = parseInt(hex.slice(at, at + 2), 16) * (1 - factor) + 255 * factor
    return Math.round(mixed).toString(16).padStart(2, '0')
  })
  return `#${channels.join('')}`.toUpperCase()
}
