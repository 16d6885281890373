/*
 * Leads from a post to the direct chat with its author. `open` finds the conversation between the
 * acting account and the author, waits until it has been entered at its saved tail, and only then
 * navigates. If the user has meanwhile left the place they started from, neither the chat nor an
 * error is shown.
 */
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import { friendlyErrorText } from '@/core/error-texts'
import { enterChatAtSavedTail } from '@/core/root/enter-chat-at-saved-tail'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { rememberPlace } from '@/ui/friends/friend-navigation'

/**
 * Shared by all users of this module, so a tap on a second post is ignored while the first chat is
 * opening.
 */
let isOpening = false

/** From a post to the chat with who wrote it. */
export function usePostAuthorChat() {
  const { navigate } = useShellNavigation()
  const { resolveDirectChatWithFriend } = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  const { alert } = useDialog()

  // Both accounts must be known and differ, so there is no chat with oneself.
  const canOpen = (authorAccountId: string): boolean =>
    Boolean(virtualAccountId.value && authorAccountId) && virtualAccountId.value !== authorAccountId

  async function open(authorAccountId: string): Promise<void> {
    if (isOpening || !canOpen(authorAccountId)) return
    isOpening = true
    // Taken before the first wait, as it has to remember where the user was when they asked.
    const isStillHere = rememberPlace()
    try {
      const conversationLocalId = await resolveDirectChatWithFriend(virtualAccountId.value!, authorAccountId)
      await enterChatAtSavedTail(conversationLocalId)
      if (isStillHere()) {
        navigate(CHAT_APP_ID, 'ChatRoom', { conversationLocalId }, { transition: 'slide-forward' })
      }
    } catch (error) {
      if (isStillHere()) void alert({ title: friendlyErrorText(error, { fallback: '暂时不能打开聊天' }) })
    } finally {
      isOpening = false
    }
  }
  return { canOpen, open }
}
