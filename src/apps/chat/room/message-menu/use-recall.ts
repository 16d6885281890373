/*
 * Hides a message's recall behind an immediate local mark: the id goes into the shared set first,
 * then the request runs, and a refusal takes the id out again and shows why.
 */
import { useWechat } from '@/core/root/use-wechat'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatMessage } from '../../data/rules/chat-message'
import { chatSendErrorText, sendErrorMessage } from '@/ui/chat/chat-send-errors'
import type { RoomConversation } from '../contracts'
import { addId, removeId, type IdSet } from './id-set'
import { useRoomRequest } from './use-room-request'

/** A message counts as recalled from the tap on. Its id stays in `recalledIds` until the server refuses. */
export function useRecall(room: RoomConversation, recalledIds: IdSet) {
  const wechat = useWechat()
  const request = useRoomRequest(room)

  return async function recall({ id }: ChatMessage): Promise<void> {
    addId(recalledIds, id)
    try {
      await request((conversationId, context) => wechat.recallMessage(conversationId, id, context))
    } catch (error) {
      // A failed refresh never leads here, because useRoomRequest swallows it; what does is a
      // failure before or during the submit.
      removeId(recalledIds, id)
      showCwGlobalToast(chatSendErrorText(sendErrorMessage(error)))
    }
  }
}
