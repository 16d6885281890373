/*
 * Keeps local copies of posts that are being published or have failed, in one list shared by the
 * whole module. A copy enters by upsert, may turn `failed`, and leaves by its own id or when its
 * client event id is among those that arrived. Each change builds a new array, because a shallow
 * ref doesn't notice changes inside the old one.
 */
import { shallowReadonly, shallowRef } from 'vue'
import { forgetOnUserChange } from '@/core/session/access'
import type { FriendCircleMedia } from './friendcircle-records'

/** Shown at the top of the feed until the server's own post takes its place. */
export interface PendingFriendCirclePost {
  /** `pending:` and the client event id. */
  id: string
  clientEventId: string
  body: string
  media: Pick<FriendCircleMedia, 'objectKey' | 'url' | 'mime'>[]
  status: 'publishing' | 'failed'
  errorText: string
  authorDisplayName: string
  authorAvatarUrl: string | null
  authorCharacterId: string | null
  authorVirtualAccountId: string | null
  createdAt: string
  /** Its media task can be run again. */
  retryable?: boolean
}

const posts = shallowRef<readonly PendingFriendCirclePost[]>([])
forgetOnUserChange(() => (posts.value = []))

/** Newest first; in memory only. */
export const pendingFriendCirclePosts = shallowReadonly(posts)

export const pendingPostId = (clientEventId: string): string => `pending:${clientEventId}`

export function upsertPendingFriendCirclePost(post: PendingFriendCirclePost): void {
  // A post that is tried again under the same id moves to the front instead of appearing twice.
  posts.value = [post, ...posts.value.filter(({ id }) => id !== post.id)]
}

export function failPendingFriendCirclePost(id: string, errorText: string): void {
  posts.value = posts.value.map((post) => (post.id === id ? { ...post, status: 'failed', errorText } : post))
}

export function removePendingFriendCirclePost(id: string): void {
  posts.value = posts.value.filter((post) => post.id !== id)
}

export function removePendingFriendCirclePostsByClientEventId(ids: readonly string[]): void {
  const arrived = new Set(ids.map((id) => id.trim()).filter(Boolean))
  // The list is replaced only when something matches, so ids without a local copy cause no update
  // for its watchers.
  if (posts.value.some(({ clientEventId }) => arrived.has(clientEventId))) {
    posts.value = posts.value.filter(({ clientEventId }) => !arrived.has(clientEventId))
  }
}
