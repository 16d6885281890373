/*
 * Turns a circle post task into a real post: it marks the task as sending, creates the post, bumps
 * the feed revisions and then drops the task.
 */
import {
  bumpFriendCircleFeedRevision,
  bumpFriendCirclePublicPostRevision,
} from '@/apps/feeds/friendcircle/data/feed-revisions'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import type { CirclePostTask } from './pending-media-task'
import { patchPendingMediaTask, removePendingMediaTask } from './pending-media-tasks'

/** Its card stays in the feed until a loaded page has the post itself. */
export async function publishFriendCirclePostFromTask(
  { id, finalClientEventId, target }: CirclePostTask,
  imageSummary: string,
): Promise<void> {
  const { body, images, visibilityMode, selectedFriendCharacterIds, selectedFriendVirtualAccountIds } = target
  patchPendingMediaTask(id, { status: 'sending', sendingStartedAt: Date.now() })
  await useFriendcircle().actions.createPost(
    {
      body,
      images,
      imageSummary,
      visibilityMode,
      selectedFriendCharacterIds,
      selectedFriendVirtualAccountIds,
    },
    finalClientEventId,
  )
  // Reached only once the post exists: when `createPost` throws, no revision moves and the task
  // stays, for the caller to mark as failed.
  bumpFriendCircleFeedRevision()
  if (visibilityMode !== 'private') bumpFriendCirclePublicPostRevision()
  removePendingMediaTask(id)
}
