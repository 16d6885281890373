/*
 * Sends a pat when an avatar is tapped and shows a system line while it is on its way. The line
 * goes once the pat is delivered. On failure it gives way to a toast, except for a block in a
 * direct chat, where the line stays and is marked as failed.
 */
import { newClientId } from '@/platform/client-ids'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { chatSendErrorText, sendErrorMessage } from '@/ui/chat/chat-send-errors'
import type { RoomConversation } from '../contracts'
import type { useDelivery } from './use-delivery'
import { isDmBlockedError } from './use-send-failures'
import type { TempBubbles } from './use-temp-bubbles'

/** A double tap on a character's avatar pats the character. */
export function usePat(
  room: RoomConversation,
  bubbles: TempBubbles,
  { deliver }: ReturnType<typeof useDelivery>,
  markFailed: (tempId: string, error: unknown) => Promise<void>,
) {
  const wechat = useWechat()
  const mask = useEffectiveMask()

  return async function pat({ senderCharacterId: target }: { senderCharacterId: string | null }) {
    const conversationId = room.conversationId.value
    if (room.isReadOnly.value || !conversationId || !target || target === mask.characterId.value) return
    // A character that is unknown or has an empty name is called by the first six characters of
    // the id, so "character-9" becomes "charac".
    const name = room.characters.value.get(target)?.displayName || target.slice(0, 6)
    const tempId = newClientId()
    const messageKind = room.isGroup.value ? 'pat_group' : 'pat_dm'
    bubbles.add(tempId, `你拍了拍${name}`, { messageKind, side: 'system' })
    // Read before the wait, since the room may have moved on to a group when the error comes.
    const isDirect = room.isDirect.value
    const delivered = await deliver(
      {
        conversationId,
        tempId,
        // Without isKept nothing is stored for a later try, and an error in reading the pat back
        // counts as a failure as well.
        submit: (context) => wechat.sendPat(conversationId, target, context, tempId),
      },
      async (_tempId, error) => {
        if (isDirect && isDmBlockedError(error)) return markFailed(tempId, error)
        bubbles.remove(tempId)
        showCwGlobalToast(chatSendErrorText(sendErrorMessage(error)))
      },
    )
    // After a failure the callback has already decided about the line; removing it here as well
    // would wipe out the one marked as failed.
    if (delivered) bubbles.remove(tempId)
  }
}
