import { suppressionTermsOf } from '../src/apps/chat/room/small-commands/forbidden-topics'
import { matchSmallCommand } from '../src/apps/chat/room/small-commands/match-small-command'
import { readReminder } from './chat/reminder-sentence'
import type { CharacterRecord } from './domains/characters'
import { COMMAND_ANSWERS } from './people/command-answers'
import { asksForLetter, LETTER_PROMISES } from './people/letters'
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
  const forbidden = said.flatMap(suppressionTermsOf)
  const isForbidden = (text: string) => forbidden.some((term) => text.includes(term))
  const facts = factsIn(said).filter(({ value }) => !isForbidden(value))
  const topic = topicOf(latest)
  const name = facts.find((fact) => fact.kind === 'name')?.value
  const fact = facts.find((each) => each.kind !== 'name')?.value

  const choices =
    (topic !== 'crisis' && !writesForeignLanguage(character) && answersToCommand(latest)) ||
    (topic === 'name' && name
      ? manner.rememberName
      : topic === 'memory' && fact
        ? manner.rememberFact
        : (manner[topic] ?? manner.other))
  const blanks: Record<string, string | undefined> = {
    name,
    fact,
    echo: isForbidden(latest) ? undefined : echoOf(latest),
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

function answersToCommand(text: string): string[][] | undefined {
  if (asksForLetter(text)) return LETTER_PROMISES
  const command = readReminder(text) ? 'remind_me' : matchSmallCommand(text)?.id
  return command && COMMAND_ANSWERS[command]
}

/** Also of several sentences in a row; null when one of them isn't known. */
export function translateToChinese(text: string): string | null {
  const known = Object.keys(TRANSLATIONS).find((sentence) => text.startsWith(sentence))
  if (!known) return null
  const rest = text.slice(known.length).trimEnd()
  const gap = /^\s*/.exec(rest)?.[0] ?? ''
  const translated = rest ? translateToChinese(rest.slice(gap.length)) : ''
  // Chinese needs no space between sentences; paragraphs stay.
  return translated === null ? null : `${TRANSLATIONS[known]}${gap.includes('\n') ? gap : ''}${translated}`
}

export function writesForeignLanguage(character: CharacterRecord): boolean {
  const language = character.structuredProfile.common_language
  return typeof language === 'string' && language !== '' && !/中文|普通话|汉语/.test(language)
}

/** The character's own, or what fits the profile. */
export function mannerKeyOf(character: CharacterRecord): string {
  const { manner = '', structuredProfile } = character
  if (MANNERS[manner]) return manner
  if (writesForeignLanguage(character)) return 'mia'
  return String(structuredProfile.mbti).startsWith('E') ? 'lively' : 'gentle'
}

const mannerOf = (character: CharacterRecord): Manner => MANNERS[mannerKeyOf(character)]!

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
export function echoOf(text: string): string | undefined {
  const clause = text
    .split(/[，。！？,.!?\n]/)
    .map((part) => part.trim())
    .filter(Boolean)
    .at(-1)
  return clause && clause.length >= 2 && clause.length <= 14 ? clause : undefined
}
