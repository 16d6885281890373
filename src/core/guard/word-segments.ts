/*
 * Turns a text into the forms that term matching reads: as it came, softened, compacted, spaced,
 * and cut into words whose offsets point into the softened text, not the body.
 */
import { compactText, softText, spacedCompactText } from './guard-text'

export interface WordSegment {
  text: string
  start: number
  end: number
}

/** A text made ready once for the test of many terms. */
export interface PreparedText {
  body: string
  soft: string
  compact: string
  spaced: string
  /** The words of `soft`; none where the device can't tell words apart. */
  parts: WordSegment[]
}

/**
 * Undefined before the first use, null where the platform has no `Intl.Segmenter`. On null `??=`
 * merely repeats the check.
 */
let segmenter: Intl.Segmenter | null | undefined

export function prepareText(body: string): PreparedText {
  const soft = softText(body)
  return {
    body,
    soft,
    compact: compactText(body),
    spaced: spacedCompactText(body),
    parts: wordSegments(soft),
  }
}

export function wordSegments(soft: string): WordSegment[] {
  const words = chineseSegmenter()?.segment(soft) ?? []
  return Array.from(words, ({ segment, index }) => ({
    text: segment,
    start: index,
    end: index + segment.length,
  }))
}

/**
 * Tells a device without a segmenter apart from an empty text, as `parts` is empty for both.
 */
export function canSegment(): boolean {
  return chineseSegmenter() !== null
}

export function isGap(text: string): boolean {
  return /^(?:[\p{P}\p{S}]+|\s+)$/u.test(text)
}

function chineseSegmenter(): Intl.Segmenter | null {
  segmenter ??= 'Segmenter' in Intl ? new Intl.Segmenter('zh', { granularity: 'word' }) : null
  return segmenter
}
