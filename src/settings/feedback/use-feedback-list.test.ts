import { beforeEach, expect, test, vi } from 'vitest'
import type { FeedbackListResult } from './feedback-api'
import { listMyFeedbacks, markFeedbackRepliesRead } from './feedback-api'
import { useFeedbackList } from './use-feedback-list'

const badge = vi.hoisted(() => ({ value: 0 }))
vi.mock('@/core/root/engagement', () => ({ useEngagement: () => ({ getBadgeValue: () => badge.value }) }))
vi.mock('./feedback-api', () => ({
  FEEDBACK_PAGE_SIZE: 20,
  listMyFeedbacks: vi.fn(),
  markFeedbackRepliesRead: vi.fn(() => Promise.resolve()),
}))

const page = (id: string, nextOffset: number | null): FeedbackListResult => ({
  items: [{ id, status: 'pending', createdAt: '', content: id, images: [], developerReply: '' }],
  nextOffset,
})
function deferred() {
  let resolve = (_page: FeedbackListResult): void => undefined
  const promise = new Promise<FeedbackListResult>((done) => (resolve = done))
  return { promise, resolve: (page: FeedbackListResult) => resolve(page) }
}
beforeEach(() => void vi.clearAllMocks())

test('a further page that belongs to the list before is not put behind the new one', async () => {
  const list = useFeedbackList()
  vi.mocked(listMyFeedbacks).mockResolvedValueOnce(page('old', 20))
  await list.load()
  const late = deferred()
  vi.mocked(listMyFeedbacks).mockReturnValueOnce(late.promise).mockResolvedValueOnce(page('new', 20))
  const more = list.loadMore()
  await list.load()
  late.resolve(page('late', null))
  await more
  expect(list.items.value.map(({ id }) => id)).toEqual(['new'])
  expect(list.nextOffset.value).toBe(20)
})

test('replies are marked read once, and only when there are some', async () => {
  const list = useFeedbackList()
  badge.value = 0
  await list.markRead()
  expect(markFeedbackRepliesRead).not.toHaveBeenCalled()
  badge.value = 2
  await Promise.all([list.markRead(), list.markRead()])
  expect(markFeedbackRepliesRead).toHaveBeenCalledOnce()
})
