import type { UploadedMedia } from '@/characters/data/characters-api'
import { trimmedText } from '@/platform/read-values'

export type ReviewRevertTarget = 'avatar' | 'reference_photo'

/** Which picture of this character a review has taken down. */
export function reviewRevertTarget(detail: unknown, characterId: string): ReviewRevertTarget | null {
  const notice = (detail ?? {}) as Record<string, unknown>
  const purpose = trimmedText(notice.purpose)
  if (!characterId.trim() || trimmedText(notice.characterId) !== characterId.trim()) return null
  return purpose === 'avatar' || purpose === 'reference_photo' ? purpose : null
}

/** Takes the withdrawn photos out of a draft; what was added since the last save stays. */
export function applyReviewRevertedPhotos<Photo extends UploadedMedia>(
  items: readonly Photo[],
  baseline: readonly string[],
  stored: readonly UploadedMedia[],
): { items: Photo[]; baseline: string[] } {
  const kept = stored.map(({ objectKey }) => objectKey)
  const isWithdrawn = (key: string) => baseline.includes(key) && !kept.includes(key)
  return { items: items.filter(({ objectKey }) => !isWithdrawn(objectKey)), baseline: kept }
}
