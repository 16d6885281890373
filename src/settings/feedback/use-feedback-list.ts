import { ref, shallowRef } from 'vue'
import { useEngagement } from '@/core/root/engagement'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  FEEDBACK_PAGE_SIZE,
  listMyFeedbacks,
  markFeedbackRepliesRead,
  type FeedbackItem,
} from './feedback-api'
import { failureText } from './support-fetch'

export const FEEDBACK_BADGE_SCOPE = 'settings.feedback'

/** What the user has written so far, newest first, with the replies. */
export function useFeedbackList() {
  const { getBadgeValue } = useEngagement()
  const items = shallowRef<readonly FeedbackItem[]>([])
  const nextOffset = ref<number | null>(null)
  const isLoading = ref(false)
  const isLoadingMore = ref(false)
  let latestLoad = 0
  let isMarking = false

  async function load(): Promise<void> {
    const number = ++latestLoad
    isLoading.value = true
    try {
      const page = await listMyFeedbacks(FEEDBACK_PAGE_SIZE, 0)
      if (number !== latestLoad) return
      items.value = page.items
      nextOffset.value = page.nextOffset
    } catch (error) {
      if (number === latestLoad) showCwGlobalToast(failureText(error, '加载反馈失败'))
    } finally {
      if (number === latestLoad) isLoading.value = false
    }
  }

  async function loadMore(): Promise<void> {
    if (nextOffset.value === null || isLoadingMore.value) return
    isLoadingMore.value = true
    const shown = items.value
    try {
      const page = await listMyFeedbacks(FEEDBACK_PAGE_SIZE, nextOffset.value)
      // The list began anew meanwhile; this page would not follow on it.
      if (items.value !== shown) return
      items.value = [...shown, ...page.items]
      nextOffset.value = page.nextOffset
    } catch (error) {
      showCwGlobalToast(failureText(error, '加载更多失败'))
    } finally {
      isLoadingMore.value = false
    }
  }

  async function markRead(): Promise<void> {
    if (isMarking || getBadgeValue(FEEDBACK_BADGE_SCOPE) <= 0) return
    isMarking = true
    // The badge stays until the server has counted again, so a lost call is made up for next time.
    await markFeedbackRepliesRead().catch(() => undefined)
    isMarking = false
  }

  return { items, nextOffset, isLoading, isLoadingMore, load, loadMore, markRead }
}
