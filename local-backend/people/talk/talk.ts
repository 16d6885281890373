import type { Topic } from '../topics'

/**
 * What somebody says to each topic, an answer a line, its bubbles parted by "｜". "@late" in front keeps an answer
 * for that part of the day. `{name}` is what the user wants to be called, `{fact}` something they told, `{choice}`
 * one of two things they named, `{time}` the hour, `{self}` the speaker. Behind " = " stands the Chinese of a
 * foreign sentence.
 */
export type Talk = Record<
  Exclude<Topic, 'doing'> | 'noPhoto' | 'forgotName' | 'forgotFact' | 'life' | 'memo' | 'opening',
  string
>

export type PartOfDay = 'morning' | 'noon' | 'evening' | 'late'

export interface Answer {
  when: PartOfDay | null
  bubbles: string[]
}

export function partOfDay(hour: number): PartOfDay {
  if (hour >= 5 && hour < 11) return 'morning'
  if (hour >= 11 && hour < 17) return 'noon'
  return hour >= 17 && hour < 23 ? 'evening' : 'late'
}

const read = new Map<string, Answer[]>()

export function answersIn(text: string): Answer[] {
  let answers = read.get(text)
  if (!answers) {
    answers = text
      .split('\n')
      .filter(Boolean)
      .map((line) => {
        const [, when, rest = ''] = /^(?:@(\w+) )?(.*)$/.exec(line) ?? []
        return {
          when: (when as PartOfDay | undefined) ?? null,
          bubbles: rest.split('｜').map((bubble) => bubble.split(' = ')[0]!),
        }
      })
    read.set(text, answers)
  }
  return answers
}

/** The foreign sentences of a talk with their Chinese. */
export function translationsIn(talk: Talk): Record<string, string> {
  const sentences = Object.values(talk).flatMap((text) => text.split(/[\n｜]/))
  return Object.fromEntries(
    sentences
      .filter((sentence) => sentence.includes(' = '))
      .map((sentence) => sentence.replace(/^@\w+ /, '').split(' = ') as [string, string]),
  )
}
