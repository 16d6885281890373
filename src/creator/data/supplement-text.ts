import { CUSTOM_TOPIC_PREFIX, SUPPLEMENT_TOPICS, topicOf } from './supplement-topics'

export interface SupplementTopicText {
  /** A topic's, or `custom:` and the title. */
  key: string
  title: string
  text: string
}

const PART = /【([^】]+)】(?:\r?\n)?([\s\S]*?)(?=\s*【[^】]+】|$)/g

/** Titles that were written while the character had another pronoun are known as well. */
const KEYS = new Map(
  ['他', '她', 'Ta'].flatMap((pronoun) => SUPPLEMENT_TOPICS.map(({ key, title }) => [title(pronoun), key])),
)

/** The blocks of a long description. One without headings is about the two of you. */
export function parseSupplementTopics(text: string, pronoun: string): SupplementTopicText[] {
  if (!text.trim()) return []
  const parts = [...text.matchAll(PART)].map(([, heading = '', body = '']) => {
    const title = heading.trim()
    const topic = topicOf(KEYS.get(title) ?? '')
    return {
      key: topic?.key ?? CUSTOM_TOPIC_PREFIX + title,
      title: topic?.title(pronoun) ?? title,
      text: body.trim(),
    }
  })
  if (parts.length) return parts
  return [{ key: 'us', title: topicOf('us')!.title(pronoun), text: text.trim() }]
}

export const serializeSupplementTopics = (
  topics: readonly Pick<SupplementTopicText, 'title' | 'text'>[],
): string =>
  topics
    .filter(({ text }) => text.trim())
    .map(({ title, text }) => `【${title}】\n${text.trim()}`)
    .join('\n\n')
