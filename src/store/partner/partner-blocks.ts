/*
 * Reads a form defined by the server and turns its answers into what is sent.
 * supportedPartnerBlocks vouches only for a block's type, so the helpers check the other fields
 * themselves and fall back when one doesn't fit. isPartnerFormComplete and buildPartnerAnswers
 * both read answers by blockKey through textAnswer and imageAnswer, so they agree on what is
 * empty.
 */
import { isDictionary, listOf, textOf, type Dictionary } from '@/platform/read-values'
import type { UploadedMedia } from '@/ui/media/upload-media'

const TYPES = ['copy', 'image', 'input_text', 'input_choice', 'input_image'] as const

/** One piece of the form, as the server defines it; its type says which fields count. */
export interface PartnerProgramBlock extends Dictionary {
  type: (typeof TYPES)[number]
}
export type PartnerProgramAnswers = Record<string, string | UploadedMedia[]>

export const supportedPartnerBlocks = (blocks: unknown): PartnerProgramBlock[] =>
  listOf(blocks).filter(
    (block): block is PartnerProgramBlock => isDictionary(block) && TYPES.some((type) => type === block.type),
  )

export const blockKey = (block: PartnerProgramBlock): string => textOf(block.key)
/**
 * Relies on the naming in TYPES: an input type without this prefix would be neither required nor
 * sent.
 */
export const isInput = ({ type }: PartnerProgramBlock): boolean => type.startsWith('input_')
/**
 * Several lines are the default; only a literal false turns them off.
 */
export const isMultilineTextBlock = ({ type, multiline }: PartnerProgramBlock): boolean =>
  type === 'input_text' && multiline !== false
export const textBlockInputMode = ({ type, inputMode }: PartnerProgramBlock): 'numeric' | 'text' =>
  type === 'input_text' && inputMode === 'numeric' ? 'numeric' : 'text'

export function textBlockMaxLength({ type, maxLength }: PartnerProgramBlock): number | null {
  // A length given as text, such as '20', isn't an integer and means no limit.
  return type === 'input_text' && Number.isInteger(maxLength) && Number(maxLength) >= 1
    ? Number(maxLength)
    : null
}

/** Whole characters, also those that take two places. */
export function clampToChars(text: string, limit: number | null): string {
  // Spreading splits by code point, so a cut never falls inside a surrogate pair.
  return limit === null || limit < 1 ? text : [...text].slice(0, limit).join('')
}

export function choiceBlockOptions({ type, options }: PartnerProgramBlock) {
  if (type !== 'input_choice') return []
  return listOf(options)
    .filter(isDictionary)
    .map(({ value, label }) => ({ value: textOf(value), label: textOf(label) }))
    .filter(({ value, label }) => value && label)
}

export function imageBlockMaxCount({ type, maxCount }: PartnerProgramBlock): number {
  // includes compares without conversion, so '2' and 2.5 both give 1.
  return type === 'input_image' && [1, 2, 3].includes(maxCount as number) ? (maxCount as number) : 1
}

/**
 * An answer of the wrong kind counts as empty, here and in imageAnswer.
 */
const textAnswer = (answer: PartnerProgramAnswers[string] | undefined): string =>
  typeof answer === 'string' ? answer.trim() : ''
const imageAnswer = (answer: PartnerProgramAnswers[string] | undefined): UploadedMedia[] =>
  Array.isArray(answer) ? answer : []

export function isPartnerFormComplete(
  blocks: readonly PartnerProgramBlock[],
  answers: PartnerProgramAnswers,
): boolean {
  return blocks.every((block) => {
    if (!isInput(block) || block.required !== true) return true
    const answer = answers[blockKey(block)]
    // Choices are strings too and take the text path, so mere spaces don't fulfil a required
    // block.
    return block.type === 'input_image' ? imageAnswer(answer).length > 0 : textAnswer(answer) !== ''
  })
}

/** What goes out: nothing empty, and where one picture is allowed just that one. */
export function buildPartnerAnswers(
  blocks: readonly PartnerProgramBlock[],
  answers: PartnerProgramAnswers,
): Dictionary {
  const built: Dictionary = {}
  for (const block of blocks.filter(isInput)) {
    const answer = answers[blockKey(block)]
    const images = imageAnswer(answer)
    // Where one picture is allowed it goes out bare; with a limit of 2 or 3 even a single picture
    // stays in a list.
    if (block.type !== 'input_image') {
      if (textAnswer(answer)) built[blockKey(block)] = textAnswer(answer)
    } else if (images.length) built[blockKey(block)] = imageBlockMaxCount(block) === 1 ? images[0] : images
  }
  return built
}
