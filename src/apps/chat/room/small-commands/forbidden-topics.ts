/*
 * Turns what a user writes about unwanted topics into clean terms, in two ways. The form accepts
 * exactly one topic and answers anything else with a text to show, while a free chat message may
 * list several and simply yields those that are usable. Both strip endings and refuse generic
 * words by the same rules.
 */
import { SMALL_COMMANDS } from './small-commands'

const MAX_TERM = 30
const MAX_TERMS = 5
/** Longer texts are talk, not a list of topics. */
const MAX_TAIL = 154

const SEPARATORS = /[\s、,，;；/／|]+/
const ENDING = /[。.!！?？~～\s]*[了啦吧呀哦噢哈呢]?[。.!！?？~～\s]*$/
const GENERIC = /^(这个|那个|这些|那些)(事情?|话题|东西)?$|^(事情|话题|东西|它|他|她|话|说话)$/

const ERROR_TEXTS = {
  empty: '写下具体话题',
  separator: '一次只发一个话题',
  generic: '换个更具体的话题',
  too_long: '话题太长了，精简一点',
}

export type TopicCheck = { ok: true; term: string } | { ok: false; errorText: string }

/** The one topic that the user typed. */
export function validateTopicTerm(input: string): TopicCheck {
  // Empty pieces are dropped before counting, so 工作、 is still one topic.
  const pieces = input.split(SEPARATORS).filter(Boolean)
  const term = normalizeTopicTerm(pieces[0] ?? '')
  const refuse = (reason: keyof typeof ERROR_TEXTS) =>
    ({ ok: false, errorText: ERROR_TEXTS[reason] }) as const
  if (pieces.length > 1) return refuse('separator')
  if (!term) return refuse('empty')
  if (term.length > MAX_TERM) return refuse('too_long')
  return GENERIC.test(term) ? refuse('generic') : { ok: true, term }
}

/** What a text asks the character not to mention; nothing unless it names something. */
export function suppressionTermsOf(text: string): string[] {
  const said = text.trim()
  const triggers = SMALL_COMMANDS.find(({ id }) => id === 'memory_suppression')?.triggers ?? []
  // No trigger is the beginning of another, so the first hit is the only one.
  const trigger = triggers.find((each) => said.startsWith(each))
  const tail = trigger ? said.slice(trigger.length).trim() : ''
  if (tail.length > MAX_TAIL) return []
  const terms = tail.split(SEPARATORS).map(normalizeTopicTerm).filter(isSpecificTopic)
  // Duplicates go before the cut, so a repeated topic doesn't use up one of the five places.
  return [...new Set(terms)].slice(0, MAX_TERMS)
}

const normalizeTopicTerm = (text: string): string => text.trim().replace(ENDING, '')

const isSpecificTopic = (term: string): boolean =>
  term !== '' && term.length <= MAX_TERM && !GENERIC.test(term)
