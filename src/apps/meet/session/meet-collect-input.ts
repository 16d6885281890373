/*
 * Turns one line of a meeting into an input for the notebook, or into a refusal with a text for
 * the user. Unfinished lines and narration are turned down first, then lines with neither words
 * nor a voice, then those that are too long. Whatever passes becomes a message input that refers
 * to the line by its id.
 */
import {
  COLLECT_BODY_TOO_LONG_TEXT,
  COLLECT_MESSAGE_UNAVAILABLE_TEXT,
} from '@/apps/collect/data/collect-texts'
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import {
  isCollectBodyTooLong,
  isZhTranslationPending,
  refused,
  relatedCharacterRef,
  splitBodyAndTranslation,
  toIsoTimestamp,
} from '@/ui/collect/collect-rules'
import { ownedObjectKey } from '@/ui/collect/object-keys'
import { MEET_APP_ID } from '../data/meet-context'
import type { MeetMessageRow } from '../data/meet-rows'
import { isGatedRow } from '../stage/line-state'

export interface MeetCollectContext {
  userId: string
  viewerCharacterId: string | null
  viewerDisplayName: string | null
  /** Its Chinese text is on the way. */
  translationPending: boolean
}

/** A line as it goes into the notebook, or why it can't. */
export function buildMeetCollectInput(row: MeetMessageRow, viewer: MeetCollectContext): CollectInputResult {
  // One of these is enough to refuse. The id later becomes sourceRef, so an empty one or one known
  // only to this phone would leave the entry without a usable origin.
  const isUnfinished =
    !row.messageId ||
    row.round < 0 ||
    isLocallyNamed(row) ||
    isGatedRow(row) ||
    isZhTranslationPending(row.canRequestZhTranslation, row.zhTranslation, viewer.translationPending)
  if (isUnfinished || row.side === 'narration') return refused(COLLECT_MESSAGE_UNAVAILABLE_TEXT)

  const { bodyText, zhTranslation } = splitBodyAndTranslation(row.text.trim(), row.zhTranslation)
  // Looked up with the viewer's id: for user u, a voice address ending in /corvane/u/a.wav gives
  // corvane/u/a.wav in the test.
  const objectKey = ownedObjectKey(viewer.userId, row.voiceUrl)
  // Words without a voice are enough, and so is a voice without words.
  if (!bodyText && !objectKey) return refused(COLLECT_MESSAGE_UNAVAILABLE_TEXT)
  if (isCollectBodyTooLong(bodyText, zhTranslation)) return refused(COLLECT_BODY_TOO_LONG_TEXT)
  const { viewerCharacterId, viewerDisplayName } = viewer
  // A user's line is filed under the viewer. Id and name fall back to the row separately, and only
  // when null; an empty string is kept.
  const related =
    row.side === 'user'
      ? relatedCharacterRef(viewerCharacterId ?? row.characterId, viewerDisplayName ?? row.characterName)
      : relatedCharacterRef(row.characterId, row.characterName)
  const occurredAt = toIsoTimestamp(row.createdAt)
  // Spreading an empty value adds no key, so an absent translation, voice or time is left out
  // rather than sent empty.
  return {
    ok: true,
    input: {
      sourceAppId: MEET_APP_ID,
      sourceKind: 'message',
      sourceRef: row.messageId,
      bodyText,
      ...(zhTranslation && { zhTranslation }),
      ...(objectKey && { media: [{ kind: 'audio', objectKey }] }),
      ...(occurredAt && { occurredAt }),
      ...related,
    },
  }
}

/** An id that only this phone knows. */
const isLocallyNamed = ({ messageId }: MeetMessageRow): boolean => messageId.startsWith('opt:')
