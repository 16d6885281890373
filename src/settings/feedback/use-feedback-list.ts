import { useEngagement } from '@/core/root/engagement'
import { usePages } from '@/ui/loading/use-pages'
import {
  FEEDBACK_PAGE_SIZE,
  listMyFeedbacks,
  markFeedbackRepliesRead,
  type FeedbackItem,
} from './feedback-api'

export const FEEDBACK_BADGE_SCOPE = 'settings.feedback'

/** What the user has written so far, newest first, with the replies. */
export function useFeedbackList() {
  const { getBadgeValue } = useEngagement()
  const feedbacks = usePages<FeedbackItem, number>(
    async (offset) => {
      const { items, nextOffset } = await listMyFeedbacks(FEEDBACK_PAGE_SIZE, offset ?? 0)
      return { items, next: nextOffset }
    },
    ({ id }) => id,
    { failedText: '加载反馈失败' },
  )
  let isMarking = false

  async function markRead(): Promise<void> {
    if (isMarking || getBadgeValue(FEEDBACK_BADGE_SCOPE) <= 0) return
    isMarking = true
    // The badge stays until the server has counted again, so a lost call is made up for next time.
    await markFeedbackRepliesRead().catch(() => undefined)
    isMarking = false
  }

  return { feedbacks, markRead }
}
