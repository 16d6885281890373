/*
 * Works out the colours of paper, lines, tape and ink for light and dark display. Colours come in
 * as hex, are normalised, and go through HSL when lightness has to change, then back to upper-case
 * hex. Paper and tape are darkened only above a certain lightness, so colours that are dark enough
 * already stay as they are. Ink is picked by luminance instead, which weighs the channels by how
 * bright they look.
 */
import { normalizeCollectHexColor } from '../data/hex-color'
import { DEFAULT_PAGE_COLOR_HEX } from '../data/normalize-folder'

export type ColorScheme = 'light' | 'dark'
export type CollectColorRole = 'paper' | 'tape'

/** From this luminance down, light ink stands out more than dark ink. */
const INK_TURNS_LIGHT = 0.19

interface Hsl {
  h: number
  s: number
  l: number
}

export function normalizePageColor(color: string): string {
  return normalizeCollectHexColor(color, DEFAULT_PAGE_COLOR_HEX)
}

/** A colour that the user chose for paper or tape, as it looks with less light on it. */
export function adaptCollectColor(color: string, scheme: ColorScheme, role: CollectColorRole): string {
  if (scheme === 'light') return color
  return role === 'tape' ? darkTape(color) : darkPaper(color)
}

/** The lines on a paper of this colour. */
export function patternColor(paper: string, scheme: ColorScheme): string {
  if (scheme === 'light') {
    // Moves each channel 23% of the way towards 90. For #FAF8F4 the red 250 becomes 250 - 36.8 =
    // 213.2, written as D5.
    return toHex(channelsOf(normalizePageColor(paper)).map((channel) => channel + (90 - channel) * 0.23))
  }
  const dark = toHsl(darkPaper(paper))
  return fromHsl({ ...dark, l: Math.min(0.58, dark.l + 0.16) })
}

export function darkPaper(color: string): string {
  const hex = normalizePageColor(color)
  const hsl = toHsl(hex)
  if (hsl.l <= 0.42) return hex
  const channels = channelsOf(hex)
  const chroma = (Math.max(...channels) - Math.min(...channels)) / 255
  // At lightness 0.42 the chroma is 0.84 times the saturation, so dividing by 0.84 keeps the
  // chroma the paper had, up to the cap. #FAF8F4 spans 6 steps between its channels, and so does
  // its dark form #6E6C68.
  return fromHsl({ h: hsl.h, s: Math.min(0.42, chroma / 0.84), l: 0.42 })
}

function darkTape(color: string): string {
  const hex = normalizePageColor(color)
  const hsl = toHsl(hex)
  return hsl.l <= 0.62 ? hex : fromHsl({ h: hsl.h, s: Math.min(hsl.s * 0.55, 0.42), l: 0.52 })
}

/** What is written on a paper of this colour, so that it can be read. */
export function paperInkVars(paper: string): Record<'--collect-ink' | '--collect-ink-soft', string> {
  return luminanceOf(normalizePageColor(paper)) > INK_TURNS_LIGHT
    ? { '--collect-ink': '#2E2622', '--collect-ink-soft': '#6A5F58' }
    : { '--collect-ink': '#FFFFFF', '--collect-ink-soft': '#FFFAF0' }
}

function luminanceOf(hex: string): number {
  const [r = 0, g = 0, b = 0] = channelsOf(hex).map((channel) => {
    const part = channel / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * r + 0.7152 * g + 0.0722 * b
}

/**
 * Expects "#" and six digits; a shorter form would give NaN, so callers normalise first.
 */
const channelsOf = (hex: string): number[] => [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16))

const toHex = (channels: number[]): string =>
  `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`.toUpperCase()

function toHsl(hex: string): Hsl {
  const [r = 0, g = 0, b = 0] = channelsOf(hex).map((channel) => channel / 255)
  const max = Math.max(r, g, b)
  const chroma = max - Math.min(r, g, b)
  const l = max - chroma / 2
  // Greys leave here, since the hue below divides by chroma.
  if (!chroma) return { h: 0, s: 0, l }
  const sector = max === r ? (g - b) / chroma : max === g ? (b - r) / chroma + 2 : (r - g) / chroma + 4
  // The sector is negative when red leads and blue exceeds green: -0.5 gives -30, which the added
  // 360 turns into 330.
  return { h: (sector * 60 + 360) % 360, s: chroma / (1 - Math.abs(2 * l - 1)), l }
}

function fromHsl({ h, s, l }: Hsl): string {
  const chroma = (1 - Math.abs(2 * l - 1)) * s
  const between = chroma * (1 - Math.abs(((h / 60) % 2) - 1))
  const [r = 0, g = 0, b = 0] =
    [
      [chroma, between, 0],
      [between, chroma, 0],
      [0, chroma, between],
      [0, between, chroma],
      [between, 0, chroma],
      [chroma, 0, between],
    ][Math.floor(h / 60) % 6] ?? []
  // Adding l - chroma / 2 lifts all three channels alike, so that their middle lies at the wanted
  // lightness.
  return toHex([r, g, b].map((channel) => (channel + l - chroma / 2) * 255))
}
