import { findTermSpan } from './find-term-span'
import { BLOCK_TERMS } from './sensitive-terms'
import { textContainsTerm } from './text-contains-term'
import { prepareText } from './word-segments'

/** A text of nothing but blocked words must not keep the page busy. */
const MAX_PASSES = 64

/** Takes the terms out of a text, the longest first. */
export function stripTerms(text: unknown, terms: readonly string[]): string {
  let rest = String(text ?? '')
  if (!rest || !Array.isArray(terms)) return rest
  const longestFirst = terms
    .filter((term) => typeof term === 'string' && term !== '')
    .sort((a, b) => b.length - a.length)
  for (let pass = 0; pass < MAX_PASSES; pass++) {
    const shorter = withoutOneMatch(rest, longestFirst)
    if (shorter === null) break
    rest = shorter
  }
  return rest
}

export function stripBlockedTerms(text: unknown): string {
  return stripTerms(text, BLOCK_TERMS)
}

/** The same value with every text in it cleaned. */
export function stripBlockedTermsDeep<T>(value: T): T
export function stripBlockedTermsDeep(value: unknown): unknown {
  if (typeof value === 'string') return stripBlockedTerms(value)
  if (Array.isArray(value)) return value.map((item) => stripBlockedTermsDeep(item))
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, stripBlockedTermsDeep(item)]))
}

function withoutOneMatch(text: string, terms: readonly string[]): string | null {
  const prepared = prepareText(text)
  for (const term of terms) {
    const span = textContainsTerm(text, term, prepared) && findTermSpan(text, term, prepared)
    if (span) return text.slice(0, span.start) + text.slice(span.end)
  }
  return null
}
