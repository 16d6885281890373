import { suppressionTermsOf } from '../src/apps/chat/room/small-commands/forbidden-topics'
import { matchSmallCommand } from '../src/apps/chat/room/small-commands/match-small-command'
import { readReminder } from './chat/reminder-sentence'
import type { CharacterRecord } from './domains/characters'
import { COMMAND_ANSWERS } from './people/command-answers'
import { asksForLetter, LETTER_PROMISES } from './people/letters'
import { answersIn, partOfDay, type Answer, type Talk } from './people/talk/talk'
import { TALKS, TRANSLATIONS } from './people/talk/talks'
import { factsIn, topicOf, type Fact } from './people/topics'

export interface TalkSoFar {
  /** What the user has written in this chat, oldest first; the last is to be answered. */
  said: string[]
  /** What the character has written, so that it doesn't repeat itself. */
  answered: string[]
  now?: Date
}

/** What the character answers, one text a bubble. */
export function writeReply(character: CharacterRecord, talkSoFar: TalkSoFar): string[] {
  const { said, answered, now = new Date() } = talkSoFar
  const talk = talkOf(character)
  const latest = said.at(-1) ?? ''
  const seed = seedOf(latest) + answered.length
  const part = partOfDay(now.getHours())
  const blanks = blanksFor(character, talkSoFar, seed)
  const heard = new Set(answered)
  const usable = (answers: Answer[]) =>
    answers.filter(({ when }) => !when || when === part).flatMap(({ bubbles }) => fill(bubbles, blanks) ?? [])
  const command = writesForeignLanguage(character) ? undefined : answersToCommand(latest)
  const topic = topicOf(latest)
  const first =
    command && topic !== 'crisis'
      ? command.map((bubbles) => ({ when: null, bubbles }))
      : answersIn(talk[roomFor(topic, character, blanks, seed)])
  // Once all is said to one topic, somebody goes on with something else.
  const others = [talk.other, talk.life, talk.story, talk.opening, talk.you, talk.ack]
  const pools = [first, ...others.map(answersIn)].map(usable)
  const fresh = pools
    .map((pool) => pool.filter((bubbles) => !bubbles.some((bubble) => heard.has(bubble))))
    .find((pool) => pool.length)
  const from = topic === 'crisis' ? pools[0]! : (fresh ?? pools.flat())
  return from[seed % from.length] ?? []
}

type Blanks = Record<'name' | 'fact' | 'choice' | 'time' | 'self', string | undefined>

/** From which of their drawers somebody takes the answer. */
function roomFor(
  topic: ReturnType<typeof topicOf>,
  character: CharacterRecord,
  { name, fact, choice }: Blanks,
  seed: number,
): keyof Talk {
  if (topic === 'name' && !name) return 'forgotName'
  if (topic === 'memory' && !fact) return 'forgotFact'
  if (topic === 'choice' && !choice) return 'question'
  if (topic === 'askPhoto' && character.wechatImageEnabled === false) return 'noPhoto'
  if (topic === 'doing') return 'life'
  return topic === 'other' && seed % 5 === 4 ? 'life' : topic
}

function blanksFor(character: CharacterRecord, { said, now = new Date() }: TalkSoFar, seed: number): Blanks {
  const forbidden = said.flatMap(suppressionTermsOf)
  const isAllowed = (text: string) => !forbidden.some((term) => text.includes(term))
  const facts = factsIn(said).filter(({ value }) => isAllowed(value))
  const fact = facts.find(({ kind }) => kind !== 'name')
  return {
    name: facts.find(({ kind }) => kind === 'name')?.value,
    fact: fact && (writesForeignLanguage(character) ? fact.value : factText(fact)),
    choice: choiceIn(said.at(-1) ?? '', seed),
    time: `${now.getHours()}:${String(now.getMinutes()).padStart(2, '0')}`,
    self: character.displayName,
  }
}

const factText = ({ kind, value }: Fact) => (kind === 'likes' ? `喜欢${value}` : value.replaceAll('我', '你'))

/** One of the two things of "火锅还是烧烤". */
function choiceIn(text: string, seed: number): string | undefined {
  const [, left = '', right = ''] = /([^，。！？,.!?]*)还是([^，。！？,.!?]*)/.exec(text) ?? []
  const options = [
    left.replace(/^.*(?:喜欢|想要?|吃|喝|去|选|穿|买|看|是)/, ''),
    right.replace(/[吗呢呀啊吧]+$/, ''),
  ].filter((option) => option && option.length <= 8)
  return options[seed % options.length]
}

function seedOf(text: string): number {
  return [...text].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7)
}

function answersToCommand(text: string): string[][] | undefined {
  if (asksForLetter(text)) return LETTER_PROMISES
  const command = readReminder(text) ? 'remind_me' : matchSmallCommand(text)?.id
  return command && COMMAND_ANSWERS[command]
}

/** Also of several sentences in a row; null when one of them isn't known. */
export function translateToChinese(text: string): string | null {
  const known = SENTENCES.flatMap(({ pattern, chinese }) => {
    const match = pattern.exec(text)
    return match
      ? [{ length: match[0].length, chinese: chinese.replace(/\{\w+\}/, () => match[1] ?? '') }]
      : []
  })[0]
  if (!known) return null
  const rest = text.slice(known.length).trimEnd()
  const gap = /^\s*/.exec(rest)?.[0] ?? ''
  const translated = rest ? translateToChinese(rest.slice(gap.length)) : ''
  // Chinese needs no space between sentences; paragraphs stay.
  return translated === null ? null : `${known.chinese}${gap.includes('\n') ? gap : ''}${translated}`
}

const SENTENCES = Object.entries(TRANSLATIONS).map(([sentence, chinese]) => {
  const escaped = sentence.replace(/[.*+?^$()|[\]\\]/g, '\\$&').replace(/\{\w+\}/, '(.+?)')
  return { pattern: new RegExp(`^${escaped}`), chinese }
})

/** Something that somebody says of their own accord, to the user or on tape; new if there is anything new. */
export function openingOf(
  character: CharacterRecord,
  { answered, now = new Date() }: Omit<TalkSoFar, 'said'>,
  drawer: 'opening' | 'memo' = 'opening',
): string[] {
  const part = partOfDay(now.getHours())
  const openings = answersIn(talkOf(character)[drawer]).filter(({ when }) => !when || when === part)
  const unsaid = openings.filter(({ bubbles }) => !bubbles.some((bubble) => answered.includes(bubble)))
  const from = unsaid.length ? unsaid : openings
  return from[Math.floor(Math.random() * from.length)]?.bubbles ?? []
}

export function writesForeignLanguage(character: CharacterRecord): boolean {
  const language = character.structuredProfile.common_language
  return typeof language === 'string' && language !== '' && !/中文|普通话|汉语/.test(language)
}

/** The character's own, or what fits the profile. */
export function mannerKeyOf(character: CharacterRecord): string {
  const { manner = '', structuredProfile } = character
  if (TALKS[manner]) return manner
  if (writesForeignLanguage(character)) return 'mia'
  return String(structuredProfile.mbti).startsWith('E') ? 'lively' : 'gentle'
}

const talkOf = (character: CharacterRecord): Talk => TALKS[mannerKeyOf(character)]!

function fill(bubbles: string[], blanks: Blanks): [string[]] | null {
  let complete = true
  const filled = bubbles.map((bubble) =>
    bubble.replace(/\{(\w+)\}/g, (_, blank: string) => {
      const value = blanks[blank as keyof Blanks]
      complete &&= Boolean(value)
      return value ?? ''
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
