import { readonly, ref } from 'vue'

const feed = ref(0)
const publicPost = ref(0)
let reloadRequested = false

/** A post was made or edited. */
export const friendCircleFeedRevision = readonly(feed)
/** A post was made that others may see. */
export const friendCirclePublicPostRevision = readonly(publicPost)

export function bumpFriendCircleFeedRevision(): void {
  feed.value += 1
}

export function bumpFriendCirclePublicPostRevision(): void {
  publicPost.value += 1
}

/** The feed is to show its top when it appears again. */
export function requestFriendCircleFeedReload(): void {
  reloadRequested = true
}

export const hasFriendCircleFeedReloadRequest = (): boolean => reloadRequested

export function consumeFriendCircleFeedReloadRequest(): boolean {
  const requested = reloadRequested
  reloadRequested = false
  return requested
}
