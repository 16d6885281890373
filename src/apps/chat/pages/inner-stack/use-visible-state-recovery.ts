import { watch } from 'vue'
import { isGroupConversationId } from '@/apps/chat/data/rules/conversation-ids'
import { useAppResume, useConnectionRecovery } from '@/core/root/connection'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { activeChatConversationId, chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

/** Brings the list and the open chat up to date when the app or its connection comes back. */
export function useVisibleStateRecovery(): void {
  const wechat = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  const { releaseBackInFlight } = useShellNavigation()
  let isRunning = false
  let isQueued = false

  async function recoverOnce(): Promise<void> {
    const account = virtualAccountId.value?.trim()
    if (!account) return
    const open = activeChatConversationId(chatPageStack.value, wechat.activeConversationId)
    await Promise.all([wechat.refreshConversations(account), open && wechat.refreshMessages(open)])
    if (isGroupConversationId(open)) await wechat.loadGroupRoster(open, account)
  }

  /** However many ask while it runs, it runs once more for all of them. */
  async function recoverVisibleChatState(): Promise<void> {
    if (isRunning) {
      isQueued = true
      return
    }
    isRunning = true
    do {
      isQueued = false
      try {
        await recoverOnce()
      } catch (error) {
        console.warn('[cw-wechat] visible state recovery failed', error)
      }
    } while (isQueued)
    isRunning = false
  }

  watch(useConnectionRecovery().revision, (revision) => {
    if (revision > 0) void recoverVisibleChatState()
  })
  watch(useAppResume().revision, (revision) => {
    if (revision <= 0) return
    // Going back was cut short when the app went to the background.
    releaseBackInFlight()
    void recoverVisibleChatState()
  })
}
