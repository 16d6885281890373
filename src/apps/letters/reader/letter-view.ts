import {
  LETTER_BRIDGE_OPEN_DELAY_MS,
  LETTER_ENVELOPE_AWAY_DELAY_MS,
  LETTER_EXTRACT_OPEN_DELAY_MS,
  LETTER_READER_OPEN_DELAY_MS,
} from '@/ui/letters/letter-phases'
import type { Letter, LetterBox } from '../data/letter-records'
import { letterFontFamily, paperAppearanceStyle } from '../kit/paper-style'

/** What the reader was asked to show; the page keeps the last five current for its return. */
export interface ReaderProps {
  letterPublicId: string
  mailboxTab?: LetterBox
  letterView?: 'cover' | 'reading' | 'correspondence'
  correspondenceFromReading?: boolean
  readingOffset?: number
  threadOffset?: number
  /** Written before the voice picker opens, for the choice that comes back. */
  voiceSetupContext?: { characterId: string; scope: string }
}

type Tab = LetterBox | undefined

export const isCapsule = ({ mailboxKey }: Letter): boolean => mailboxKey === 'time_capsule'

const isOwnCapsule = (letter: Letter): boolean => isCapsule(letter) && letter.direction === 'mask_to_npc'

/** Shown as it was written, without ceremony. */
export const isSentCapsule = (letter: Letter, tab: Tab): boolean => tab !== 'received' && isOwnCapsule(letter)

export const isSentCapsuleLocked = (letter: Letter, tab: Tab): boolean =>
  isSentCapsule(letter, tab) &&
  letter.readable !== true &&
  (letter.locked === true || letter.readable === false || typeof letter.paperBody !== 'string')

/** A capsule that has come due: what opens is the character's answer. */
export const isAnsweredCapsule = (letter: Letter, tab: Tab): boolean =>
  tab === 'received' && isOwnCapsule(letter)

/** The capsule itself is shown for as long as its answer waits for the photo to be understood. */
export const showsAnswerInstead = (letter: Letter, tab: Tab): boolean =>
  isAnsweredCapsule(letter, tab) && !(letter.photoReplyPending && !letter.replyLetterPublicId)

export const isWithoutEcho = (letter: Letter, tab: Tab): boolean =>
  isAnsweredCapsule(letter, tab) &&
  !letter.photoReplyPending &&
  !letter.replyWriting &&
  !letter.replyLetterPublicId &&
  !letter.sealed

export const shownBody = (letter: Letter, tab: Tab): string =>
  showsAnswerInstead(letter, tab) ? '' : (letter.paperBody ?? '')

export const envelopeSkinOf = ({ appearance, envelopeKey }: Letter): string =>
  appearance?.envelope?.skinKey || envelopeKey || 'normal_cotton'

export const paperSkinOf = ({ appearance, paperKey }: Letter): string =>
  (!appearance?.paper && paperKey) || 'normal_cotton'

/** Stock paper follows the lamp; a sheet that somebody designed stays as it was made. */
export function paperStyleOf({ appearance, paperKey, fontKey }: Letter): Record<string, string> {
  const isStock = !paperKey?.startsWith('custom-') && !appearance?.ink
  const color = appearance?.paper?.color ?? 'var(--letter-paper)'
  return {
    ...paperAppearanceStyle(appearance?.paper, false, 'text', isStock),
    ...(appearance?.ink && { '--letter-paper-ink': appearance.ink }),
    '--letter-paper-plain': isStock ? `var(--la-night-paper-bg,${color})` : color,
    '--la-paper-font': letterFontFamily(fontKey),
  }
}

const sooner = (delay: number): string => `${delay - LETTER_EXTRACT_OPEN_DELAY_MS}ms`

/** For an envelope whose seal was broken before: the sheet moves at once. */
export const READ_COVER_TIMING = {
  '--vl-extract-open-delay-ms': '0ms',
  '--vl-envelope-away-delay-ms': sooner(LETTER_ENVELOPE_AWAY_DELAY_MS),
  '--vl-bridge-open-delay-ms': sooner(LETTER_BRIDGE_OPEN_DELAY_MS),
  '--vl-reader-open-delay-ms': sooner(LETTER_READER_OPEN_DELAY_MS),
}
