/*
 * Turns the measured size and type of a page from px into the numbers the layout counts with:
 * heights in units of 3.7 px, widths in characters. Each measure first passes through `positive`,
 * so a missing or useless one is replaced before it is divided or multiplied. Lower bounds then
 * keep a tiny page from giving lines or pages with no room at all.
 */
import type { AlbumPageMetrics } from './album-records'

export const ALBUM_UNIT_PX = 3.7
export const MIN_CAPACITY = 18

const MAX_CAPACITY = 220
const FONT_PX = 16
const LINE_HEIGHT = 1.82
const PAGE_WIDTH = 300
const TEXT_INSET = 44
const COMMENT_INSET = 42
const STACKED = 0.95
const MIN_LINE_WIDTH = 8
/** A receipt is narrower than the page; beside each dish stand its number and price. */
const RECEIPT = { part: 0.74, besideName: 142, fontPx: 13, leastName: 4 }

/**
 * The widths are those of a 300 px page in 16 px type: (300 − 44) / 16 = 16, (300 − 42) / 16 =
 * 16.13 and (300 × 0.95 − 42) / 16 = 15.19.
 */
export const DEFAULT_ALBUM_PAGE_METRICS: AlbumPageMetrics = {
  capacity: 100,
  textLineWidth: 16,
  commentTextLineWidth: 16.13,
  commentStackedTextLineWidth: 15.19,
  textLineUnits: 8,
}

interface MeasuredPage {
  width?: number
  height?: number
  fontSize?: number
  lineHeight?: number
}

/** What fits on a page of this size, in px. */
export function measureAlbumPageMetrics(page: MeasuredPage): AlbumPageMetrics {
  const width = positive(page.width, PAGE_WIDTH)
  // Zero means the height isn't known, and the default capacity is used. A height of 500 px gives
  // floor(500 / 3.7) = 135 units; from 814 px on it stays at 220.
  const height = positive(page.height, 0)
  const fontSize = positive(page.fontSize, FONT_PX)
  // The fallback grows with the type, so it needs fontSize first: 16 px gives 29.12 px, or 7.87
  // units.
  const lineHeight = positive(page.lineHeight, LINE_HEIGHT * fontSize)
  const characters = (px: number) => Math.max(MIN_LINE_WIDTH, rounded(px / fontSize))
  return {
    capacity: height
      ? Math.min(MAX_CAPACITY, Math.max(MIN_CAPACITY, Math.floor(height / ALBUM_UNIT_PX)))
      : DEFAULT_ALBUM_PAGE_METRICS.capacity,
    textLineWidth: characters(Math.max(120, width - TEXT_INSET)),
    commentTextLineWidth: characters(Math.max(80, width - COMMENT_INSET)),
    commentStackedTextLineWidth: characters(Math.max(80, width * STACKED - COMMENT_INSET)),
    textLineUnits: Math.max(1, rounded(lineHeight / ALBUM_UNIT_PX)),
    dishNameWidth: Math.max(
      RECEIPT.leastName,
      rounded((width * RECEIPT.part - RECEIPT.besideName) / RECEIPT.fontPx),
    ),
  }
}

/**
 * NaN, infinity, zero and negative numbers count as not measured, just like undefined.
 */
const positive = (value: number | undefined, otherwise: number): number =>
  value !== undefined && Number.isFinite(value) && value > 0 ? value : otherwise

const rounded = (value: number): number => Math.round(value * 100) / 100
