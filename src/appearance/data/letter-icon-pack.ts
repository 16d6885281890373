/*
 * Works out the CSS properties of the letter icon pack for a theme's primary colour. A request
 * leaves with null unless its style belongs to the letter family and its primary colour can be
 * read. The base yellow gets a ready preset, and any other colour goes through tintByDay or
 * tintAtNight, which mix a tint into a light or a dark ground. Both results lie over the drawn
 * colours, so what they don't replace stays as drawn. The set then goes through iconPackCssVars,
 * as the presets did.
 */
import {
  BLACK,
  dropFaintHue,
  mixColors,
  parseCssColor,
  relativeLuminance,
  rgbaCss,
  WHITE,
  type RgbColor,
} from './css-color'
import { iconPackCssVars, type CssVars, type IconPackColors, type IconPackGradient } from './icon-pack-vars'
import { iconPackStyleFamily } from './visual-style'

/**
 * Used for the presets and the tinted packs alike, so a change here moves both. The mix weights
 * run from 0, which leaves the ground as it is, to 1, which gives the full tint.
 */
const LETTER_PACK_PARAMS = {
  shape: 'squircle',
  radius: 0.235,
  glyphScale: 0.6,
  chatMix: 0.22,
  warmMix: 0.055,
  coolMix: 0.018,
  chatStartMix: 0.06,
  warmStartMix: 0.01,
  coolStartMix: 0,
  alphaTop: 0.4,
  alphaBottom: 0.54,
  alphaMin: 0.36,
  dockMix: 0,
  dockAlpha: 0.28,
  nightDock: { r: 40, g: 38, b: 36 },
}

type Scheme = 'light' | 'dark'

/** The pack as it was drawn, for the house's own yellow. */
const LETTER_PACK_BASE_PRIMARY: RgbColor = { r: 254, g: 229, b: 0 }

/**
 * These are also the bottom layer of the tinted packs: label, heart, shadows and sheen come from
 * here whatever the theme's colour.
 */
const DRAWN: Record<Scheme, IconPackColors> = {
  light: {
    chat: {
      start: 'rgba(255, 255, 255, 0.4)',
      end: 'rgba(255, 246, 196, 0.54)',
      solid: 'rgba(255, 246, 196, 0.86)',
    },
    warm: {
      start: 'rgba(255, 255, 255, 0.4)',
      end: 'rgba(255, 251, 240, 0.54)',
      solid: 'rgba(255, 251, 240, 0.86)',
    },
    cool: {
      start: 'rgba(255, 255, 255, 0.4)',
      end: 'rgba(252, 252, 253, 0.54)',
      solid: 'rgba(252, 252, 253, 0.86)',
    },
    ink: 'rgba(112, 90, 76, 1)',
    label: 'rgba(30, 26, 24, 1)',
    dockBg: 'rgba(255, 255, 255, 0.28)',
    dockBgStart: 'rgba(255, 255, 255, 0.3)',
    dockBgEnd: 'rgba(255, 255, 255, 0.4)',
    dockSolid: 'rgba(255, 255, 255, 0.86)',
    dockBlur: '12px',
    dockShadow: '0 8px 22px rgba(70, 55, 30, 0.10)',
    chatInk: 'rgba(255, 196, 46, 1)',
    heart: 'rgba(245, 150, 160, 1)',
    lightCatch: 0.42,
    sheen: 0.42,
    caustic: 0.22,
    shadow: '0 5px 14px rgba(70, 55, 30, 0.10)',
    blur: '5px',
    sheenRadial: 'rgba(255, 255, 255, 0.28)',
    sheenLinear: 'rgba(255, 255, 255, 0.2)',
  },
  dark: {
    chat: {
      start: 'rgba(83, 76, 37, 0.84)',
      end: 'rgba(71, 64, 25, 0.88)',
      solid: 'rgba(71, 64, 25, 0.92)',
    },
    warm: {
      start: 'rgba(64, 60, 52, 0.84)',
      end: 'rgba(52, 48, 40, 0.88)',
      solid: 'rgba(52, 48, 40, 0.92)',
    },
    cool: {
      start: 'rgba(58, 57, 58, 0.84)',
      end: 'rgba(46, 45, 46, 0.88)',
      solid: 'rgba(46, 45, 46, 0.92)',
    },
    ink: 'rgba(246, 238, 222, 1)',
    label: 'rgba(246, 240, 228, 1)',
    dockBg: 'rgba(40, 38, 36, 0.59)',
    dockBgStart: 'rgba(40, 38, 36, 0.59)',
    dockBgEnd: 'rgba(40, 38, 36, 0.65)',
    dockSolid: 'rgba(40, 38, 36, 0.92)',
    dockBlur: '18px',
    dockShadow: '0 10px 28px rgba(0, 0, 0, 0.32)',
    chatInk: 'rgba(240, 200, 90, 0.94)',
    heart: 'rgba(245, 160, 168, 0.92)',
    lightCatch: 0.08,
    sheen: 0.08,
    caustic: 0.08,
    shadow: '0 6px 16px rgba(0, 0, 0, 0.28)',
    blur: '5px',
    sheenRadial: 'rgba(255, 248, 240, 0.08)',
    sheenLinear: 'rgba(255, 248, 240, 0.06)',
  },
}

/**
 * Built once as the module loads.
 */
const LETTER_PACK_PRESETS: Record<Scheme, CssVars> = {
  light: iconPackCssVars(LETTER_PACK_PARAMS, DRAWN.light),
  dark: iconPackCssVars(LETTER_PACK_PARAMS, DRAWN.dark),
}

