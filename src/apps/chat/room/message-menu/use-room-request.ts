import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { ChatSendContext } from '../../data/rules/send-context'
import type { RoomConversation } from '../contracts'
import { resolveSendContext } from '../sending/send-context'

/** What was asked for shows a moment after the server has taken the request. */
const SETTLE_MS = 350

/** For requests about what a conversation already says: resolves when the room shows what came of it. */
export function useRoomRequest(room: RoomConversation) {
  const wechat = useWechat()
  const mask = useEffectiveMask()

  async function loadFriends(): Promise<void> {
    const account = mask.virtualAccountId.value
    if (account) await wechat.loadFriendGraph(account)
  }

  return async function request(
    submit: (conversationId: string, context: ChatSendContext | null) => Promise<unknown>,
  ): Promise<void> {
    const conversationId = room.conversationId.value
    await submit(conversationId, await resolveSendContext(room, loadFriends))
    await new Promise((resolve) => setTimeout(resolve, SETTLE_MS))
    if (room.conversationId.value !== conversationId) return
    // The request got through all the same; the next refresh shows it.
    await wechat.refreshMessages(conversationId).catch(() => undefined)
  }
}
