import { errorSentence } from '@/core/error-sentence'
import { useLatest } from '@/ui/loading/use-latest'
import { fetchTimeline } from '../data/x-api'
import { usePostPages } from '../use-post-pages'
import { mergePosts } from './merge-posts'

export type TimelineTab = 'foryou' | 'following'

/** One of the two lists of the feed. */
export function useTimeline(tab: TimelineTab, isAtTop: () => boolean) {
  const feed = tab === 'following' ? ({ feed: 'following' } as const) : {}
  const list = usePostPages((before) => fetchTimeline({ before, ...feed }), {
    isLazy: true,
    errorTextOf: (error) => `获取时间线失败: ${errorSentence(error, '网络请求失败')}`,
  })
  const begin = useLatest()

  /** The server has news that nobody asked for. */
  async function takeNews(): Promise<void> {
    if (!list.data.value?.length) return void (await list.load())
    const signal = begin()
    const fresh = await fetchTimeline(feed).catch(() => [])
    // What is shown stays where it is, also when the news can't be had.
    if (!signal.aborted) list.data.value = mergePosts(list.data.value ?? [], fresh, isAtTop())
  }

  function forget(postId: string): void {
    list.data.value = list.data.value?.filter((post) => post.postId !== postId)
  }

  return { list, takeNews, forget }
}
