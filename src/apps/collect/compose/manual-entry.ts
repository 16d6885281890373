/*
 * Describes what the composer hands over for saving, and holds the rules for how long the text may
 * be and when there is enough to save. The same test for collected entries picks the text limit
 * here and, in the submit code, decides whether only the body may change.
 */
import type { CollectItem } from '../data/collect-records'
import { COLLECT_BODY_MAX_CHARS, COLLECT_SECONDARY_TEXT_LIMIT } from '../data/collect-texts'
import type { VoiceRecording } from '../voice-entry/voice-recording'
import type { AudienceChoice } from './last-audience'

export type ManualEntryMode = 'text' | 'audio' | 'image' | 'comment'

export interface ManualEntrySubmitInput {
  folderId: string
  mode: ManualEntryMode
  title: string
  bodyText: string
  occurredAt: string
  editingItem: CollectItem | null
  imageFiles: readonly File[]
  audio: VoiceRecording | null
  hostItemId: string
  parentCommentItemId: string
  audience: AudienceChoice | null
}

export const MAX_COMMENT_CHARS = 200

/**
 * A new entry, given as null, isn't a collected one.
 */
export function isCollectedEntry(item: CollectItem | null): boolean {
  return item !== null && item.contentType !== 'comment' && item.sourceKind !== 'manual'
}

export function manualTextLimit(mode: ManualEntryMode, editingItem: CollectItem | null): number {
  if (mode === 'comment') return MAX_COMMENT_CHARS
  return isCollectedEntry(editingItem) ? COLLECT_BODY_MAX_CHARS : COLLECT_SECONDARY_TEXT_LIMIT
}

export function canSubmitManualEntry({
  mode,
  text,
  photoCount,
  hasRecording,
  editingItem,
}: {
  mode: ManualEntryMode
  text: string
  photoCount: number
  /** Made, or being made. */
  hasRecording: boolean
  editingItem: CollectItem | null
}): boolean {
  const hasText = text.trim() !== ''
  // Blank text is judged trimmed but the limit untrimmed: 199 characters and two spaces are too
  // many. This comes before the editing case, so a comment can't be emptied by an edit.
  if (mode === 'comment') return hasText && text.length <= MAX_COMMENT_CHARS
  if (editingItem) return hasText || Boolean(editingItem.title) || editingItem.media.length > 0
  if (mode === 'text') return hasText
  return mode === 'image' ? photoCount > 0 : hasRecording
}
