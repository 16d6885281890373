/*
 * Reads from custom properties on the root element how long the keyboard's transitions last, with
 * fallbacks in milliseconds where a property holds no number. With reduced motion the exported
 * delays are 0.
 */
import { prefersReducedMotion } from '@/platform/display/reduced-motion'

const OPENING = { property: '--cw-keyboard-transition-duration', fallback: 340 }
const CLOSING = { property: '--cw-keyboard-transition-duration-closing', fallback: 360 }

/** A bare number below ten means seconds. */
export function parseCssDurationMs(text: string, fallback: number): number {
  const value = text.trim()
  const number = Number.parseFloat(value)
  if (!Number.isFinite(number)) return fallback
  // Must come before the test for "s": "340ms" ends in "s" too and would become 340000.
  if (value.endsWith('ms')) return number
  return value.endsWith('s') || number < 10 ? number * 1000 : number
}

function rootDurationMs({ property, fallback }: typeof OPENING): number {
  return parseCssDurationMs(getComputedStyle(document.documentElement).getPropertyValue(property), fallback)
}

export function keyboardClosingDurationMs(): number {
  return prefersReducedMotion() ? 0 : rootDurationMs(CLOSING)
}

/** After this long a panel has come or gone. */
export function accessorySettleDelayMs(): number {
  // One delay serves both directions, so the longer wins: 360 with the two fallbacks.
  return prefersReducedMotion() ? 0 : Math.max(rootDurationMs(OPENING), rootDurationMs(CLOSING))
}
