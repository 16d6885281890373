export type LetterPhase = 'sealed' | 'opening' | 'opened' | 'closing'

/** In ms from the start of an animation. */
export const LETTER_EXTRACT_OPEN_DELAY_MS = 1080
export const LETTER_ENVELOPE_AWAY_DELAY_MS = 1840
/** The paper is handed over to the reader, who comes in a little later. */
export const LETTER_BRIDGE_OPEN_DELAY_MS = 2000
export const LETTER_READER_OPEN_DELAY_MS = 2420
export const LETTER_OPEN_TOTAL_MS = 2620
export const LETTER_FLAP_CLOSE_DELAY_MS = 1300
export const LETTER_WAX_CLOSE_DELAY_MS = 1660
export const LETTER_CLOSE_TOTAL_MS = 1960

/** What a tap on a letter does; while it moves, nothing. */
export function letterTapAction(phase: LetterPhase): 'open' | 'close' | 'ignore' {
  if (phase === 'sealed') return 'open'
  return phase === 'opened' ? 'close' : 'ignore'
}

/** Whether an opening is the letter's first; who only looks into a character's phone leaves it unopened. */
export function shouldAutoOpenLetter({
  alreadyOpened,
  chagang,
}: {
  alreadyOpened: boolean
  chagang: boolean
}): boolean {
  return !alreadyOpened && !chagang
}

/** How a letter goes when its page is left; null for a page that isn't in front. */
export function letterLeavePlan({
  pageActive,
  reducedMotion,
}: {
  pageActive: boolean
  reducedMotion: boolean
}): { phase: LetterPhase; scheduleClose: boolean } | null {
  if (!pageActive) return null
  return reducedMotion ? { phase: 'sealed', scheduleClose: false } : { phase: 'closing', scheduleClose: true }
}

/** Null for the end of an animation that another has replaced. */
export function letterPhaseAfterAnimation(
  phase: LetterPhase,
  result: 'opened' | 'sealed',
): LetterPhase | null {
  const expected = phase === 'opening' ? 'opened' : phase === 'closing' ? 'sealed' : null
  return result === expected ? result : null
}
