/*
 * Finds a term in a text and answers with indexes into the text as it was written. The search runs
 * on a lower-cased copy without zero-width characters, and a list of positions leads back from
 * each unit of the copy to its source. Strict matching is tried over the whole text before signs
 * between the letters are allowed.
 */
import { findWholeWordSpan, type Span } from './term-occurrences'
import { isWholeLatinWord, knownTerm } from './text-contains-term'
import { wordSegments, type PreparedText } from './word-segments'

/**
 * Has no g flag: test() on a global pattern remembers where it stopped and would miss characters
 * on the next call.
 */
const ZERO_WIDTH = /[\u200b-\u200d\ufeff]/
const SIGN = /[\p{P}\p{S}]/u

/** Where a term stands in the text as it was written, with whatever was put between its letters. */
export function findTermSpan(text: string, term: string, prepared?: PreparedText): Span | null {
  if (!term) return null
  const { forms, kind, isPunctuationTolerant, isLoose } = knownTerm(term)
  const { soft, positions } = softWithPositions(text)
  // The order of the forms decides, not their place in the text: a later form is tried only if the
  // earlier ones are nowhere.
  const firstOf = (find: (form: string) => Span | null) => forms.map(find).find((span) => span !== null)

  if (kind === 'words') {
    // The prepared parts must come from this same text, or the span would point to the wrong
    // place.
    const words = { soft, parts: prepared?.parts ?? wordSegments(soft) }
    const span =
      firstOf((form) => findWholeWordSpan(words, form)) ??
      (isPunctuationTolerant ? firstOf((form) => findWholeWordSpan(words, form, true)) : undefined) ??
      (isLoose ? firstOf((form) => findLetters(soft, form, { acrossSigns: true })) : undefined)
    return inText(span, positions)
  }
  const written = text.indexOf(term)
  if (kind === 'plain' && written >= 0) return { start: written, end: written + term.length }
  const wholeWord = kind === 'latin'
  const span =
    firstOf((form) => findLetters(soft, form.toLowerCase(), { wholeWord })) ??
    firstOf((form) => findLetters(soft, form.toLowerCase(), { wholeWord, acrossSigns: true }))
  return inText(span, positions)
}

function softWithPositions(text: string): { soft: string; positions: number[] } {
  let soft = ''
  const positions: number[] = []
  for (let at = 0; at < text.length; at++) {
    if (ZERO_WIDTH.test(text[at]!)) continue
    const lower = text[at]!.toLowerCase()
    soft += lower
    // Lower-casing can lengthen a character: "İ" becomes two units, and both must point to the
    // same index.
    for (let unit = 0; unit < lower.length; unit++) positions.push(at)
  }
  return { soft, positions }
}

function inText(span: Span | undefined, positions: readonly number[]): Span | null {
  const start = span && positions[span.start]
  const last = span && positions[span.end - 1]
  return start === undefined || last === undefined ? null : { start, end: last + 1 }
}

function findLetters(soft: string, letters: string, { acrossSigns = false, wholeWord = false }): Span | null {
  if (!letters) return null
  for (let start = soft.indexOf(letters[0]!); start >= 0; start = soft.indexOf(letters[0]!, start + 1)) {
    const end = endOfLetters(soft, start, letters, acrossSigns)
    if (end >= 0 && (!wholeWord || isWholeLatinWord(soft, start, end))) return { start, end }
  }
  return null
}

/** Signs between the letters may be stepped over, blanks never. */
function endOfLetters(soft: string, start: number, letters: string, acrossSigns: boolean): number {
  // In "很vi.l-e吧" the search for "vile" starts at 1, steps over "." and "-", and ends at 7. A
  // blank is no sign, so "坏 词 儿" fails at index 1.
  let matched = 0
  for (let at = start; at < soft.length; at++) {
    if (soft[at] === letters[matched]) matched++
    else if (!acrossSigns || !SIGN.test(soft[at]!)) return -1
    if (matched === letters.length) return at + 1
  }
  return -1
}
