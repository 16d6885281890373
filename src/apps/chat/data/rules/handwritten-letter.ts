/*
 * Reads handwritten letters out of a message's loosely typed metadata: style, opened state, text,
 * sender and the replies on offer. The readers are pure and answer missing or malformed values
 * with a default, an empty string or null, so callers needn't check the metadata first. The two
 * texts on the envelope serve both as labels and as a filter, which keeps them from being taken
 * for the letter itself.
 */
import { isDictionary, oneOf, trimmedText } from '@/platform/read-values'
import type { ChatMessage, ChatMessageMetadata } from './chat-message'

type Metadata = ChatMessageMetadata | null | undefined

const TONES = ['normal', 'romantic', 'rival', 'hostile', 'festival'] as const
export type LetterTone = (typeof TONES)[number]

/**
 * A skin listed here fixes the tone, and `letterTone` is then ignored.
 */
const SKIN_TONES: Record<string, LetterTone> = {
  normal_cotton: 'normal',
  normal_blue: 'normal',
  normal_kraft: 'normal',
  normal_deep_pine: 'normal',
  romantic_blush: 'romantic',
  romantic_wisteria: 'romantic',
  romantic_apricot: 'romantic',
  romantic_noir_ribbon: 'romantic',
  rival_steel: 'rival',
  hostile_ember: 'hostile',
  festival_midautumn: 'festival',
}

/**
 * Compared with message bodies in `handwrittenLetterPaperBody` as well: after a change, bodies
 * with the former wording would show as the letter.
 */
export const LETTER_OPEN_ACTION_TEXT = '拆开看看'
export const LETTER_OPENED_TEXT = '已拆开'

export interface LetterReplyOption {
  key: string
  label: string
  /**
   * Holds trimmed, non-empty strings; other entries are dropped on reading.
   */
  blockedLineKeys: string[]
}

/** The answers that a letter offers; the last two fields stay empty until one is chosen. */
export interface LetterReply {
  heading: string
  submitCopy: string
  options: LetterReplyOption[]
  chosenOptionKey: string
  chosenAt: string
}

export function isHandwrittenLetter(kind: string | null | undefined): boolean {
  return kind === 'handwritten_letter'
}

export function isHandwrittenLetterOpened(metadata: Metadata): boolean {
  return trimmedText(metadata?.openedAt) !== ''
}

export function letterOpenStateText(opened: boolean): string {
  return opened ? LETTER_OPENED_TEXT : LETTER_OPEN_ACTION_TEXT
}

export function handwrittenLetterListLabel(metadata: Metadata): string {
  return letterOpenStateText(isHandwrittenLetterOpened(metadata))
}

/** A skin that this version doesn't know is passed on, with the tone that the letter names. */
export function letterStyleOf(metadata: Metadata): { tone: LetterTone; skinKey: string } {
  const skinKey = trimmedText(metadata?.letterSkinKey)
  // Without a skin the tone is `normal` too, even if `letterTone` names another.
  if (!skinKey) return { tone: 'normal', skinKey: 'normal_cotton' }
  // `hasOwn` keeps inherited names such as `constructor` from yielding something that isn't a
  // tone.
  const known = Object.hasOwn(SKIN_TONES, skinKey) ? SKIN_TONES[skinKey] : undefined
  return { tone: known ?? oneOf(TONES, metadata?.letterTone) ?? 'normal', skinKey }
}

/**
 * `paperBody` wins; the message body is the fallback, unless it merely repeats an envelope text.
 */
export function handwrittenLetterPaperBody(metadata: Metadata, body: string): string {
  const paper = trimmedText(metadata?.paperBody)
  if (paper) return paper
  const text = body.trim()
  return text === LETTER_OPEN_ACTION_TEXT || text === LETTER_OPENED_TEXT ? '' : text
}

export function handwrittenLetterSenderName(metadata: Metadata, fallbackName?: string | null): string {
  return trimmedText(metadata?.senderName) || trimmedText(fallbackName)
}

export function normalizeLetterReply(metadata: Metadata): LetterReply | null {
  const reply = metadata?.letterReply
  // Null means that there is nothing to answer, also when no option below has both key and label.
  if (!isDictionary(reply) || !Array.isArray(reply.options)) return null
  const options = reply.options.filter(isDictionary).map(({ key, label, blockedLineKeys }) => ({
    key: trimmedText(key),
    label: trimmedText(label),
    blockedLineKeys: Array.isArray(blockedLineKeys) ? blockedLineKeys.map(trimmedText).filter(Boolean) : [],
  }))
  // Runs after trimming, so a key of blanks counts as missing.
  const usable = options.filter(({ key, label }) => key && label)
  if (!usable.length) return null
  return {
    heading: trimmedText(reply.heading) || '回信',
    submitCopy: trimmedText(reply.submitCopy),
    options: usable,
    chosenOptionKey: trimmedText(reply.chosenOptionKey),
    chosenAt: trimmedText(reply.chosenAt),
  }
}

export function chosenLetterReplyKey(metadata: Metadata): string {
  // Goes through the full reading, so a choice on a letter without usable options counts as none.
  return normalizeLetterReply(metadata)?.chosenOptionKey ?? ''
}

/** The copy of the letter to show: a choice that reached one copy isn't lost to a copy without it. */
export function pickLetterReplyWithChoice<Letter extends Partial<Pick<ChatMessage, 'id' | 'metadata'>>>(
  current: Letter | null | undefined,
  candidate: Letter | null | undefined,
): Letter | null {
  // With one copy absent the other is taken, and null stands for neither.
  if (!current || !candidate) return current ?? candidate ?? null
  // Copies are told apart only when both have an id; a missing id doesn't rule out the same
  // letter.
  if (current.id && candidate.id && current.id !== candidate.id) return current
  const onlyCandidateChose =
    chosenLetterReplyKey(candidate.metadata) !== '' && chosenLetterReplyKey(current.metadata) === ''
  // If both copies carry a choice, or neither does, `current` stays.
  return onlyCandidateChose ? candidate : current
}
