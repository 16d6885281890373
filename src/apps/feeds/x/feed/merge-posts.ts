import type { XPost } from '../data/x-records'

/** Fresh copies take the place of old ones; new posts come in only where they don't push what is being read. */
export function mergePosts(shown: readonly XPost[], fresh: readonly XPost[], isAtTop: boolean): XPost[] {
  const byId = new Map(fresh.map((post) => [post.postId, post]))
  const known = new Set(shown.map(({ postId }) => postId))
  const updated = shown.map((post) => byId.get(post.postId) ?? post)
  return isAtTop ? [...fresh.filter(({ postId }) => !known.has(postId)), ...updated] : updated
}
