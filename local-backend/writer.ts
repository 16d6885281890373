import type { CharacterRecord } from './domains/characters'
import { MANNERS, TRANSLATIONS, type Manner } from './people/manners'
import { factsIn, topicOf } from './people/topics'

export interface TalkSoFar {
  /** What the user has written in this chat, oldest first; the last is to be answered. */
  said: string[]
  /** What the character has written, so that it doesn't repeat itself. */
  answered: string[]
}

/** What the character answers, one text a bubble. */
export function writeReply(character: CharacterRecord, { said, answered }: TalkSoFar): string[] {
  const manner = mannerOf(character)
  const latest = said.at(-1) ?? ''
  const facts = factsIn(said)
  const topic = topicOf(latest)
  const name = facts.find((fact) => fact.kind === 'name')?.value
  const fact = facts.find((each) => each.kind !== 'name')?.value

  const choices =
    topic === 'name' && name
      ? manner.rememberName
      : topic === 'memory' && fact
        ? manner.rememberFact
        : (manner[topic] ?? manner.other)
  const blanks: Record<string, string | undefined> = {
    name,
    fact,
    echo: echoOf(latest),
    self: character.displayName,
  }
  const filled = choices.flatMap((bubbles) => fill(bubbles, blanks) ?? [])
  const usable = filled.length ? filled : manner.other.flatMap((bubbles) => fill(bubbles, blanks) ?? [])
  const recent = new Set(answered.slice(-12))
  return (
    usable.find((bubbles) => !bubbles.some((bubble) => recent.has(bubble))) ??
    usable[said.length % usable.length] ??
    []
  )
}

/** Also of several sentences in a row; null when one of them isn't known. */
export function translateToChinese(text: string): string | null {
  const known = Object.keys(TRANSLATIONS).find((sentence) => text.startsWith(sentence))
  if (!known) return null
  const rest = text.slice(known.length).trim()
  const translated = rest ? translateToChinese(rest) : ''
  return translated === null ? null : `${TRANSLATIONS[known]}${translated}`
}

export function writesForeignLanguage(character: CharacterRecord): boolean {
  const language = character.structuredProfile.common_language
  return typeof language === 'string' && language !== '' && !/中文|普通话|汉语/.test(language)
}

function mannerOf(character: CharacterRecord): Manner {
  const chosen = MANNERS[character.manner ?? '']
  if (chosen) return chosen
  if (writesForeignLanguage(character)) return MANNERS.mia as Manner
  return (
    String(character.structuredProfile.mbti).startsWith('E') ? MANNERS.lively : MANNERS.gentle
  ) as Manner
}

function fill(bubbles: string[], blanks: Record<string, string | undefined>): [string[]] | null {
  let complete = true
  const filled = bubbles.map((bubble) =>
    bubble.replace(/\{(\w+)\}/g, (_, blank: string) => {
      complete &&= Boolean(blanks[blank])
      return blanks[blank] ?? ''
    }),
  )
  return complete ? [filled] : null
}

/** The last clause of what was said, when it is short enough to quote. */
function echoOf(text: string): string | undefined {
  const clause = text
    .split(/[，。！？,.!?\n]/)
    .map((part) => part.trim())
    .filter(Boolean)
    .at(-1)
  return clause && clause.length >= 2 && clause.length <= 14 ? clause : undefined
}
