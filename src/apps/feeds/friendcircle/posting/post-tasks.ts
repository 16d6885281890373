/*
 * Puts posts into the shared store of pending media tasks and wakes the runner that works through
 * it. A post has two records, the task here and the entry in the feed, tied together by its client
 * event id. Queueing, retrying and dropping find the task by the id made from it. The runner is
 * started without waiting, so callers return at once.
 */
import { getSessionUserId } from '@/core/session/access'
import { freshTask } from '@/ui/pending-media/pending-media-task'
import { pumpPendingMediaTasks } from '@/ui/pending-media/pending-media-runner'
import {
  patchPendingMediaTask,
  removePendingMediaTask,
  upsertPendingMediaTask,
} from '@/ui/pending-media/pending-media-tasks'
import type { NewPost } from '../data/friendcircle-actions'
import { removePendingFriendCirclePost, type PendingFriendCirclePost } from '../data/pending-posts'

const taskIdOf = (clientEventId: string): string => `friendcircle:${clientEventId}`

/** A post waits in the store of things on their way until the server has it, over reloads and without a line. */
export function queuePost(pending: PendingFriendCirclePost, post: NewPost): void {
  const { clientEventId, media, createdAt, authorDisplayName, authorAvatarUrl } = pending
  const objectKeys = media.map(({ objectKey }) => objectKey)
  const now = Date.parse(createdAt)
  // `freshTask` is spread first so that the fields below win over its defaults. `target` holds the
  // text, audience and author, so the task does not depend on the draft, which is emptied right
  // after queueing.
  upsertPendingMediaTask({
    ...freshTask(),
    id: taskIdOf(clientEventId),
    userId: getSessionUserId(),
    surface: 'friendcircle',
    summaryRequestId: `${clientEventId}:${objectKeys.join(',')}`,
    finalClientEventId: clientEventId,
    objectKeys,
    createdAt: now,
    updatedAt: now,
    target: {
      body: post.body,
      images: media,
      visibilityMode: post.visibilityMode ?? 'public',
      selectedFriendCharacterIds: post.selectedFriendCharacterIds ?? [],
      selectedFriendVirtualAccountIds: post.selectedFriendVirtualAccountIds ?? [],
      authorDisplayName,
      authorAvatarUrl,
      authorCharacterId: pending.authorCharacterId,
      authorVirtualAccountId: pending.authorVirtualAccountId,
    },
  })
  void pumpPendingMediaTasks()
}

export function retryPost({ clientEventId }: PendingFriendCirclePost): void {
  // Puts the starting state back over the stored task under the same id, so it is the same post
  // that is tried again.
  patchPendingMediaTask(taskIdOf(clientEventId), freshTask())
  void pumpPendingMediaTasks()
}

/**
 * Both records have to go: a task left behind could still be run, and an entry left behind would
 * stay in the feed.
 */
export function dropPendingPost({ id, clientEventId }: PendingFriendCirclePost): void {
  removePendingMediaTask(taskIdOf(clientEventId))
  removePendingFriendCirclePost(id)
}
