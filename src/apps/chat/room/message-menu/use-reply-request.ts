/*
 * Asks for a character's reply and keeps the loading flag up until useRoomRequest has finished,
 * which includes its settling time and the refresh.
 */
import { readonly, ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { RoomConversation } from '../contracts'
import { useRoomRequest } from './use-room-request'

/** For users whose characters answer only when asked. */
export function useReplyRequest(room: RoomConversation) {
  const wechat = useWechat()
  const request = useRoomRequest(room)
  const isReplyLoading = ref(false)

  async function onRequestReply(): Promise<void> {
    // The flag is raised before the first await, so a second tap finds it set and sends no second
    // request.
    if (room.isReadOnly.value || !room.conversationId.value || isReplyLoading.value) return
    isReplyLoading.value = true
    try {
      await request((conversationId, context) => wechat.requestReply(conversationId, context))
    } catch {
      showCwGlobalToast('触发回复失败，请重试')
    } finally {
      isReplyLoading.value = false
    }
  }

  return { isReplyLoading: readonly(isReplyLoading), onRequestReply }
}