/**
 * Any scheme other than 'dark' counts as light. The text colour matters by day only, and one that
 * can't be read just skips the check against light words.
 */
export interface LetterIconPackRequest {
  style: string | null | undefined
  scheme: string
  primary: string | null | undefined
  text: string | null | undefined
}

/** The pack's properties in a theme's colours; null when the style has no pack or the colour can't be read. */
export function letterIconPackCssVars({
  style,
  scheme,
  primary,
  text,
}: LetterIconPackRequest): CssVars | null {
  if (iconPackStyleFamily(style) !== 'letter') return null
  const color = parseCssColor(primary)
  if (!color) return null
  const drawnFor = LETTER_PACK_BASE_PRIMARY
  // The parsed channels are compared, not the text, so '#FEE500' and 'rgb(254, 229, 0)' both
  // match. '#FE5' is 255, 238, 85 and gets a tinted pack.
  const isDrawn = color.r === drawnFor.r && color.g === drawnFor.g && color.b === drawnFor.b
  // A copy, so that a caller who changes its result doesn't change the shared preset.
  if (isDrawn) return { ...LETTER_PACK_PRESETS[scheme === 'dark' ? 'dark' : 'light'] }
  // A nearly grey primary such as #827E7E would otherwise give faintly coloured icons; with its
  // hue dropped, the chat icon ends in the neutral 227, 227, 227.
  const tint = dropFaintHue(color, 0.08)
  const colors = scheme === 'dark' ? tintAtNight(tint) : tintByDay(tint, parseCssColor(text))
  return iconPackCssVars(LETTER_PACK_PARAMS, colors)
}

function tintByDay(tint: RgbColor, text: RgbColor | null): IconPackColors {
  const { alphaTop, alphaBottom, alphaMin, ...mix } = LETTER_PACK_PARAMS
  // End and solid share one colour and differ in opacity alone; the start has its own, weaker mix.
  // alphaMin is a floor under both gradient opacities, and 0.4 and 0.54 lie above it now.
  const gradient = (startMix: number, end: RgbColor): IconPackGradient => ({
    start: rgbaCss(mixColors(WHITE, tint, startMix), Math.max(alphaTop, alphaMin)),
    end: rgbaCss(end, Math.max(alphaBottom, alphaMin)),
    solid: rgbaCss(end, 0.86),
  })
  // For #3366FF the red is 255 - 204 × 0.22 = 210 and the green 255 - 153 × 0.22 = 221, while the
  // blue stays 255.
  let chatEnd = mixColors(WHITE, tint, mix.chatMix)
  // White icons under white labels would lie unseen on a bright ground.
  if (text && relativeLuminance(chatEnd) > 0.92 && relativeLuminance(text) > 0.7) {
    // With a white primary and #F0F0F0 text both limits are passed, and 255 × 0.92 gives 235 in
    // each channel.
    chatEnd = mixColors(chatEnd, BLACK, 0.08)
  }
  // A dockMix of 0 keeps the dock white under any tint.
  const dock = mixColors(WHITE, tint, mix.dockMix)
  // The spread must come first, or the drawn colours would cover the tinted ones.
  return {
    ...DRAWN.light,
    chat: gradient(mix.chatStartMix, chatEnd),
    warm: gradient(mix.warmStartMix, mixColors(WHITE, tint, mix.warmMix)),
    cool: gradient(mix.coolStartMix, mixColors(WHITE, tint, mix.coolMix)),
    ink: inkFor(tint),
    dockBg: rgbaCss(dock, mix.dockAlpha),
    dockBgStart: rgbaCss(dock, 0.3),
    dockBgEnd: rgbaCss(dock, 0.4),
    dockSolid: rgbaCss(dock, 0.86),
  }
}

function inkFor(tint: RgbColor): string {
  // A brown takes 18% of the tint, is darkened by 8%, rounded, and then lightened by 10%. For
  // #3366FF that goes from 87.9, 80.7, 98.4 to 81, 74, 91 and ends as 98, 92, 107.
  const { r, g, b } = mixColors(mixColors({ r: 96, g: 76, b: 64 }, tint, 0.18), BLACK, 0.08)
  return rgbaCss(mixColors({ r: Math.round(r), g: Math.round(g), b: Math.round(b) }, WHITE, 0.1), 1)
}

function tintAtNight(tint: RgbColor): IconPackColors {
  const { warmMix, coolMix, nightDock } = LETTER_PACK_PARAMS
  const gradient = (weight: number): IconPackGradient => {
    // The tint goes into a near-black ground here, not into white. For the chat icon #3366FF at
    // 0.45 gives 46, 68, 137.
    const base = mixColors({ r: 42, g: 40, b: 40 }, tint, weight)
    return {
      start: rgbaCss(mixColors(base, WHITE, 0.08), 0.84),
      end: rgbaCss(base, 0.88),
      solid: rgbaCss(base, 0.92),
    }
  }
  // Ink and label keep their drawn night colours, and the dock takes nightDock, so the tint shows
  // in the three gradients alone. The weights are raised for the dark ground: warm comes to 0.175
  // and cool to 0.098.
  return {
    ...DRAWN.dark,
    chat: gradient(0.45),
    warm: gradient(warmMix + 0.12),
    cool: gradient(coolMix + 0.08),
    dockBg: rgbaCss(nightDock, 0.59),
    dockBgStart: rgbaCss(nightDock, 0.59),
    dockBgEnd: rgbaCss(nightDock, 0.65),
    dockSolid: rgbaCss(nightDock, 0.92),
  }
}
