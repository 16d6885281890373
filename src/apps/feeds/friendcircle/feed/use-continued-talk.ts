/*
 * Lets the user ask for more comments below a post and remembers which posts are waiting for them.
 * The first request needs a confirmation; after that a post is marked in `continuing`, the request
 * is sent and `onAsked` is told. The mark outlives a successful request and goes when `isBrowsed`
 * turns false or the request fails.
 */
import { ref, watch, type Ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { FriendCirclePost } from '../data/friendcircle-records'
import { noteShown, wasShown } from './shown-once'

const CONFIRMED_KEY = 'friendcircle.continueComment.confirmed:v1'

interface ContinuedTalkOptions {
  /** The characters are at it; a post waits for as long. */
  isBrowsed: Ref<boolean>
  onAsked: () => void
}

/** Asks the characters to go on talking below a post. */
export function useContinuedTalk({ isBrowsed, onAsked }: ContinuedTalkOptions) {
  const { actions } = useFriendcircle()
  const { alert, confirm } = useDialog()
  const continuing = ref(new Set<string>())
  watch(isBrowsed, (on) => {
    if (!on) continuing.value.clear()
  })

  async function continueComments({ postId, visibilityMode }: FriendCirclePost): Promise<void> {
    if (visibilityMode === 'private' || continuing.value.has(postId)) return
    // Unreadable storage counts as not confirmed, so the question comes again. A cancelled
    // question isn't noted either.
    if (!wasShown(CONFIRMED_KEY, false)) {
      const question = { title: '是否触发评论区继续互动？', cancelText: '取消', confirmText: '确认' }
      if (!(await confirm(question))) return
      noteShown(CONFIRMED_KEY)
    }
    // Marked before the request, so another tap during it returns at the top.
    continuing.value.add(postId)
    try {
      await actions.continueComment({ postId })
      onAsked()
    } catch (error) {
      continuing.value.delete(postId)
      void alert({ title: friendlyErrorText(error, { fallback: '操作失败，请稍后重试' }) })
    }
  }
  return { continuing, continueComments }
}
