/*
 * Sends one queued post to the server and records a failure on its pending entry. It first makes
 * sure that the author is still the acting identity, then creates the post and raises the revision
 * counters. An error on the way becomes a text on the pending post instead of reaching the caller.
 */
import { friendlyErrorText } from '@/core/error-texts'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { getActingCharacterId, getActingVirtualAccountId } from '@/core/session/acting-identity'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { bumpFriendCircleFeedRevision, bumpFriendCirclePublicPostRevision } from '../data/feed-revisions'
import type { NewPost } from '../data/friendcircle-actions'
import { failPendingFriendCirclePost, type PendingFriendCirclePost } from '../data/pending-posts'

const IDENTITY_CHANGED = 'friendcircle_publish_identity_changed'
const FAILED = '发表失败，请稍后重试'

function failureText(error: unknown): string {
  if (error instanceof Error && error.message === IDENTITY_CHANGED) return '当前身份已切换，请重新发表'
  // The image wording is tried first; when it yields nothing, the general text takes over.
  return imagePickErrorText(error, '') || friendlyErrorText(error, { fallback: FAILED })
}

/** Nobody waits for it: the pending post says how it went, until the feed brings the server's own. */
export async function publishPost(pending: PendingFriendCirclePost, post: NewPost): Promise<void> {
  try {
    // Both ids must match. The author is not handed to `createPost`, so a changed identity has to
    // stop the post here.
    const isAuthor =
      getActingCharacterId() === pending.authorCharacterId &&
      getActingVirtualAccountId() === pending.authorVirtualAccountId
    if (!isAuthor) throw new Error(IDENTITY_CHANGED)
    await useFriendcircle().actions.createPost(post, pending.clientEventId)
    bumpFriendCircleFeedRevision()
    // A private post leaves the public revision alone; one without a mode counts as not private.
    if (post.visibilityMode !== 'private') bumpFriendCirclePublicPostRevision()
  } catch (error) {
    failPendingFriendCirclePost(pending.id, failureText(error))
  }
}
