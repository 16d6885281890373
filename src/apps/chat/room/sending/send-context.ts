import type { ChatSendContext } from '../../data/rules/send-context'
import { sendContextOf, type RoomConversation } from '../contracts'

/** As whom the user speaks to whom. A direct chat may open before the friends are known: they are loaded then. */
export async function resolveSendContext(
  room: RoomConversation,
  loadFriends: () => Promise<void>,
): Promise<ChatSendContext | null> {
  const known = sendContextOf(room)
  if (known || !room.isDirect.value) return known
  const conversationId = room.conversationId.value
  await loadFriends().catch((error: unknown) => console.warn('[cw-wechat] friends not loaded', error))
  return room.conversationId.value === conversationId ? sendContextOf(room) : null
}
