import type { CompletedPhoto, HistoryPhoto } from '@/pose/composer/mount-types'
import { trimmedText } from '@/platform/read-values'

const isWhole = (photo: Partial<CompletedPhoto> | null | undefined): boolean =>
  Boolean(trimmedText(photo?.id) && trimmedText(photo?.imageUrl))

/** Whether a photo was finished between two looks. */
export const isNewCompletedPhoto = (before: CompletedPhoto | null, after: CompletedPhoto | null): boolean =>
  isWhole(after) && trimmedText(after?.id) !== trimmedText(before?.id)

/** The photo just made, then the others; null when there is none. */
export function completedPhotoList(
  completed: CompletedPhoto | null,
  photos: readonly HistoryPhoto[],
): { id: string; photos: HistoryPhoto[] } | null {
  if (!completed || !isWhole(completed)) return null
  const others = photos.filter((photo) => isWhole(photo) && photo.id !== completed.id)
  return { id: completed.id, photos: [{ thumbUrl: '', ...completed }, ...others] }
}
