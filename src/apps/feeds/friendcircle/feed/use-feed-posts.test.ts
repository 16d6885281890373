/*
 * Runs the paging of the feed against a fake server that counts its posts from the newest, `p0`,
 * to the oldest. The cursor is simply the position of the next post. The tests check that a reload
 * keeps and renews what was read further down, and that a change of scope drops it.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useFeedPosts } from './use-feed-posts'

const feed = vi.hoisted(() => ({ total: 60, mine: 40 }))
interface Request {
  limit: number
  cursor: { at: number } | null
  scope: string
}
/**
 * Counting down from 900 keeps three digits for these posts, so comparing the strings orders them
 * like the numbers.
 */
const post = (at: number) => ({ postId: `p${at}`, createdAt: String(900 - at) })
vi.mock('@/core/root/use-friendcircle', () => ({
  useFriendcircle: () => ({
    api: {
      async fetchFeedPage({ limit, cursor, scope }: Request) {
        const from = cursor?.at ?? 0
        const total = scope === 'mine' ? feed.mine : feed.total
        const items = Array.from({ length: Math.min(limit, total - from) }, (_, at) => post(from + at))
        return { items, nextCursor: { at: from + limit }, hasMore: from + limit < total }
      },
      // `likeCount` comes from this call alone, so it marks the posts that were read again singly.
      fetchPost: async (postId: string) => ({ ...post(Number(postId.slice(1))), likeCount: 1 }),
    },
  }),
}))

function open(subject: { characterId: string; scope: 'all' | 'mine'; linkedPostId: string }) {
  return effectScope().run(() =>
    useFeedPosts(
      () => subject,
      () => undefined,
    ),
  )!
}
const ids = (count: number) => Array.from({ length: count }, (_, at) => `p${at}`)

test('a like far down shows, and leaves the reader where they are', async () => {
  const feed = open({ characterId: '', scope: 'all', linkedPostId: '' })
  const shown = () => feed.posts.value.map(({ postId }) => postId)
  await feed.reload()
  await feed.loadMore()
  // `p42` lies beyond the first page of 30, so that page can't bring its like.
  await feed.reload('p42')
  expect(shown()).toEqual(ids(50))
  expect(feed.posts.value.flatMap((each) => (each.likeCount ? each.postId : []))).toEqual(['p42'])
  await feed.loadMore()
  expect(shown()).toEqual(ids(60))
  // Removal filters the list at once and queues a reload of its own; the `reload` after it adds no
  // second one.
  feed.remove('p42')
  await feed.reload()
  expect(shown()).toEqual(ids(60).filter((id) => id !== 'p42'))
})

test('the feed of one’s own posts keeps none of the others', async () => {
  const subject = { characterId: '', scope: 'all' as 'all' | 'mine', linkedPostId: '' }
  const feed = open(subject)
  await feed.reload()
  await feed.loadMore()
  subject.scope = 'mine'
  await feed.reload()
  // The ids of both feeds overlap, so keeping `p30` to `p49` from before would give 50 posts
  // instead of 30.
  expect(feed.posts.value).toHaveLength(30)
})
