/**
 * Checks, mixes and compares colours and builds CSS fills from them. Channels are computed for
 * six-digit hex only; the mixing functions hand other notations back unchanged, so they can be
 * chained on any text.
 */
const HEX = /^#[0-9a-f]{6}$/i
const OWN_COLOR = '#FEE500'

export function isHexColor(value: unknown): value is string {
  // Nothing is trimmed here, so a colour with a space around it fails; hexToRgba and mixWithWhite
  // trim first.
  return typeof value === 'string' && HEX.test(value)
}

export function hexColorOr(value: unknown, fallback: string): string {
  return isHexColor(value) ? value : fallback
}

const channelsOf = (color: string): number[] =>
  [1, 3, 5].map((start) => parseInt(color.slice(start, start + 2), 16))

/** Other notations stay as they are. */
export function hexToRgba(color: string, alpha: number): string {
  const hex = color.trim()
  return isHexColor(hex) ? `rgba(${channelsOf(hex).join(', ')}, ${alpha})` : color
}

/** `weight` is the colour's share. */
export function mixWithWhite(color: string, weight: number): string {
  const hex = color.trim()
  if (!isHexColor(hex)) return color
  const share = Math.min(1, Math.max(0, weight))
  // '#FF0000' with a share of 0.45 keeps red at 255 and lifts the others to 140, which gives
  // '#ff8c8c'.
  const mixed = channelsOf(hex).map((channel) => Math.round(channel * share + 255 * (1 - share)))
  return `#${mixed.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`
}

export function translucentTint(
  color: string | null | undefined,
  weight = 0.42,
  alpha = 0.52,
  fallback = OWN_COLOR,
): string {
  // Mixing has to come first, because the rgba text would pass through mixWithWhite unmixed.
  return hexToRgba(mixWithWhite(color?.trim() || fallback, weight), alpha)
}

export function bubbleFill(color: string, opacity: number): string {
  return opacity >= 1 ? color : hexToRgba(color, opacity)
}

export function bubbleGradient(from: string, to: string, opacity = 1): string {
  const start = bubbleFill(from, opacity)
  // Equal ends, letter case aside, need no gradient and give a plain colour.
  if (from.toLowerCase() === to.toLowerCase()) return start
  return `linear-gradient(135deg, ${start}, ${bubbleFill(to, opacity)})`
}

/** So that two ways of writing one colour are equal. */
export function normalizeCssColor(value: string | null | undefined): string {
  const color = (value ?? '').trim().toLowerCase()
  const short = /^#([0-9a-f]{3})$/.exec(color)?.[1]
  // '#FA0' becomes '#ffaa00'.
  if (short) return `#${[...short].map((digit) => digit + digit).join('')}`
  const rgb = /^rgb\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*\)$/.exec(color)
  // Number drops leading zeros and join leaves no spaces. Hex and rgb forms of one colour still
  // differ afterwards.
  if (rgb) return `rgb(${rgb.slice(1).map(Number).join()})`
  const rgba = /^rgba\(\s*([\d.]+)\s*,\s*([\d.]+)\s*,\s*([\d.]+)\s*,\s*([\d.]+)\s*\)$/.exec(color)
  return rgba ? `rgba(${rgba.slice(1).map(Number).join()})` : color
}
