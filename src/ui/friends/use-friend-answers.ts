/*
 * Carries out the user's answer to a friend request in the name of the character in effect. Both
 * answers share one task runner, so neither starts its request while the other's is running, and a
 * failure is reported there. Accepting goes on into the chat, while rejecting only hands its
 * outcome back to the caller.
 */
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog, type DialogOptions } from '@/ui/dialog/use-dialog'
import { directConversationKey } from '@/apps/chat/data/rules/conversation-ids'
import type { FriendRequest } from '@/apps/chat/data/rules/friend-records'
import { useTask } from './use-task'
import { openFriendChatAtSavedTail, rememberPlace } from './friend-navigation'

/** What the user says to somebody who asks to be a friend. */
export function useFriendAnswers() {
  const { acceptFriendRequest, rejectFriendRequest } = useWechat()
  const { characterId } = useEffectiveMask()
  const { promptText } = useDialog()
  const navigation = useShellNavigation()
  const { isRunning, run } = useTask()

  /** Leads into the chat with the new friend. */
  async function accept(request: FriendRequest): Promise<void> {
    // Read before the first wait, so a change of character meanwhile doesn't alter who accepts.
    const me = characterId.value
    if (!me) return
    const isStillHere = rememberPlace()
    const { fromVirtualAccountId, toVirtualAccountId } = request
    await run(async () => {
      await acceptFriendRequest(request, me)
      // The request stays accepted if the user has moved on; only the jump into the chat is
      // dropped.
      if (!isStillHere()) return
      await openFriendChatAtSavedTail(
        navigation,
        directConversationKey(toVirtualAccountId, fromVirtualAccountId),
      )
    }, '操作失败')
  }

  /** Asks for a note first; true once the request is rejected. */
  async function reject(
    request: FriendRequest,
    prompt: Pick<DialogOptions, 'message' | 'maxLength'>,
  ): Promise<boolean> {
    const me = characterId.value
    if (!me) return false
    const note = await promptText({
      title: '拒绝说明',
      placeholder: '拒绝说明（可选）',
      confirmText: '拒绝',
      variant: 'danger',
      ...prompt,
    })
    // Only null stops here. An empty note goes through, since the note is optional.
    if (note === null) return false
    return run(() => rejectFriendRequest(request, me, note), '操作失败')
  }

  return { isRunning, accept, reject }
}
