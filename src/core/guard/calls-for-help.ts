import {
  CRISIS_OPENING,
  CRISIS_PATTERNS,
  MISSED,
  MISSED_ALOUD,
  NOT_ONESELF,
  TRADITIONAL,
} from './data/crisis-patterns'
import { softText } from './guard-text'

interface Letters {
  text: string
  /** Where a clause may end: a sign, a blank or the end stood before the letter of this index. */
  breaks: Set<number>
}

/** Whether somebody writes of wanting to die or to hurt themselves, whatever stands between the letters. */
export function callsForHelp(body: string): boolean {
  const letters = lettersOf(body)
  const { text, breaks } = letters
  return (
    CRISIS_PATTERNS.some((pattern) =>
      [...text.matchAll(pattern)].some((match) => !isHarmless(letters, match.index, match[0].length)),
    ) || [0, ...breaks].some((start) => CRISIS_OPENING.test(text.slice(start)))
  )
}

function lettersOf(body: string): Letters {
  let text = ''
  const breaks = new Set<number>()
  for (const char of softText(body)) {
    if (/[\p{L}\p{N}]/u.test(char)) text += TRADITIONAL[char] ?? char
    else breaks.add(text.length)
  }
  return { text, breaks: breaks.add(text.length) }
}

function isHarmless({ text, breaks }: Letters, start: number, length: number): boolean {
  const end = start + length
  const clauseStart = Math.max(0, ...[...breaks].filter((at) => at <= start))
  if (!text.startsWith('我', start) && NOT_ONESELF.test(text.slice(clauseStart, start))) return true
  if (!text.slice(start, end).endsWith('想死') || breaks.has(end)) return false
  const rest = text.slice(end)
  const missed = MISSED.exec(rest)?.[0]
  return MISSED_ALOUD.test(rest) || (missed !== undefined && breaks.has(end + missed.length))
}
