import { reactive, shallowReactive } from 'vue'
import { fetchTimeline, X_PAGE_SIZE } from '../data/x-api'
import type { XPost } from '../data/x-records'
import { mergePosts } from './merge-posts'

export type TimelineTab = 'foryou' | 'following'

interface Timeline {
  posts: XPost[]
  loading: boolean
  /** There are no older posts. */
  ended: boolean
  loadedOnce: boolean
}

const empty = (): Timeline => shallowReactive({ posts: [], loading: false, ended: false, loadedOnce: false })

/** The two lists of the feed. */
export function useTimeline(onFailure: (error: unknown) => void) {
  const timelines = reactive({ foryou: empty(), following: empty() })
  let isRefreshing = false

  const feedOf = (tab: TimelineTab) => (tab === 'following' ? ({ feed: 'following' } as const) : {})

  /** How many posts came; null when it failed. */
  async function load(tab: TimelineTab, before?: string): Promise<number | null> {
    const timeline = timelines[tab]
    if (timeline.loading || (before && timeline.ended)) return null
    timeline.loading = true
    timeline.loadedOnce = true
    try {
      const posts = await fetchTimeline({ before, ...feedOf(tab) })
      timeline.ended = posts.length < X_PAGE_SIZE
      timeline.posts = before ? [...timeline.posts, ...posts] : posts
      return posts.length
    } catch (error) {
      onFailure(error)
      return null
    } finally {
      timeline.loading = false
    }
  }

  /** The server has news that nobody asked for. */
  async function refreshSilently(tab: TimelineTab, isAtTop: () => boolean): Promise<void> {
    if (isRefreshing) return
    isRefreshing = true
    try {
      const fresh = await fetchTimeline(feedOf(tab))
      const timeline = timelines[tab]
      timeline.posts = mergePosts(timeline.posts, fresh, isAtTop())
      if (isAtTop() && timeline.posts.length <= fresh.length) timeline.ended = fresh.length < X_PAGE_SIZE
    } catch {
      // What is shown stays.
    } finally {
      isRefreshing = false
    }
  }

  function forget(postId: string): void {
    for (const timeline of [timelines.foryou, timelines.following]) {
      timeline.posts = timeline.posts.filter((post) => post.postId !== postId)
    }
  }

  return { timelines, load, refreshSilently, forget }
}
