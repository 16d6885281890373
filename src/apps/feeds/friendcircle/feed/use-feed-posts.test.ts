import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useFeedPosts } from './use-feed-posts'

const feed = vi.hoisted(() => ({ total: 60 }))
const post = (at: number) => ({ postId: `p${at}`, createdAt: String(900 - at) })
vi.mock('@/core/root/use-friendcircle', () => ({
  useFriendcircle: () => ({
    api: {
      async fetchFeedPage({ limit, cursor }: { limit: number; cursor: { at: number } | null }) {
        const from = cursor?.at ?? 0
        const items = Array.from({ length: Math.min(limit, feed.total - from) }, (_, at) => post(from + at))
        return { items, nextCursor: { at: from + limit }, hasMore: from + limit < feed.total }
      },
    },
  }),
}))

test('a like far down leaves the reader where they are', async () => {
  const subject = { characterId: '', scope: 'all' as const, linkedPostId: '' }
  const posts = effectScope().run(() =>
    useFeedPosts(
      () => subject,
      () => undefined,
    ),
  )!
  await posts.reload()
  await posts.loadMore()
  expect(posts.posts.value).toHaveLength(50)
  await posts.reload()
  expect(posts.posts.value).toHaveLength(50)
  await posts.loadMore()
  expect(posts.posts.value.map(({ postId }) => postId)).toEqual(
    Array.from({ length: 60 }, (_, at) => `p${at}`),
  )
})
