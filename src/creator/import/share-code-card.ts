/*
 * Fetches a shared character by the code that a user typed. The code is normalised before the
 * request, and the answer is read field by field into a fixed shape, so callers needn't check
 * types again. Whether the card can be used is left to the caller.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { signedInRequest } from '@/characters/data/signed-in-request'
import { isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'

const CODE_MAX_LENGTH = 32

/** A character as somebody else shares it. */
export interface ShareCodeCard {
  code: string
  /** Empty for a card that can't become a character here. */
  editorTemplateKey: string
  structuredProfile: StructuredProfile | null
  displayName: string
  ttsVoiceId: string | null
  avatarUrl: string
  photoUrl: string
}

/**
 * Upper case comes first, since the filter would drop small letters, and the cut comes last, so
 * removed characters don't count. " ab-12 c" becomes AB-12C.
 */
export const normalizeShareCode = (typed: string): string =>
  typed
    .toUpperCase()
    .replace(/[^A-Z0-9_-]/g, '')
    .slice(0, CODE_MAX_LENGTH)

export async function fetchShareCodeCard(typed: string): Promise<ShareCodeCard> {
  const code = normalizeShareCode(typed)
  if (!code) throw new Error('请输入角色卡 ID')
  const answer = await signedInRequest(`/v1/characters/share-codes/${encodeURIComponent(code)}`).catch(
    (error: unknown) => {
      // Only a 404 means that the card doesn't exist; other errors go on unchanged, so a lost
      // connection isn't reported as a wrong code.
      const isUnknown = error instanceof Error && 'status' in error && error.status === 404
      throw isUnknown ? new Error('角色卡不存在') : error
    },
  )
  return readCard(isDictionary(answer) ? answer : {})
}

function readCard(card: Record<string, unknown>): ShareCodeCard {
  const { structuredProfile: profile } = card
  return {
    code: trimmedText(card.code),
    editorTemplateKey: trimmedText(card.editorTemplateKey),
    structuredProfile: isDictionary(profile) ? profile : null,
    displayName: textOf(card.displayName),
    ttsVoiceId: trimmedText(card.ttsVoiceId) || null,
    avatarUrl: trimmedText(card.avatarUrl),
    photoUrl: firstPhotoUrl(card.referencePhotos),
  }
}

function firstPhotoUrl(photos: unknown): string {
  // A missing or unreadable order counts as 0. Equal orders keep their sequence, because the sort
  // is stable.
  const orderOf = ({ sortOrder }: Record<string, unknown>) => Number(sortOrder) || 0
  const sorted = listOf(photos)
    .filter(isDictionary)
    .sort((a, b) => orderOf(a) - orderOf(b))
  return sorted.map(({ url }) => trimmedText(url)).find(Boolean) ?? ''
}
