import type { SmallCommandId } from '../../../src/apps/chat/room/small-commands/small-commands'
import type { Topic } from '../topics'

/** Where somebody keeps what they say: to each topic, to the phone's small commands, and for moments of their own. */
export type Drawer =
  | Topic
  | SmallCommandId
  /** Something about themselves that has no drawer of its own. */
  | 'personal'
  /** They are asked for a photo, and may not send any. */
  | 'noPhoto'
  /** They have no voice to speak with. */
  | 'noCall'
  /** Under a photo of themselves. */
  | 'selfie'
  | 'forgotName'
  | 'forgotFact'
  /** To somebody who isn't well and goes on talking. */
  | 'listen'
  /** The user has taken back what was to be answered. */
  | 'recalled'
  /** The user comes back after days. */
  | 'absent'
  /** How it went, the thing that the user had today. */
  | 'recall'
  /** The user wants the same once more, and all has been said to that. */
  | 'again'
  /** Before the first answer to somebody who writes in another language. */
  | 'otherLanguage'
  /** What they are doing, whatever day it is. */
  | 'life'
  | 'memo'
  /** Of their own accord; the second when the user hasn't answered the last. */
  | 'opening'
  | 'silence'

/**
 * An answer a line, its bubbles parted by "｜". "@late" in front keeps an answer for that part of the day. Indented
 * below it stands how the talk goes on: after a yes (+), after a no (-) and after anything else (*). Behind " = "
 * stands the Chinese of a foreign sentence. Blanks: `{name}` is what the user wants to be called, `{fact}` something
 * they told, `{event}` what they had before them, `{choice}` one of two things they named, `{time}` and `{date}` of
 * now, `{self}`, `{job}`, `{hobby}` and `{years}` of the speaker.
 */
export type Talk = Partial<Record<Drawer, string>> &
  Record<'crisis' | 'other' | 'opening' | 'memo', string> & {
    /** Days that follow each other: what goes on now, and what there is to tell of the day so far. */
    days?: { now: string; told: string }[]
  }

const PARTS_OF_DAY = ['morning', 'noon', 'evening', 'late'] as const
export type PartOfDay = (typeof PARTS_OF_DAY)[number]

export interface Answer {
  when: PartOfDay | null
  bubbles: string[]
  next: { after: '+' | '-' | '*'; answer: Answer }[]
}

/** A day lasts until people sleep. */
const NIGHT_ENDS = 5

export function partOfDay(hour: number): PartOfDay {
  if (hour >= NIGHT_ENDS && hour < 11) return 'morning'
  if (hour >= 11 && hour < 17) return 'noon'
  return hour >= 17 && hour < 23 ? 'evening' : 'late'
}

export const hasCome = (part: PartOfDay, now: PartOfDay): boolean =>
  PARTS_OF_DAY.indexOf(part) <= PARTS_OF_DAY.indexOf(now)

/** Counts days, as somebody feels them who is still awake at two. */
export function dayNumber(now: Date): number {
  const felt = new Date(now.getTime() - NIGHT_ENDS * 3_600_000)
  return Math.round(Date.UTC(felt.getFullYear(), felt.getMonth(), felt.getDate()) / 86_400_000)
}

const LINE = /^( *)([+*-] )?(?:@(\w+) )?(.*)$/
const read = new Map<string, Answer[]>()

export function answersIn(text = ''): Answer[] {
  let answers = read.get(text)
  if (!answers) {
    answers = []
    for (const line of text.split('\n').filter(Boolean)) {
      const [, , mark, when, rest = ''] = LINE.exec(line) ?? []
      const answer: Answer = {
        when: (when as PartOfDay | undefined) ?? null,
        bubbles: rest.split('｜').map((bubble) => bubble.split(' = ')[0]!),
        next: [],
      }
      if (mark) answers.at(-1)?.next.push({ after: mark[0] as '+', answer })
      else answers.push(answer)
    }
    read.set(text, answers)
  }
  return answers
}

const textsOf = ({ days = [], ...drawers }: Talk): string[] => [
  ...Object.values(drawers),
  ...days.flatMap(({ now, told }) => [now, told]),
]

/** How the talk may go on after what was said last; nothing when that asked for no answer. */
export function goingOn(talk: Talk, last: string): Answer['next'] {
  if (!last) return []
  for (const text of textsOf(talk)) {
    const asked = answersIn(text).find(({ bubbles, next }) => next.length && isSaid(bubbles.at(-1)!, last))
    if (asked) return asked.next
  }
  return []
}

/** Whether the text is this sentence, its blanks filled in. */
function isSaid(sentence: string, text: string): boolean {
  const [start = '', ...rest] = sentence.split(/\{\w+\}/)
  return rest.length ? text.startsWith(start) && text.endsWith(rest.at(-1)!) : text === sentence
}

/** The foreign sentences of a talk with their Chinese. */
export function translationsIn(talk: Talk): Record<string, string> {
  const sentences = textsOf(talk).flatMap((text) => text.split(/[\n｜]/))
  return Object.fromEntries(
    sentences
      .filter((sentence) => sentence.includes(' = '))
      .map((sentence) => sentence.replace(/^ *(?:[+*-] )?(?:@\w+ )?/, '').split(' = ') as [string, string]),
  )
}
