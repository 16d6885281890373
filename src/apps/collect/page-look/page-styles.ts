/*
 * Turns a notebook's page style and colour into the CSS variables that paint its paper. The colour
 * is normalised once, then paper, lines and ink are derived from it for the display scheme, while
 * the style picks a background image and its tile size.
 */
import type { PageStyle } from '../data/collect-records'
import { DEFAULT_PAGE_COLOR_HEX } from '../data/normalize-folder'
import { darkPaper, normalizePageColor, paperInkVars, patternColor, type ColorScheme } from './collect-colors'

export const DEFAULT_PAGE_STYLE: PageStyle = 'plain'

export const PAGE_STYLE_OPTIONS: readonly { id: PageStyle; label: string }[] = [
  { id: 'plain', label: '素纸' },
  { id: 'lined', label: '横线' },
  { id: 'dots', label: '波点' },
  { id: 'grid', label: '方格' },
]

/**
 * The same six colours have their results pinned in the page-look test; a new one needs a row
 * there to be covered.
 */
export const PAGE_COLOR_PRESETS = ['#FAF8F4', '#FFF9E8', '#F8EEE9', '#EEF4ED', '#EDF3F8', '#F4EFF8']

const SOFT = 'var(--collect-page-pattern-soft)'
const PATTERNS: Record<PageStyle, string> = {
  plain: 'none',
  lined: `repeating-linear-gradient(to bottom, transparent 0 21px, ${SOFT} 21px 22px)`,
  dots: `radial-gradient(circle, ${SOFT} 1px, transparent 1.2px)`,
  grid: `linear-gradient(${SOFT} 1px, transparent 1px), linear-gradient(90deg, ${SOFT} 1px, transparent 1px)`,
}

/** Paints a notebook's paper; whoever uses it derives `--collect-page-pattern-soft` from the base. */
export function collectPageStyleVars(
  pageStyle: PageStyle | '' | null | undefined,
  pageColorHex: string | null | undefined,
  scheme: ColorScheme,
): Record<string, string> {
  const style = pageStyle || DEFAULT_PAGE_STYLE
  const paper = normalizePageColor(pageColorHex || DEFAULT_PAGE_COLOR_HEX)
  // Takes the day paper in both schemes, because patternColor does the darkening itself.
  const pattern = patternColor(paper, scheme)
  const shownPaper = scheme === 'dark' ? darkPaper(paper) : paper
  // The ink follows the paper as shown: #FAF8F4 turns to #6E6C68 at night, whose luminance of
  // about 0.15 calls for light ink.
  return {
    ...paperInkVars(shownPaper),
    '--collect-page-paper': shownPaper,
    '--collect-page-pattern': pattern,
    '--collect-page-pattern-base': pattern,
    '--collect-page-pattern-image': PATTERNS[style],
    '--collect-page-pattern-size': style === 'dots' ? '18px 18px' : '22px 22px',
  }
}
