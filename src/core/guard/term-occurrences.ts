import { HARMLESS_BEFORE } from './data/term-rules'
import { canSegment, isGap, type PreparedText, type WordSegment } from './word-segments'

export interface Span {
  start: number
  end: number
}

/** Where a term lies inside one word or covers whole words of the soft text; harmless places are left out. */
export function findWholeWordSpan(
  { soft, parts }: Pick<PreparedText, 'soft' | 'parts'>,
  term: string,
  gapsAllowed = false,
): Span | null {
  if (!term) return null
  if (!gapsAllowed && !soft.includes(term)) return null
  if (!parts.length) return canSegment() ? null : findAsWholeText(soft, term, gapsAllowed)
  for (let at = 0; at < parts.length; at++) {
    for (const { last, ...span } of spansFrom(parts, at, term, gapsAllowed)) {
      if (!HARMLESS_BEFORE[term]?.includes(wordAfter(parts, last, span.end))) return span
    }
  }
  return null
}

interface WordSpan extends Span {
  /** The segment in which it ends. */
  last: number
}

function spansFrom(
  parts: readonly WordSegment[],
  first: number,
  term: string,
  gapsAllowed: boolean,
): WordSpan[] {
  const { text, start } = parts[first]!
  if (isGap(text)) return []
  const inside: WordSpan[] = []
  for (let index = text.indexOf(term); index >= 0; index = text.indexOf(term, index + term.length)) {
    inside.push({ start: start + index, end: start + index + term.length, last: first })
  }
  if (inside.length) return inside
  const end = endOfRun(parts, first, term, gapsAllowed)
  return end < 0 ? [] : [{ start, end: parts[end]!.end, last: end }]
}

/** The segment with which the words from `first` on have become the term, or -1. */
function endOfRun(parts: readonly WordSegment[], first: number, term: string, gapsAllowed: boolean): number {
  let run = ''
  for (let at = first; at < parts.length && run.length < term.length; at++) {
    const { text } = parts[at]!
    if (isGap(text)) {
      if (gapsAllowed) continue
      return -1
    }
    run += text
    if (run === term) return at
    if (!term.startsWith(run)) return -1
  }
  return -1
}

function wordAfter(parts: readonly WordSegment[], last: number, end: number): string {
  const { text, start } = parts[last]!
  return text.slice(end - start) || (parts[last + 1]?.text ?? '')
}

/** Without a sense for words only a text that is nothing but the term is sure. */
function findAsWholeText(soft: string, term: string, gapsAllowed: boolean): Span | null {
  const bare = gapsAllowed && !soft.includes(term) ? soft.replace(/[\p{P}\p{S}\s]/gu, '') : soft
  return bare === term ? { start: 0, end: soft.length } : null
}
