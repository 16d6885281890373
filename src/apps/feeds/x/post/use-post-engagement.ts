/*
 * Keeps a local copy of a post's flags and counts for display. The copy is refilled whenever the
 * post changes, altered at once by a tap and then set to the server's answer or put back. For a
 * young post of the user's own, a poll refreshes the counts for a while.
 */
import { onScopeDispose, reactive, watch } from 'vue'
import { fetchPost, toggleFavorite, toggleLike, type XRequestError } from '../data/x-api'
import type { XPost } from '../data/x-records'

const FRESH_MS = 90_000
const POLL_MS = 2500
const POLL_FOR_MS = 70_000

/** Likes and counts of one post as the card shows them: at once, before the server agrees. */
export function usePostEngagement(post: () => XPost, isOwn: () => boolean) {
  const shown = reactive({ liked: false, likes: 0, favorited: false, favorites: 0, reposts: 0, comments: 0 })

  watch(
    post,
    (given) => {
      shown.liked = given.likedByMe === true
      shown.favorited = given.favoritedByMe === true
      takeCounts(given)
    },
    { immediate: true },
  )

  // Leaves the two flags alone, so a poll doesn't change whether the user's like is shown.
  function takeCounts(given: XPost): void {
    shown.likes = given.likeCount
    shown.favorites = given.favoriteCount
    shown.reposts = given.repostCount
    shown.comments = given.commentCount
  }

  /** A refusal restores what this tap found. */
  async function toggle(
    flag: 'liked' | 'favorited',
    count: 'likes' | 'favorites',
    send: () => Promise<{ on: boolean; total: number }>,
  ): Promise<void> {
    const before = { [flag]: shown[flag], [count]: shown[count] }
    // The count goes first because its direction depends on the flag before the flip: not liked
    // with 4 likes gives 5. The floor keeps a count of 0 from going negative.
    shown[count] = Math.max(0, shown[count] + (shown[flag] ? -1 : 1))
    shown[flag] = !shown[flag]
    try {
      const { on, total } = await send()
      Object.assign(shown, { [flag]: on, [count]: total })
    } catch {
      Object.assign(shown, before)
    }
  }

  const like = () =>
    toggle('liked', 'likes', async () => {
      const { liked, likeCount } = await toggleLike(post().postId)
      return { on: liked, total: likeCount }
    })
  const favorite = () =>
    toggle('favorited', 'favorites', async () => {
      const { favorited, favoriteCount } = await toggleFavorite(post().postId)
      return { on: favorited, total: favoriteCount }
    })

  /** The first minutes of an own post are the ones that its author watches. */
  const startedAt = Date.now()
  const timer = setInterval(async () => {
    if (Date.now() - startedAt > POLL_FOR_MS) return clearInterval(timer)
    try {
      const fresh = await fetchPost(post().postId)
      if (fresh) takeCounts(fresh)
    } catch (error) {
      // A post that is gone ends the poll; after other errors the next tick tries again.
      if ([404, 410].includes((error as Partial<XRequestError>).status ?? 0)) clearInterval(timer)
    }
  }, POLL_MS)
  // Runs before the first tick can. An own post 20 seconds old is polled, one of 100 seconds
  // isn't.
  if (!isOwn() || startedAt - Date.parse(post().createdAt) >= FRESH_MS) clearInterval(timer)
  onScopeDispose(() => clearInterval(timer))

  return { shown, like, favorite }
}
