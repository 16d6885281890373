/*
 * Saves the mentions of a draft as JSON next to its text, and drops entries of the wrong shape
 * when reading them back.
 */
import { draftOf, saveDraft } from '@/core/drafts'
import { isDictionary } from '@/platform/read-values'
import type { MentionSpan } from './mentions'

/**
 * An empty place stays empty instead of becoming ':mentions'.
 */
const besides = (textPlace: string) => textPlace && `${textPlace}:mentions`

/** Whom a half-written text addresses is kept beside it. */
export function keepMentions(textPlace: string, mentions: readonly MentionSpan[]): void {
  saveDraft(besides(textPlace), mentions.length ? JSON.stringify(mentions) : '')
}

/** Where they stand may have changed since. */
export function keptMentions(textPlace: string): MentionSpan[] {
  const kept: unknown = JSON.parse(draftOf(besides(textPlace)) || '[]')
  return Array.isArray(kept) ? kept.filter(isMention) : []
}

/**
 * A mention of kind 'all' passes without a character's id and name.
 */
const isMention = (kept: unknown): kept is MentionSpan =>
  isDictionary(kept) &&
  (kept.kind === 'all' || (typeof kept.characterId === 'string' && typeof kept.displayName === 'string'))
