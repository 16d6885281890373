/*
 * Turns a post and its viewer into an input for the notebook, or into a refusal with a text for
 * the user. A missing id or a pending translation is refused first, then the texts and the
 * viewer's own pictures are worked out, and the length is checked last. `canCollectPost` runs the
 * same build and keeps only `ok`, so the two can't disagree.
 */
import type { CollectIngestMedia, CollectInputResult } from '@/apps/collect/data/ingest-input'
import {
  isZhTranslationPending,
  refused,
  relatedCharacterRef,
  splitBodyAndTranslation,
  toIsoTimestamp,
  unlessTooLong,
  usableName,
} from '@/ui/collect/collect-rules'
import { ownedObjectKey } from '@/ui/collect/object-keys'
import { FRIENDCIRCLE_APP_ID } from '../data/friendcircle-api'
import { POST_MAX_IMAGES, type FriendCirclePost } from '../data/friendcircle-records'

const UNAVAILABLE_TEXT = '这条动态暂时不能收藏'

export interface PostCollectContext {
  userId: string
  viewerCharacterId: string | null
  viewerDisplayName: string | null
  translationPending: boolean
}

/** A post as an entry of the notebook. */
export function buildFriendCircleCollectInput(
  post: FriendCirclePost,
  context: PostCollectContext,
): CollectInputResult {
  const { postId, body, zhTranslation, canRequestZhTranslation, createdAt } = post
  const isTranslating = isZhTranslationPending(
    canRequestZhTranslation,
    zhTranslation,
    context.translationPending,
  )
  if (!postId || isTranslating) return refused(UNAVAILABLE_TEXT)
  const texts = splitBodyAndTranslation(body.trim(), zhTranslation)
  const media = ownImages(post, context.userId)
  // Text or one picture is enough. Pictures of others don't count, as `media` holds owned ones
  // only.
  if (!texts.bodyText && !media.length) return refused(UNAVAILABLE_TEXT)
  const occurredAt = toIsoTimestamp(createdAt)
  // Spreading `0` or another falsy value adds no keys, so missing pictures or an unknown time
  // leave no empty field.
  return unlessTooLong({
    sourceAppId: FRIENDCIRCLE_APP_ID,
    sourceKind: 'post',
    sourceRef: postId,
    ...texts,
    ...(media.length && { media }),
    ...(occurredAt && { occurredAt }),
    ...relatedCharacterRef(post.authorCharacterId, authorName(post, context)),
  })
}

export function canCollectPost(post: FriendCirclePost, context: PostCollectContext): boolean {
  return buildFriendCircleCollectInput(post, context).ok
}

function ownImages({ media = [] }: FriendCirclePost, userId: string): CollectIngestMedia[] {
  const keys = media.map(
    ({ objectKey, url }) => ownedObjectKey(userId, objectKey) || ownedObjectKey(userId, url),
  )
  // Unowned pictures are dropped before the cut, so they don't use up places within
  // `POST_MAX_IMAGES`.
  return keys
    .filter(Boolean)
    .slice(0, POST_MAX_IMAGES)
    .map((objectKey) => ({ kind: 'image', objectKey }))
}

function authorName(
  { author, authorCharacterId }: FriendCirclePost,
  { viewerCharacterId, viewerDisplayName }: PostCollectContext,
): string {
  const isViewer = authorCharacterId !== '' && authorCharacterId === viewerCharacterId
  // The order is the precedence. In the test the character name `我` is passed over and the
  // viewer's `小满` is taken.
  const names = [author.characterName, author.displayName, isViewer ? viewerDisplayName : null]
  return names.map(usableName).find(Boolean) ?? ''
}
