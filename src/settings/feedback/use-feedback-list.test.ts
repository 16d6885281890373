/*
 * Checks when `markRead` calls the server, with the badge count and the feedback calls replaced by
 * mocks.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { markFeedbackRepliesRead } from './feedback-api'
import { useFeedbackList } from './use-feedback-list'

const badge = vi.hoisted(() => ({ value: 0 }))
vi.mock('@/core/root/engagement', () => ({ useEngagement: () => ({ getBadgeValue: () => badge.value }) }))
vi.mock('./feedback-api', () => ({
  FEEDBACK_PAGE_SIZE: 20,
  listMyFeedbacks: vi.fn(async () => ({ items: [], nextOffset: null })),
  markFeedbackRepliesRead: vi.fn(() => Promise.resolve()),
}))

// Forgets the calls counted so far but keeps the mocks' answers.
beforeEach(() => void vi.clearAllMocks())

test('replies are marked read once, and only when there are some', async () => {
  // An effect scope owns the composable, as there is no component to do so.
  const list = effectScope().run(useFeedbackList)!
  badge.value = 0
  await list.markRead()
  expect(markFeedbackRepliesRead).not.toHaveBeenCalled()
  badge.value = 2
  // Both start before either is done and the badge is still 2, so only the flag can stop the
  // second.
  await Promise.all([list.markRead(), list.markRead()])
  expect(markFeedbackRepliesRead).toHaveBeenCalledOnce()
})
