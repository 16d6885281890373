/*
 * Turns the stored look of a sheet or an envelope into CSS custom properties. A sheet is built
 * from stacked background layers: texture, ruled lines and base colour in one property, motif,
 * frame and header line in another. Without a look the result is empty and overrides nothing.
 * Colours are cut and joined as strings, which needs hex values of six digits.
 */
import type { LetterEnvelopeAppearance, LetterPaperAppearance } from '../data/letter-appearance'
import './letter-paper.css'
import { LETTER_PAPER_DECORATIONS } from './paper-decorations'

type Style = Record<string, string>

const FONTS: Record<string, string> = {
  letter_songti: '"Songti SC","STSong",serif',
  letter_kaiti: '"Kaiti SC","STKaiti",cursive',
  letter_yuanti: '"Yuanti SC","YouYuan",sans-serif',
  letter_default: '-apple-system,"PingFang SC",sans-serif',
}

export function letterFontFamily(fontKey: string | undefined): string {
  return FONTS[fontKey ?? ''] ?? FONTS.letter_default!
}

const TEXTURES: Record<LetterPaperAppearance['texture'], string> = {
  plain: '',
  cotton: 'radial-gradient(#8d82600b 1px, transparent 1.5px)',
  linen: 'repeating-linear-gradient(95deg, #9c8b6910 0 1px, transparent 1px 5px)',
}

/**
 * Takes 0 to 255. The padding keeps two digits, so 5 gives 05 and a joined colour keeps its
 * length.
 */
const hexByte = (value: number): string => Math.round(value).toString(16).padStart(2, '0')

export function decorationBackgroundImage(key: string, color: string, opacity = 1): string {
  const path = LETTER_PAPER_DECORATIONS.find((each) => each.key === key)?.path
  // An unknown key and an entry with an empty path both end here, as the CSS value for no image.
  if (!path) return 'none'
  const line = `fill="none" stroke="${color}" stroke-opacity="${opacity}" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"`
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48"><path d="${path}" ${line}/></svg>`
  // The # of a hex colour would begin a fragment and a quote would end the string, so the drawing
  // has to be encoded.
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`
}

/** A sheet as custom properties. `fixed` keeps its lines apart in px, else they grow with the text. */
export function paperAppearanceStyle(
  paper: LetterPaperAppearance | null | undefined,
  compact = false,
  sizing: 'fixed' | 'text' = 'fixed',
  night = false,
): Style {
  if (!paper) return {}
  const { texture, lines, spacing, decoration } = paper
  // The day value is the fallback of var(), so it shows wherever the night property isn't set.
  const atNight = (name: string, value: string) => (night ? `var(--la-night-paper-${name},${value})` : value)
  const ink = atNight('ink', paper.ink)
  const color = atNight('bg', paper.color)
  // The default opacity of one third comes to 85 of 255, so #aabbcc becomes #aabbcc55.
  const rule = atNight('rule', paper.lineColor + hexByte((paper.lineOpacity ?? 1 / 3) * 255))
  const textStep = `calc(var(--la-text-16) * ${spacing / 16})`
  // For a spacing of 30, compact gives 10px, fixed gives 30px and text gives 1.875 times the text
  // size.
  const step = compact ? `${spacing / 3}px` : sizing === 'fixed' ? `${spacing}px` : textStep
  const width = compact ? 0.5 : paper.weight
  const rules = (direction: string) =>
    `repeating-linear-gradient(${direction}transparent 0 calc(${step} - ${width}px),${rule} calc(${step} - ${width}px) ${step})`

  // The first layer lies on top. The base colour is opaque in the usual case and has to come last,
  // or it would cover texture and rules.
  const surface = [
    TEXTURES[texture],
    lines !== 'none' && rules(''),
    lines === 'grid' && rules('90deg,'),
    `linear-gradient(${color},${color})`,
  ].filter(Boolean)
  // Takes the stored ink and not the night variable, since a drawing in a data URL can't see the
  // custom properties of the page.
  const motif = decorationBackgroundImage(decoration, paper.ink, 0.14)
  const motifLayer = motif === 'none' ? motif : `${motif} 86% 75%/${compact ? 26 : 88}px no-repeat`
  const isPlain = lines === 'none'
  return {
    '--letter-paper-surface': surface.join(','),
    '--letter-paper-color': paper.color,
    '--letter-paper-ink': ink,
    '--letter-paper-fibre': 'transparent',
    '--letter-paper-frame': [
      motifLayer !== 'none' && motifLayer,
      ...(paper.frame === 'thin' ? thinFrame(compact ? 5 : 11) : []),
      decoration === 'header' &&
        `linear-gradient(#9d8a6150,#9d8a6150) 50% ${compact ? 7 : 13}px/24px 1px no-repeat`,
      'linear-gradient(transparent,transparent)',
    ]
      .filter(Boolean)
      .join(','),
    '--la-paper-pattern': motifLayer,
    '--letter-paper-motif': 'none',
    '--letter-paper-watermark': 'none',
    '--letter-paper-letterhead': 'none',
    '--letter-paper-line-height': isPlain ? '2.1' : `${spacing}px`,
    '--la-paper-writing-line-height': isPlain ? '2.1' : textStep,
    '--la-paper-reading-line-height': isPlain ? '1.95' : textStep,
    '--la-paper-background-size': texture === 'cotton' ? '17px 21px, auto, auto, auto' : 'auto',
  }
}

/**
 * Draws a frame as four lines of 1px. With an inset of 11 each is 22px shorter than its side, so
 * that they meet at the corners.
 */
function thinFrame(inset: number): string[] {
  const line = 'linear-gradient(#9d8a6138,#9d8a6138)'
  const length = `calc(100% - ${2 * inset}px)`
  return [
    `${line} 50% ${inset}px/${length} 1px no-repeat`,
    `${line} 50% calc(100% - ${inset}px)/${length} 1px no-repeat`,
    `${line} ${inset}px 50%/1px ${length} no-repeat`,
    `${line} calc(100% - ${inset}px) 50%/1px ${length} no-repeat`,
  ]
}

/** Lighter for a positive amount, darker for a negative. */
export function shadeHexColor(color: string, amount: number): string {
  const channels = [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16))
  // Goes the given part of the way to 255 or to 0, so the amount belongs between -1 and 1. A
  // channel of 128 becomes 192 with 0.5 and 118 with -0.08.
  return `#${channels.map((each) => hexByte(amount > 0 ? each + (255 - each) * amount : each * (1 + amount))).join('')}`
}

/** Nothing for an envelope in its skin's own colours. */
export function envelopeAppearanceStyle(envelope: LetterEnvelopeAppearance | null | undefined): Style {
  const color = envelope?.color
  if (!color) return {}
  return {
    '--letter-envelope-light': shadeHexColor(color, 0.5),
    '--letter-envelope-mid': color,
    '--letter-envelope-shade': shadeHexColor(color, -0.08),
    '--letter-envelope-liner': shadeHexColor(color, 0.15),
  }
}
