/*
 * Decides what a user sees on asking who may see a post: a tip shown once, the audience, or
 * nothing. `showAudience` puts the post into `audiencePost`, and `privateLabel` is worked out from
 * it.
 */
import { computed, shallowRef, type Ref } from 'vue'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { FriendCirclePost } from '../data/friendcircle-records'
import { noteShown, wasShown } from './shown-once'

const TIP_KEY = 'friendcircle.npc_auto_post_visibility.tip:v1'

/** Who may see a post that isn't for everybody. */
export function usePostAudience(isCharacterFeed: Readonly<Ref<boolean>>) {
  const { alert } = useDialog()
  const { characterId } = useEffectiveMask()
  const audiencePost = shallowRef<FriendCirclePost | null>(null)
  let isTipOpen = false

  const privateLabel = computed(() => {
    const { source, authorCharacterId } = audiencePost.value ?? {}
    // An `npc_auto` post doesn't count as the user's own, even if its author is the character they
    // act as.
    const isOwn = source !== 'npc_auto' && authorCharacterId === characterId.value
    return isOwn ? '仅自己可见' : '仅用户可见'
  })

  async function showAudience(post: FriendCirclePost): Promise<void> {
    const isPrivate = post.visibilityMode === 'private'
    if (isTipOpen) return
    // Unreadable storage counts as shown here, so the tip can't stand in the way of the audience
    // each time.
    if (isPrivate && isCharacterFeed.value && !wasShown(TIP_KEY, true)) {
      isTipOpen = true
      await alert({
        title: '提示',
        message: '这条是仅用户可见。如果想改角色以后发朋友圈的可见范围，点右上角 ··· 里的朋友圈可见范围。',
        confirmText: '知道了',
      })
      isTipOpen = false
      noteShown(TIP_KEY)
    } else if (isPrivate || (post.isMine && post.visibilityMode === 'selected')) {
      // A `selected` post gets here only if it is the user's own.
      audiencePost.value = post
    }
  }
  return { audiencePost, privateLabel, showAudience }
}
