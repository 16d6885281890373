/*
 * Lists what can be chosen for paper, envelope and seal, and picks an ink that stands out on a
 * given paper colour.
 */
import { ALL_LETTER_SKINS } from '@/ui/letters/letter-skins'
import { LETTER_STAMPS } from '@/ui/letters/letter-stamps'
import type { LetterPaperAppearance } from '../../data/letter-appearance'

export const SURFACE_NAMES = { paper: '信纸', envelope: '信封' } as const

export const PAPER_TEXTURES: readonly { value: LetterPaperAppearance['texture']; label: string }[] = [
  { value: 'plain', label: '素纸' },
  { value: 'cotton', label: '棉纸' },
  { value: 'linen', label: '亚麻' },
]

export const PAPER_BASE_COLORS = ['#fffdf8', '#fff6f7', '#f4f8ff', '#f3f8f1']

/** Null for the colours of the envelope's own style. */
export const ENVELOPE_COLOR_PRESETS: readonly { label: string; color: string | null }[] = [
  { label: '原色', color: null },
  { label: '暖白', color: '#f4efe5' },
  { label: '雾粉', color: '#f3e5ec' },
  { label: '月蓝', color: '#e3ebf6' },
  { label: '浅绿', color: '#e6eee1' },
]

/**
 * Skins and stamps become one list of the same shape, skins first.
 */
export const SEAL_CHOICES: readonly { key: string; label: string }[] = [
  ...ALL_LETTER_SKINS.map(({ skinKey, label }) => ({ key: skinKey, label })),
  ...LETTER_STAMPS.map(({ key, label }) => ({ key, label })),
]

const DARK_PAPER = 0.45

/** Ink that can be read on paper of this colour. */
export function inkOnPaper(color: string): string {
  // Expects #rrggbb and weighs the channels by how bright they look: #727272 comes to about 0.447
  // and gets the light ink, #737373 to about 0.451 and gets the dark one. A colour that can't be
  // parsed gives NaN, which is not below the limit, so it gets the dark ink.
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16) / 255)
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue < DARK_PAPER ? '#f6f5f0' : '#57534d'
}
