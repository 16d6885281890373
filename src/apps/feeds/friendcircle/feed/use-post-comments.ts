import { computed, nextTick, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { addAppReviewTallyIds } from '@/core/engagement/review-tally'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { getSessionUserId } from '@/core/session/access'
import type { FriendCircleComment } from '../data/friendcircle-records'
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
  const comments = shallowRef<FriendCircleComment[]>([])
  const loading = ref(false)
  let reachedId = ''
  let isGone = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest = 0

  const rows = computed(() =>
    [...comments.value]
      .sort((a, b) => a.createdAt.localeCompare(b.createdAt))
      .map((comment) => {
        const parent = comments.value.find(({ commentId }) => commentId === comment.parentCommentId)
        return { comment, replyToAuthorName: parent?.author.displayName.trim() || null }
      }),
  )

  async function load(): Promise<void> {
    if (isSilent()) return
    const request = ++latest
    loading.value = true
    try {
      const loaded = await api.fetchComments(postId)
      if (request !== latest || isGone) return
      comments.value = loaded
      for (const { commentId, zhTranslation } of loaded) translations.know(commentId, zhTranslation)
      const spoken = loaded.filter(({ source }) => source === 'npc').map(({ commentId }) => commentId)
      addAppReviewTallyIds(getSessionUserId(), spoken)
      void nextTick(showTarget)
    } catch {
      // The list stays as it was.
    } finally {
      if (request === latest) loading.value = false
    }
  }

  function showTarget(): void {
    clearTimeout(timer)
    const id = targetCommentId()
    const until = Date.now() + FIND_FOR_MS
    const find = (): void => {
      if (!id || id === reachedId || isGone) return
      const row = card()?.querySelector(`[data-comment-id="${CSS.escape(id)}"]`)
      if (row) {
        reachedId = id
        row.scrollIntoView({ block: 'center', behavior: 'smooth' })
      } else if (Date.now() < until) {
        timer = setTimeout(find, FIND_EVERY_MS)
      }
    }
    find()
  }

  if (isActive() || targetCommentId()) void load()
  watch(isActive, (active) => {
    if (active && !comments.value.length && !loading.value) void load()
  })
  watch(engagementVersion, () => {
    const about = engagementLastPostId.value
    if (engagementKind.value !== 'like' && (!about || about === postId) && isActive()) void load()
  })
  watch(targetCommentId, () => {
    reachedId = ''
    void nextTick(showTarget)
  })
  onScopeDispose(() => {
    isGone = true
    clearTimeout(timer)
  })
  return { rows, loading, load }
}
