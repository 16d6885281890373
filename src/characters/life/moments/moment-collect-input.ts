/*
 * Turns an inner voice or a photo of a moment into the input that goes into the notebook, or into
 * a refusal with a text for the user. Both builders trim the record id into sourceRef, refuse when
 * something they need is missing, and then add whose moment it was and when. Nothing is sent from
 * here and no state is kept.
 */
import type { CollectIngestInput, CollectInputResult } from '@/apps/collect/data/ingest-input'
import {
  refused,
  relatedCharacterRef,
  splitBodyAndTranslation,
  toIsoTimestamp,
} from '@/ui/collect/collect-rules'
import type { MomentStatus } from '../data/moment-records'

export interface MomentCollectContext {
  characterId?: string
  characterName?: string
  occurredAt?: string | null
}

export interface InnerVoiceCollectRequest extends MomentCollectContext {
  recordId: string
  bodyText: string
  zhTranslation: string
  /** Of the spoken inner voice: only what was spoken can be kept. */
  status: MomentStatus
  objectKey: string
}

const SOURCE_APP_ID = 'character_moment'

/** Whose moment it was, and when. */
export function momentCollectRelations(
  context: MomentCollectContext,
): Pick<CollectIngestInput, 'relatedCharacterId' | 'relatedCharacterName' | 'occurredAt'> {
  // An empty result leaves the key out altogether instead of storing an empty date.
  const occurredAt = toIsoTimestamp(context.occurredAt)
  return {
    ...relatedCharacterRef(context.characterId, context.characterName),
    ...(occurredAt && { occurredAt }),
  }
}

/**
 * A finished status alone is not enough: an objectKey of nothing but spaces counts as missing.
 */
export const isInnerVoiceCollectable = (status: MomentStatus, objectKey: string): boolean =>
  status === 'completed' && objectKey.trim() !== ''

export function buildInnerVoiceCollectInput(request: InnerVoiceCollectRequest): CollectInputResult {
  const sourceRef = request.recordId.trim()
  const { bodyText, zhTranslation } = splitBodyAndTranslation(request.bodyText.trim(), request.zhTranslation)
  // Checked after the split, because that can still fill the body: an empty bodyText with the
  // translation 好 comes out as the body 好 and is accepted.
  if (!sourceRef || !bodyText || !isInnerVoiceCollectable(request.status, request.objectKey)) {
    return refused('这段内心小剧场暂时不能收藏')
  }
  const input = {
    sourceAppId: SOURCE_APP_ID,
    sourceKind: 'inner_voice',
    sourceRef,
    bodyText,
    ...(zhTranslation && { zhTranslation }),
    ...momentCollectRelations(request),
  }
  return { ok: true, input }
}

export function buildMomentPhotoCollectInput(
  recordId: string,
  context: MomentCollectContext = {},
): CollectInputResult {
  const sourceRef = recordId.trim()
  if (!sourceRef) return refused('这张图暂时不能收藏')
  // A photo brings no text, so here an empty bodyText is no reason to refuse.
  const input = { sourceAppId: SOURCE_APP_ID, sourceKind: 'photo', sourceRef, bodyText: '' }
  return { ok: true, input: { ...input, ...momentCollectRelations(context) } }
}

/** Whether what was just collected is the photo on the screen. */
export const momentCollectBelongsTo = (photoId: string, collectedRef: string): boolean =>
  collectedRef.trim() !== '' && collectedRef.trim() === photoId.trim()
