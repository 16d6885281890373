import { getSessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useCollectToNotebook } from '@/ui/collect/use-collect-to-notebook'
import type { FriendCirclePost } from '../data/friendcircle-records'
import { buildFriendCircleCollectInput } from './post-collect-input'

/** As whom the user would collect a post. */
export function usePostCollector() {
  const { characterId, displayName } = useEffectiveMask()
  return () => ({
    userId: getSessionUserId() ?? '',
    viewerCharacterId: characterId.value,
    viewerDisplayName: displayName.value,
  })
}

/** Puts posts of the feed into a notebook. */
export function useFriendCirclePostCollect() {
  const viewer = usePostCollector()
  /** As they were when the user asked for them. */
  const posts = new Map<string, FriendCirclePost>()
  const { collect, ...controller } = useCollectToNotebook({
    resolveInput(postId) {
      const post = posts.get(postId)
      if (!post) return { ok: false, error: '这条动态暂时不能收藏' }
      return buildFriendCircleCollectInput(post, { ...viewer(), translationPending: false })
    },
  })
  return {
    ...controller,
    collectPost(post: FriendCirclePost): Promise<void> {
      posts.set(post.postId, post)
      return collect(post.postId)
    },
  }
}
