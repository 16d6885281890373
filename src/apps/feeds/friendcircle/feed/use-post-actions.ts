/*
 * Carries out the requests of one post card: liking, unliking and deleting the post or a comment.
 * They share one busy flag and pass through `run`, which shows an error itself and reports success
 * as a boolean, so callers needn't catch anything from the request. Deletions ask for confirmation
 * first.
 */
import { ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { useDialog } from '@/ui/dialog/use-dialog'

/** What a card does by itself; the page hears of it afterwards. */
export function usePostActions(postId: string) {
  const { actions } = useFriendcircle()
  const { alert, confirmDanger } = useDialog()
  const isBusy = ref(false)

  /** One at a time. True when it was done. */
  async function run(work: () => Promise<unknown>, fallback: string): Promise<boolean> {
    // Here `false` means that nothing was sent, and no alert is shown.
    if (isBusy.value) return false
    isBusy.value = true
    try {
      await work()
      return true
    } catch (error) {
      void alert({ title: friendlyErrorText(error, { fallback }) })
      return false
    } finally {
      isBusy.value = false
    }
  }

  async function remove(title: string, confirmText: string, work: () => Promise<unknown>): Promise<boolean> {
    // Checked before asking, so no question opens during another action. `run` checks again, since
    // one may have started while the question was open.
    if (isBusy.value || !(await confirmDanger({ title, cancelText: '取消', confirmText }))) return false
    return run(work, '删除失败，请稍后重试')
  }

  return {
    isBusy,
    setLiked: (liked: boolean) =>
      run(() => (liked ? actions.likePost(postId) : actions.unlikePost(postId)), '操作失败，请稍后重试'),
    deletePost: () => remove('删除朋友圈？', '删除', () => actions.deletePost(postId)),
    deleteComment: (commentId: string) =>
      remove('删除该评论？', '确定', () => actions.deleteComment({ postId, commentId })),
  }
}
