/*
 * Turns a seed, such as an id, into one tone of a palette, so that the same seed and style give
 * the same colours each time without anything being stored. The seed is trimmed, hashed and
 * reduced to an index, and the trimmed style name picks the palette. The exported functions shape
 * that one tone into a plain tint, a background or a class with custom properties, so an element
 * may mix them and still match.
 */
import {
  AVATAR_FALLBACK_PALETTES,
  rgba,
  type AvatarPaletteStyle,
  type AvatarPaletteTone,
} from './avatar-palettes'

/** Classes and custom properties for an element that shows a tone; `avatar-tone.css` paints them. */
export interface AvatarTone {
  className: string
  style: Record<`--af-${string}`, string>
}

/**
 * Indexes run from 0 to 5. Another number here moves existing seeds to other tones, and an index
 * past the end of a palette yields null.
 */
const TONES = 6

export function avatarPaletteStyle(style: string | null | undefined): AvatarPaletteStyle {
  const name = style?.trim() ?? ''
  // Only own keys count; an inherited name such as `toString` would otherwise pass as a palette.
  return Object.hasOwn(AVATAR_FALLBACK_PALETTES, name) ? (name as AvatarPaletteStyle) : 'cheese'
}

/**
 * Only the shift wraps to 32 bits, the sum doesn't, so cutting the sum to 32 bits as well would
 * recolour longer seeds. The absolute value keeps the remainder in avatarPaletteIndex from being
 * negative. For "abc" the steps are 177670, 5863208 and 193485963, which leaves index 3.
 */
export function djb2Hash(text: string): number {
  let hash = 5381
  for (let at = 0; at < text.length; at++) hash = (hash << 5) + hash + text.charCodeAt(at)
  return Math.abs(hash)
}

export function avatarPaletteIndex(seed: string): number {
  return djb2Hash(seed.trim()) % TONES
}

/** Null for a blank seed, as with everything below that takes one. */
export function avatarTintColor(seed: string | null | undefined, style?: string | null): string | null {
  return toneOf(seed, style)?.tint ?? null
}

export function avatarSoftBackground(seed: string | null | undefined, style?: string | null): string | null {
  const tint = avatarTintColor(seed, style)
  return tint && `radial-gradient(80% 70% at 50% 50%, ${rgba(tint, 0.42)}, transparent 72%)`
}

/** A flat colour in the form of a picture, so that it can lie over another background. */
export function avatarCardBackground(seed: string | null | undefined, style?: string | null): string | null {
  const tint = avatarTintColor(seed, style)
  return tint && `linear-gradient(${rgba(tint, 0.42)}, ${rgba(tint, 0.42)})`
}

export function avatarFaceTone(seed: string | null | undefined, style?: string | null): AvatarTone | null {
  const tone = toneOf(seed, style)
  if (!tone) return null
  const hasRing = tone.ring ? ' has-ring' : ''
  return { className: `avatar-fallback-tone is-${tone.treatment}${hasRing}`, style: propertiesOf(tone) }
}

/** For somebody of whom nothing is known. */
export function unspecifiedAvatarTone(): AvatarTone {
  return {
    className: 'avatar-fallback-tone is-unspecified',
    style: propertiesOf({
      plate: '#F1EADF',
      ink: '#68563B',
      plateNight: '#3E362E',
      inkNight: '#F6EDE3',
      callFace: '#3E362E',
      callInk: '#F6EDE3',
    }),
  }
}

function toneOf(seed: string | null | undefined, style?: string | null): AvatarPaletteTone | null {
  if (!seed?.trim()) return null
  return AVATAR_FALLBACK_PALETTES[avatarPaletteStyle(style)]()[avatarPaletteIndex(seed)] ?? null
}

/**
 * Names each property even when the tone lacks it, because custom properties are inherited: a
 * missing one would take its value from an enclosing element with a tone.
 */
function propertiesOf(tone: Partial<AvatarPaletteTone>): AvatarTone['style'] {
  const value = (name: keyof AvatarPaletteTone) => tone[name] ?? 'none'
  return {
    '--af-plate': value('plate'),
    '--af-plate-night': value('plateNight'),
    '--af-ink': value('ink'),
    '--af-ink-night': value('inkNight'),
    '--af-glow': value('glow'),
    '--af-glow-night': value('glowNight'),
    '--af-shadow': value('shadow'),
    '--af-shadow-night': value('shadowNight'),
    '--af-ring': value('ring'),
    '--af-ring-night': value('ringNight'),
    '--af-wash': value('wash'),
    '--af-call-face': value('callFace'),
    '--af-call-ink': value('callInk'),
  }
}
