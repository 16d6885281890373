/** What is open below the composer's row: nothing, with or without the keyboard, or one of the wells. */
export type ComposerChrome = 'collapsed' | 'expanded' | 'plusWell' | 'inspirationWell'
export type ComposerChromeEvent =
  'lock' | 'dismissWell' | 'focusInput' | 'tapPlus' | 'tapFish' | 'keyboardClosedEmpty'

export const COMPOSER_TEXT_MAX = 1000

/**
 * Both wells count here, so a new well has to be added to this test as well as to the type.
 */
export function isComposerWell(chrome: ComposerChrome): boolean {
  return chrome === 'plusWell' || chrome === 'inspirationWell'
}

export function nextComposerChrome(chrome: ComposerChrome, event: ComposerChromeEvent): ComposerChrome {
  switch (event) {
    case 'lock':
    case 'dismissWell':
      // Only a well gives way; 'expanded' stays as it is.
      return isComposerWell(chrome) ? 'collapsed' : chrome
    case 'focusInput':
      return 'expanded'
    case 'tapPlus':
      // From the other well this switches straight over; a second tap goes to 'expanded', not to
      // 'collapsed'.
      return chrome === 'plusWell' ? 'expanded' : 'plusWell'
    case 'tapFish':
      return chrome === 'inspirationWell' ? 'expanded' : 'inspirationWell'
    case 'keyboardClosedEmpty':
      return chrome === 'expanded' ? 'collapsed' : chrome
    default:
      return chrome
  }
}

/** A well closes with the button that opens it. */
export function composerChromeAfterHiding(
  chrome: ComposerChrome,
  hidden: { fish: boolean; plus: boolean },
): ComposerChrome {
  const loses = (chrome === 'inspirationWell' && hidden.fish) || (chrome === 'plusWell' && hidden.plus)
  return loses ? 'collapsed' : chrome
}

export function isComposerLocked({
  waiting = false,
  ended = false,
  revealBusy = false,
}: {
  waiting?: boolean
  ended?: boolean
  revealBusy?: boolean
}): boolean {
  return waiting || ended || revealBusy
}

/**
 * Text of spaces alone doesn't count. The inspiration well leaves the send button in place, the
 * plus well doesn't.
 */
export function composerShowsSend(chrome: ComposerChrome, text: string): boolean {
  return chrome !== 'plusWell' && text.trim() !== ''
}

/**
 * The limit counts UTF-16 units, as `length` does, so many emoji take two or more.
 */
export const clipComposerText = (text: string): string => text.slice(0, COMPOSER_TEXT_MAX)

/** What was heard, as far as it fits; null when it was nothing. */
export function clipVoiceTranscript({
  transcript,
  maxLength = COMPOSER_TEXT_MAX,
}: {
  transcript: string
  maxLength?: number
}): string | null {
  // NaN, infinity, zero and negative limits fall back to 1000; a limit of 2.7 becomes 2.
  const most = Number.isFinite(maxLength) && maxLength > 0 ? Math.trunc(maxLength) : COMPOSER_TEXT_MAX
  // Trimming comes before the cut, so leading spaces don't use up the limit.
  return transcript.trim().slice(0, most) || null
}

/** Puts the selection in brackets, which is how one says what one does. */
export function wrapSelectionInParens({
  text,
  start,
  end,
  maxLength = COMPOSER_TEXT_MAX,
}: {
  text: string
  start?: number | null
  end?: number | null
  maxLength?: number
}): { text: string; cursor: number } {
  const inText = (place: number) => Math.min(text.length, Math.max(0, place))
  // Without a start the place is the end of the text; without an end it is a bare cursor at the
  // start. Sorting them below lets a selection made backwards work.
  const places = [inText(start ?? text.length), inText(end ?? start ?? text.length)]
  const [from, to] = [Math.min(...places), Math.max(...places)]
  const selected = text.slice(from, to)
  const wrapped = `${text.slice(0, from)}（${selected}）${text.slice(to)}`
  // The pair adds two units. When that passes the limit the text comes back unchanged, which
  // callers can take as the sign that nothing was inserted.
  if (wrapped.length > maxLength) return { text, cursor: to }
  // Around a selection the cursor lands behind the closing bracket, otherwise between the two:
  // places 1 and 2 give 4, a bare cursor at 1 gives 2.
  return { text: wrapped, cursor: selected ? to + 2 : from + 1 }
}
