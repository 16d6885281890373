/*
 * Decides whether a text holds a listed term. A term is read once into a `KnownTerm`, whose kind
 * picks the comparison: Latin terms need a word boundary on both sides, terms of kind `words` go
 * by the segmenter's words unless listed as loose, and the rest match as plain substrings. A
 * caller with many terms passes one `PreparedText`, so that the text is prepared a single time.
 */
import { LOOSE_TERMS, PUNCTUATION_TOLERANT_TERMS, WHOLE_WORD_PHRASES } from './data/term-rules'
import { compactText, GAP, spacedCompactText } from './guard-text'
import { findWholeWordSpan } from './term-occurrences'
import { prepareText, type PreparedText } from './word-segments'

export interface KnownTerm {
  /** As listed, and without signs and blanks. */
  forms: readonly string[]
  compact: string
  spaced: string
  /** Latin letters are compared word by word, two Han characters too, everything else letter by letter. */
  kind: 'latin' | 'words' | 'plain'
  isPunctuationTolerant: boolean
  isLoose: boolean
}

const HAN = /[\u4e00-\u9fff]/
/**
 * Keyed by the term exactly as listed; entries stay for the life of the module.
 */
const known = new Map<string, KnownTerm>()

export function textContainsTerm(text: string, term: string, prepared?: PreparedText): boolean {
  if (!term) return false
  const { forms, compact, spaced, kind, isPunctuationTolerant, isLoose } = knownTerm(term)
  // Nothing may be left of a term once it is compacted, and `includes('')` is true for every text.
  if (!compact) return false
  const ready = prepared ?? prepareText(text)
  if (kind === 'latin') {
    return (
      holdsWord(ready.spaced, compact) ||
      holdsWord(ready.compact, compact) ||
      // Between other words of a sentence, an entry of several words is found by its own blanks.
      (spaced !== compact && holdsWord(ready.spaced, spaced))
    )
  }
  if (kind === 'plain') return text.trim().includes(term) || ready.compact.includes(compact)
  return (
    forms.some((form) => findWholeWordSpan(ready, form) !== null) ||
    (isPunctuationTolerant && forms.some((form) => findWholeWordSpan(ready, form, true) !== null)) ||
    (isLoose && forms.some((form) => ready.spaced.includes(form)))
  )
}

export function knownTerm(term: string): KnownTerm {
  let found = known.get(term)
  if (!found) known.set(term, (found = readTerm(term)))
  return found
}

function readTerm(term: string): KnownTerm {
  const compact = compactText(term)
  const forms = [...new Set([term, compact])]
  const isOneOf = (list: readonly string[]) => forms.some((form) => list.includes(form))
  const isLatin = !HAN.test(term) && /^[a-z0-9]+$/.test(compact)
  // Either form may be the one with exactly two Han characters, so a sign inside the listed term
  // doesn't change its kind.
  const isWords = forms.some((form) => /^[\u4e00-\u9fff]{2}$/.test(form)) || isOneOf(WHOLE_WORD_PHRASES)
  return {
    forms,
    compact,
    spaced: spacedCompactText(term.trim()),
    kind: isLatin ? 'latin' : isWords ? 'words' : 'plain',
    isPunctuationTolerant: isOneOf(PUNCTUATION_TOLERANT_TERMS),
    isLoose: isOneOf(LOOSE_TERMS),
  }
}

/**
 * Only lower-case letters and digits count as part of a word; at the edges of the text `GAP`
 * stands in for the missing neighbour.
 */
export function isWholeLatinWord(text: string, start: number, end: number): boolean {
  return !/[a-z0-9]/.test((text[start - 1] ?? GAP) + (text[end] ?? GAP))
}

function holdsWord(text: string, word: string): boolean {
  // A hit inside a longer word doesn't end the search: for `art` in `cart art` the hit at 1 fails
  // because of the `c`, the one at 5 counts.
  for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
    if (isWholeLatinWord(text, at, at + word.length)) return true
  }
  return false
}
