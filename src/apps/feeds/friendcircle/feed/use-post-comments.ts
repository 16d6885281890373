/*
 * Loads the comments of one post when its card is near or a comment in it is sought, and orders
 * them by time for display. Each loaded list also feeds the translations and the review tally, and
 * starts the search for the target comment. While the card is near, engagement other than likes
 * loads the list again. A silent post fetches nothing.
 */
import { computed, nextTick, onScopeDispose, watch } from 'vue'
import { addAppReviewTallyIds, friendcircleNpcCommentTallyIds } from '@/core/engagement/review-tally'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { getSessionUserId } from '@/core/session/access'
import { glide } from '@/platform/display/reduced-motion'
import { useLoad } from '@/ui/loading/use-load'
import type { PostTranslations } from './use-post-translations'

interface PostCommentsOptions {
  postId: string
  /** Nobody else sees the post, so nobody speaks below it. */
  isSilent: () => boolean
  /** The card is near the visible area. */
  isActive: () => boolean
  targetCommentId: () => string
  card: () => HTMLElement | null
  translations: PostTranslations
}

const FIND_EVERY_MS = 90
const FIND_FOR_MS = 900

/** What is said below one post. */
export function usePostComments(options: PostCommentsOptions) {
  const { postId, isSilent, isActive, targetCommentId, card, translations } = options
  const { api, engagementVersion, engagementKind, engagementLastPostId } = useFriendcircle()
  // The comment already scrolled to; without it each later load would pull the reader back there.
  let reachedId = ''
  let isGone = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const list = useLoad(() => api.fetchComments(postId), {
    isLazy: true,
    failedText: '评论加载失败，请重试',
  })
  const comments = computed(() => list.data.value ?? [])
  // Sorts a copy, since `sort` works in place and would reorder the loaded data. A parent that
  // isn't in the list or has a blank name gives null.
  const rows = computed(() =>
    [...comments.value]
      .sort((a, b) => a.createdAt.localeCompare(b.createdAt))
      .map((comment) => {
        const parent = comments.value.find(({ commentId }) => commentId === comment.parentCommentId)
        return { comment, replyToAuthorName: parent?.author.displayName.trim() || null }
      }),
  )

  const load = async (): Promise<void> => void (isSilent() || (await list.load()))
  watch(comments, (loaded) => {
    for (const { commentId, body, zhTranslation } of loaded) {
      translations.know(commentId, body, zhTranslation)
    }
    addAppReviewTallyIds(getSessionUserId(), friendcircleNpcCommentTallyIds(loaded))
    void nextTick(showTarget)
  })

  function showTarget(): void {
    clearTimeout(timer)
    const id = targetCommentId()
    // The row may not be drawn yet, so the search repeats every 90 ms and gives up quietly after
    // 900 ms, about ten tries.
    const until = Date.now() + FIND_FOR_MS
    const find = (): void => {
      if (!id || id === reachedId || isGone) return
      // Escaped, as a quote or backslash in an id would break the selector.
      const row = card()?.querySelector(`[data-comment-id="${CSS.escape(id)}"]`)
      if (row) {
        reachedId = id
        row.scrollIntoView({ block: 'center', behavior: glide() })
      } else if (Date.now() < until) {
        timer = setTimeout(find, FIND_EVERY_MS)
      }
    }
    find()
  }

  // A sought comment is loaded even if its card isn't near yet.
  if (isActive() || targetCommentId()) void load()
  watch(isActive, (active) => {
    if (active && !comments.value.length && !list.isLoading.value) void load()
  })
  watch(engagementVersion, () => {
    const about = engagementLastPostId.value
    // A missing post id is taken to concern any post, so each near card loads again.
    if (engagementKind.value !== 'like' && (!about || about === postId) && isActive()) void load()
  })
  watch(targetCommentId, () => {
    // Lets the same comment be scrolled to again after the target has changed in between.
    reachedId = ''
    void nextTick(showTarget)
  })
  onScopeDispose(() => {
    // Stops a search still waiting in `nextTick`, which clearing the timer can't reach.
    isGone = true
    clearTimeout(timer)
  })
  return { rows, loading: list.isLoading, errorText: list.errorText, load }
}
