/*
 * Turns one table of animation times into CSS custom properties, so that styles can use the same
 * numbers as code that imports `letter-phases`.
 */
import {
  LETTER_BRIDGE_OPEN_DELAY_MS,
  LETTER_CLOSE_TOTAL_MS,
  LETTER_ENVELOPE_AWAY_DELAY_MS,
  LETTER_EXTRACT_OPEN_DELAY_MS,
  LETTER_FLAP_CLOSE_DELAY_MS,
  LETTER_READER_OPEN_DELAY_MS,
  LETTER_WAX_CLOSE_DELAY_MS,
} from './letter-phases'

/**
 * Names ending in `-delay` are starting times, the others durations, except `close-total`. The
 * closing parts have to end within that total: `wax-close` starts at 1660 and takes 280, so it
 * ends at 1940 of 1960.
 */
const TIMES = {
  'wax-open': 420,
  'flap-open': 700,
  'flap-open-delay': 360,
  'extract-open': 820,
  'extract-open-delay': LETTER_EXTRACT_OPEN_DELAY_MS,
  'envelope-away': 180,
  'envelope-away-delay': LETTER_ENVELOPE_AWAY_DELAY_MS,
  'bridge-open': 500,
  'bridge-open-delay': LETTER_BRIDGE_OPEN_DELAY_MS,
  'reader-open': 180,
  'reader-open-delay': LETTER_READER_OPEN_DELAY_MS,
  'paper-close': 220,
  'extract-close': 700,
  'extract-close-delay': 600,
  'envelope-back-return': 220,
  'envelope-back-return-delay': 260,
  'envelope-front-return': 180,
  'envelope-front-return-delay': 980,
  'flap-return-open': 340,
  'flap-return-open-delay': 260,
  'flap-close': 400,
  'flap-close-delay': LETTER_FLAP_CLOSE_DELAY_MS,
  'wax-close': 280,
  'wax-close-delay': LETTER_WAX_CLOSE_DELAY_MS,
  'close-total': LETTER_CLOSE_TOTAL_MS,
}

/** When each part of an envelope moves, for the element that runs the animation. */
export function letterAnimationTimingStyle(): Record<string, string> {
  // The entry `'wax-open': 420` becomes `--vl-wax-open-ms` with the value `420ms`.
  return Object.fromEntries(Object.entries(TIMES).map(([name, ms]) => [`--vl-${name}-ms`, `${ms}ms`]))
}
