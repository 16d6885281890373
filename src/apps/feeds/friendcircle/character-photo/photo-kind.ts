/*
 * Reduces a post's image fields to the one kind that a tile acts on, and turns battery error codes
 * into a message.
 */
import type { FriendCirclePost } from '../data/friendcircle-records'

/** What can be done about a photo that a character may show with a post. */
export type FriendCircleNpcImageKind = 'photo' | 'upload' | 'retry' | 'processing' | 'view' | 'none'

export const postPhotoUrl = ({ media = [] }: FriendCirclePost): string =>
  media.map(({ url }) => url?.trim()).find(Boolean) ?? ''

export function classifyNpcPostImage(post: FriendCirclePost): FriendCircleNpcImageKind {
  const { imageStatus, imageStale, imageCaption } = post
  if (imageStatus === 'completed' && postPhotoUrl(post)) return 'photo'
  if (imageStatus === 'blocked' && post.imageError?.trim() === 'no_reference') return 'upload'
  // Has to come before the plain `processing` case, which would otherwise catch stale posts too.
  if (imageStatus === 'failed' || (imageStatus === 'processing' && imageStale)) return 'retry'
  if (imageStatus === 'processing') return 'processing'
  // Completed posts without an address and posts blocked for another reason end here as well, so a
  // caption alone makes them `view`.
  return imageStatus === 'idle' || imageCaption?.trim() ? 'view' : 'none'
}

const BATTERY_ERRORS = ['battery_insufficient', 'battery_service_unavailable']
export const batteryTextOf = (error: string | null | undefined): string =>
  BATTERY_ERRORS.includes(error ?? '') ? 'Corvane电量不足' : ''
