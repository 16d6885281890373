/** What any app hands over when the user collects something or writes an entry. */
export interface CollectIngestInput {
  sourceKind: string
  folderId?: string
  sourceAppId?: string
  /** With the source app it names the thing, which is collected only once. */
  sourceRef?: string
  title?: string
  bodyText?: string
  occurredAt?: string
  relatedCharacterId?: string
  relatedCharacterName?: string
  audienceCharacterId?: string
  audienceCharacterName?: string
  zhTranslation?: string
  media?: CollectIngestMedia[]
}

export interface CollectIngestMedia {
  kind: 'image' | 'audio'
  objectKey: string
  durationMs?: number
}

interface People {
  relatedCharacterId?: string | null
  relatedCharacterName?: string | null
  audienceCharacterId?: string | null
  audienceCharacterName?: string | null
}

export function ingestPayload(input: CollectIngestInput): object {
  const { sourceKind, folderId, sourceAppId, sourceRef, title, bodyText, occurredAt, zhTranslation } = input
  return {
    sourceKind: sourceKind || 'manual',
    ...(folderId && { folderId }),
    ...(sourceAppId && { sourceAppId }),
    ...(sourceRef && { sourceRef }),
    ...(title && { title }),
    ...(bodyText !== undefined && { bodyText }),
    ...(occurredAt && { occurredAt }),
    ...relatedPair(input),
    ...audiencePair(input),
    ...(zhTranslation && { zhTranslation }),
    ...(input.media?.length && { media: input.media }),
  }
}

export function relatedPair({ relatedCharacterId, relatedCharacterName }: People) {
  return relatedCharacterId && relatedCharacterName ? { relatedCharacterId, relatedCharacterName } : null
}

export function audiencePair({ audienceCharacterId, audienceCharacterName }: People) {
  return audienceCharacterId && audienceCharacterName ? { audienceCharacterId, audienceCharacterName } : null
}

/** What a source gives for the notebook, or why it can't be collected. */
export type CollectInputResult = { ok: true; input: CollectIngestInput } | { ok: false; error: string }
