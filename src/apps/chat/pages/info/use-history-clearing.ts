/*
 * Clears the history of a conversation through the chat store once the user has confirmed it, then
 * goes back. The step back needs both a successful call and an info page that is still on top,
 * because the user may have moved on during the request.
 */
import { useWechat } from '@/core/root/use-wechat'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { ChatInfo } from './use-chat-info'
import { useTask } from '@/ui/friends/use-task'

/** Empties the conversation and returns to it. */
export function useHistoryClearing({ conversationId, isOnTop }: ChatInfo) {
  const wechat = useWechat()
  const { goBack } = useShellNavigation()
  const { confirmDanger } = useDialog()
  const { isRunning: isClearing, run } = useTask()

  async function clearHistory(): Promise<void> {
    // A tap while the request runs doesn't open another dialog.
    if (isClearing.value) return
    const isAgreed = await confirmDanger({
      title: '确认清空聊天记录',
      message: '删除后不可恢复，已有记忆不受影响',
      confirmText: '确认',
    })
    if (!isAgreed) return
    const isDone = await run(() => wechat.clearConversationHistory(conversationId.value), '清空失败')
    if (isDone && isOnTop()) goBack()
  }

  return { isClearing, clearHistory }
}
