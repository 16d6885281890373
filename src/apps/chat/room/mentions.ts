/*
 * Keeps mentions as spans beside the composer's text and turns them into message metadata.
 * Inserting and deleting first build the new text, then have `relocateMentions` look up each token
 * again, so the returned offsets fit the returned text. Nothing is stored here: the caller passes
 * its spans in and has to keep the ones it gets back.
 */
import type { ChatMessageMetadata } from '../data/rules/chat-message'

const ALL_LABEL = '所有人'

export type MentionTarget = { kind: 'all' } | { kind: 'person'; characterId: string; displayName: string }

/** Where a mention stands in the composer's text, its blank included. */
export type MentionSpan = MentionTarget & { start: number; end: number }

export interface MentionEdit {
  text: string
  caret: number
  mentions: MentionSpan[]
}

function mentionTokenText(target: MentionTarget): string {
  return `@${target.kind === 'all' ? ALL_LABEL : target.displayName} `
}

/** Finds the mentions again after the text has changed; one that was edited is none any more. */
export function relocateMentions(text: string, spans: readonly MentionSpan[]): MentionSpan[] {
  const found: MentionSpan[] = []
  for (const span of spans) {
    const token = mentionTokenText(span)
    // Ends are exclusive, so two mentions may touch but not overlap.
    const isFree = (start: number) =>
      found.every((other) => start + token.length <= other.start || start >= other.end)
    let start = text.indexOf(token)
    // The same person can be mentioned twice. In "早@安 和@安 " the second span first meets the token
    // at 1, which is taken, and moves on to 5.
    while (start >= 0 && !isFree(start)) start = text.indexOf(token, start + 1)
    if (start >= 0) found.push({ ...span, start, end: start + token.length })
  }
  // A new mention is appended to the spans wherever it stands in the text, so the order has to be
  // restored here.
  return found.sort((a, b) => a.start - b.start)
}

/** Takes the place of the "@" that opened the list. */
export function insertMention(
  text: string,
  caret: number,
  spans: readonly MentionSpan[],
  target: MentionTarget,
): MentionEdit {
  const at = Math.min(Math.max(caret, 0), text.length)
  const start = text[at - 1] === '@' ? at - 1 : at
  const token = mentionTokenText(target)
  const end = start + token.length
  const edited = text.slice(0, start) + token + text.slice(at)
  return {
    text: edited,
    caret: end,
    mentions: relocateMentions(edited, [...spans, { ...target, start, end }]),
  }
}

/** A mention goes as a whole. Null when there is none before the caret. */
export function deleteMentionAtCaret(
  text: string,
  caret: number,
  spans: readonly MentionSpan[],
): MentionEdit | null {
  // A caret right behind the mention hits it, one right before it does not; a caret inside it
  // takes the whole mention too.
  const span = spans.find(({ start, end }) => start < caret && caret <= end)
  if (!span) return null
  const edited = text.slice(0, span.start) + text.slice(span.end)
  // Compared by identity, so another mention of the same person stays.
  const others = spans.filter((each) => each !== span)
  return { text: edited, caret: span.start, mentions: relocateMentions(edited, others) }
}

/**
 * Opens the list for a single "@" that was typed. A longer insertion that contains the sign does
 * not open it, nor does text that an input method is still composing.
 */
export function shouldOpenMentionPicker(input: {
  isGroupChat: boolean
  isComposing: boolean
  insertedText: string | null
  addedCharCount: number
}): boolean {
  const { isGroupChat, isComposing, insertedText, addedCharCount } = input
  return isGroupChat && !isComposing && addedCharCount === 1 && insertedText === '@'
}

/** Whom the server shall tell, and what bubbles highlight; nothing without mentions. */
export function mentionMetadata(spans: readonly MentionSpan[]): ChatMessageMetadata {
  if (!spans.length) return {}
  // One mention of everybody outweighs the people named beside it; their ids are left out.
  if (spans.some(({ kind }) => kind === 'all')) {
    return {
      mentionScope: 'all',
      mentions: [{ characterId: null, displayName: ALL_LABEL }],
      mentionedCharacterIds: [],
    }
  }
  // `flatMap` instead of `filter` lets the type narrow to people, whose fields are read below.
  const people = spans.flatMap((span) => (span.kind === 'person' ? [span] : []))
  // `mentions` keeps repetitions, while each id is listed once: two mentions of "a" give two
  // entries but `['a']`.
  return {
    mentionScope: 'people',
    mentions: people.map(({ characterId, displayName }) => ({ characterId, displayName })),
    mentionedCharacterIds: [...new Set(people.map(({ characterId }) => characterId))],
  }
}

/**
 * Takes the three mention fields out and keeps the rest in a new object. Gives undefined when
 * nothing else is left, also for missing metadata.
 */
export function stripMentionMetadata(
  metadata: ChatMessageMetadata | null | undefined,
): ChatMessageMetadata | undefined {
  const { mentionScope: _scope, mentionedCharacterIds: _ids, mentions: _shown, ...rest } = metadata ?? {}
  return Object.keys(rest).length ? rest : undefined
}
