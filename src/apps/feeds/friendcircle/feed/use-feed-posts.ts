import { nextTick, onScopeDispose, readonly, ref, shallowReadonly, shallowRef } from 'vue'
import { addAppReviewTallyIds, friendcircleNpcPostTallyIds } from '@/core/engagement/review-tally'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { getSessionUserId } from '@/core/session/access'
import type {
  FriendCircleFeedCursor,
  FriendCircleFeedPage,
  FriendCircleFeedProfile,
  FriendCirclePost,
} from '../data/friendcircle-records'
import { removePendingFriendCirclePostsByClientEventId } from '../data/pending-posts'

/** What the feed is of: a character, or the identity that the user acts as. */
export interface FeedSubject {
  characterId: string
  scope: 'all' | 'mine'
  /** To be in the list, however old it is. */
  linkedPostId: string
}

const FIRST_PAGE = 30
const NEXT_PAGE = 20

const messageOf = (error: unknown): string => (error instanceof Error && error.message) || 'feed_failed'

/** `shown` runs after each page of posts, when it is drawn. */
export function useFeedPosts(subject: () => FeedSubject, shown: () => void) {
  const { api } = useFriendcircle()
  const posts = shallowRef<FriendCirclePost[]>([])
  const profile = shallowRef<FriendCircleFeedProfile | null>(null)
  const loading = ref(false)
  const errorText = ref('')
  const hasMore = ref(false)
  const loadingMore = ref(false)
  const moreErrorText = ref('')
  let cursor: FriendCircleFeedCursor | null = null
  let sequence = 0
  let queued = false
  /** Whose posts are shown: those of another feed aren't kept below a fresh page. */
  let shownOf = ''
  /** Changed since they were read; the first page may not reach them. */
  const changedIds = new Set<string>()
  const deletedIds = new Set<string>()
  const isThere = ({ postId }: FriendCirclePost): boolean => !deletedIds.has(postId)
  onScopeDispose(() => (sequence += 1))

  const feedKey = (): string => [subject().characterId, subject().scope].join()

  /** Whether an answer is still the one that the page waits for. */
  function expectation(): () => boolean {
    const { characterId, scope } = subject()
    const asked = sequence
    return () =>
      asked === sequence &&
      subject().characterId === characterId &&
      (Boolean(characterId) || subject().scope === scope)
  }

  async function fetchPage(limit: number, after: FriendCircleFeedCursor | null) {
    const { characterId, scope } = subject()
    if (characterId) return api.fetchCharacterFeedState(characterId, { limit, cursor: after })
    const page = await api.fetchFeedPage({ limit, cursor: after, scope })
    return { ...page, profile: null }
  }

  /** Somebody followed a link to a post that the first page doesn't reach. */
  async function withLinkedPost(items: FriendCirclePost[]): Promise<FriendCirclePost[]> {
    const { linkedPostId, characterId, scope } = subject()
    if (!linkedPostId || items.some(({ postId }) => postId === linkedPostId)) return items
    const post = await api.fetchPost(linkedPostId).catch(() => null)
    if (!post || (characterId && post.authorCharacterId !== characterId)) return items
    if (!characterId && scope === 'mine' && !post.isMine) return items
    return [...items, post].sort((a, b) => b.createdAt.localeCompare(a.createdAt))
  }

  function take(items: FriendCirclePost[], page: FriendCircleFeedPage): void {
    addAppReviewTallyIds(getSessionUserId(), friendcircleNpcPostTallyIds(items))
    cursor = page.nextCursor
    hasMore.value = page.hasMore
    removePendingFriendCirclePostsByClientEventId(items.map(({ clientEventId }) => clientEventId ?? ''))
    void nextTick(shown)
  }

  async function load(): Promise<void> {
    sequence += 1
    const isExpected = expectation()
    const changed = new Set(changedIds)
    loading.value = true
    loadingMore.value = false
    errorText.value = ''
    try {
      const page = await fetchPage(FIRST_PAGE, null)
      const below = await Promise.all(
        postsBelow(page.items).map((post) => (changed.has(post.postId) ? renewed(post) : post)),
      )
      const items = await withLinkedPost([...page.items, ...below])
      if (!isExpected()) return
      for (const id of changed) changedIds.delete(id)
      shownOf = feedKey()
      profile.value = page.profile
      posts.value = items.filter(isThere)
      moreErrorText.value = ''
      loading.value = false
      take(items, below.length ? { ...page, nextCursor: cursor, hasMore: hasMore.value } : page)
    } catch (error) {
      if (!isExpected()) return
      loading.value = false
      errorText.value = messageOf(error)
    }
  }

  /** What was read further down stays where the fresh page meets it, so that nobody is thrown to other posts. */
  function postsBelow(fresh: readonly FriendCirclePost[]): FriendCirclePost[] {
    if (shownOf !== feedKey()) return []
    const last = fresh.at(-1)?.postId
    const meeting = posts.value.findIndex(({ postId }) => postId === last)
    if (meeting < 0 || fresh.length < FIRST_PAGE) return []
    const known = new Set(fresh.map(({ postId }) => postId))
    return posts.value.slice(meeting + 1).filter(({ postId }) => !known.has(postId))
  }

  const renewed = async (post: FriendCirclePost): Promise<FriendCirclePost> =>
    (await api.fetchPost(post.postId).catch(() => null)) ?? post

  /** Several wishes at once make one call. `changedId` is read again however far down it stands. */
  async function reload(changedId?: string | null): Promise<void> {
    if (changedId) changedIds.add(changedId)
    if (queued) return
    queued = true
    await nextTick()
    queued = false
    await load()
  }

  async function loadMore(): Promise<void> {
    if (!hasMore.value || !cursor || loading.value || loadingMore.value) return
    const isExpected = expectation()
    loadingMore.value = true
    moreErrorText.value = ''
    try {
      const page = await fetchPage(NEXT_PAGE, cursor)
      if (!isExpected()) return
      const known = new Set(posts.value.map(({ postId }) => postId))
      const added = page.items.filter(({ postId }) => !known.has(postId))
      posts.value = [...posts.value, ...added]
      take(added, page)
    } catch (error) {
      if (isExpected()) moreErrorText.value = messageOf(error)
    } finally {
      if (isExpected()) loadingMore.value = false
    }
  }

  function remove(postId: string): void {
    deletedIds.add(postId)
    posts.value = posts.value.filter(isThere)
    void reload()
  }

  /** The feed is now of somebody else. */
  function forget(): void {
    sequence += 1
    posts.value = []
    profile.value = null
    hasMore.value = false
  }

  return {
    posts: shallowReadonly(posts),
    profile: shallowReadonly(profile),
    loading: readonly(loading),
    errorText: readonly(errorText),
    hasMore: readonly(hasMore),
    loadingMore: readonly(loadingMore),
    moreErrorText: readonly(moreErrorText),
    reload,
    remove,
    loadMore,
    forget,
  }
}
