/*
 * Judges texts before they are sent or kept, and finds the one that stands in the way. Both paths
 * trim the texts, pass over empty ones and test terms through the same helper. Calls for help and
 * the age pairing matter only for sending.
 */
import { callsForHelp } from './calls-for-help'
import { analyzeMinorSignals } from './minor-signals'
import { BLOCK_TERMS, CRISIS_TERMS } from './sensitive-terms'
import { textContainsTerm } from './text-contains-term'
import { prepareText, type PreparedText } from './word-segments'

/** A text on its way to others, or one that is kept. */
export type SensitiveContext = 'send' | 'save'
export type SensitiveVerdict = 'none' | 'block' | 'crisis'

/** The first text with a hit decides; within one text a call for help outweighs everything. */
export function classifySensitiveInput(
  texts: readonly string[],
  context: SensitiveContext = 'send',
): SensitiveVerdict {
  for (const text of texts) {
    const body = text.trim()
    if (!body) continue
    // Prepared once per text and handed to every term check, so the text is not split into words
    // again for each term.
    const prepared = prepareText(body)
    if (context === 'send' && (holdsTerm(prepared, CRISIS_TERMS) || callsForHelp(body))) return 'crisis'
    if (holdsTerm(prepared, BLOCK_TERMS) || (context === 'send' && isBlockedForMinors(body))) return 'block'
  }
  return 'none'
}

/** The text that keeps the others from going out, trimmed. */
export function firstBlockedText(
  texts: readonly unknown[],
  context: SensitiveContext = 'send',
): string | null {
  // Every text is searched for terms before the age pairing is tried, so a later text with a term
  // wins over an earlier one with the pairing.
  const withTerm = findTextWithTerm(texts, BLOCK_TERMS)
  if (withTerm !== null || context === 'save') return withTerm
  return filledTexts(texts).find(isBlockedForMinors) ?? null
}

/**
 * Looks for terms only: a text refused just for the age pairing gives false.
 */
export function hasBlockedText(texts: readonly unknown[]): boolean {
  return findTextWithTerm(texts, BLOCK_TERMS) !== null
}

export function findTextWithTerm(texts: unknown, terms: unknown): string | null {
  if (!Array.isArray(texts) || !Array.isArray(terms)) return null
  const known = terms.filter((term) => typeof term === 'string')
  return filledTexts(texts).find((text) => holdsTerm(prepareText(text), known)) ?? null
}

function holdsTerm(text: PreparedText, terms: readonly string[]): boolean {
  return terms.some((term) => textContainsTerm(text.body, term, text))
}

function isBlockedForMinors(text: string): boolean {
  return analyzeMinorSignals(text).blockSend
}

/**
 * Other values are dropped, not converted, so indexes here need not match the caller's list.
 */
function filledTexts(texts: readonly unknown[]): string[] {
  return texts
    .filter((text) => typeof text === 'string')
    .map((text) => text.trim())
    .filter(Boolean)
}
