/*
 * Replaces the newest character reply by taking it out of the conversation, asking for another and
 * merging the old one back if that fails. latestId decides which message qualifies, and regenerate
 * checks it both before and after the user's confirmation. Refusing a message that is no longer
 * the latest also refreshes the conversation, since the list shown may be out of date.
 */
import { computed, readonly, ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { markPageLoadedIds } from '../../data/page-loaded-ids'
import type { ChatMessage } from '../../data/rules/chat-message'
import { mergeChatMessages } from '../../data/rules/merge-messages'
import { sendErrorMessage } from '@/ui/chat/chat-send-errors'
import type { RoomConversation } from '../contracts'
import { isNonContentMessage } from './is-non-content-message'
import { lastNpcMessageId } from './message-capabilities'
import { useRoomRequest } from './use-room-request'

const REGENERATE_LATEST_ONLY_TEXT = '仅支持重新生成最新的消息'
const REGENERATE_NOT_LAST_ERROR = 'targetMessageId must be the last NPC message'

/** Has the latest reply written anew. The old one goes at once, and comes back when that fails. */
export function useRegeneration(room: RoomConversation) {
  const wechat = useWechat()
  const { confirm } = useDialog()
  const request = useRoomRequest(room)
  const isRegenerateLoading = ref(false)
  // While the room shows an old place, its messages needn't end with the newest reply, so nothing
  // can be regenerated there.
  const latestId = computed(() => (room.isAtOldMessage.value ? null : lastNpcMessageId(room.messages.value)))

  async function regenerate({ id }: ChatMessage): Promise<void> {
    const conversationId = room.conversationId.value
    if (!isLatest(id)) return
    const isAgreed = await confirm({ title: '重新生成后将替换当前最新回复' })
    // The dialog can stay open for long: meanwhile another regeneration may have started, or the
    // room may have turned to another conversation.
    if (!isAgreed || isRegenerateLoading.value || room.conversationId.value !== conversationId) return
    // A new reply may have arrived during the dialog, which would make this one no longer the
    // latest.
    if (!isLatest(id)) return

    const replies = trailingReplies(room.messages.value)
    // Messages without content that stand among the replies aren't part of them and stay in the
    // list.
    const others = room.messages.value.filter((message) => !replies.includes(message))
    isRegenerateLoading.value = true
    wechat.replaceMessagesForConv(conversationId, others)
    try {
      await request((_id, context) => wechat.requestRegenerateLastNpc(conversationId, id, context))
    } catch (error) {
      markPageLoadedIds(conversationId, replies)
      // Merged into the list as it is now, not as it was before, so that messages which arrived
      // during the request are kept. The captured id puts the replies back where they came from
      // even if the room has moved on.
      wechat.replaceMessagesForConv(
        conversationId,
        mergeChatMessages(wechat.messagesFor(conversationId), replies),
      )
      if (sendErrorMessage(error).includes(REGENERATE_NOT_LAST_ERROR)) refuse()
      else showCwGlobalToast('重新生成失败，请重试')
    } finally {
      isRegenerateLoading.value = false
    }
  }

  function isLatest(id: string): boolean {
    if (id === latestId.value) return true
    refuse()
    return false
  }

  function refuse(): void {
    showCwGlobalToast(REGENERATE_LATEST_ONLY_TEXT)
    wechat.refreshMessagesBestEffort(room.conversationId.value)
  }

  return {
    isRegenerateLoading: readonly(isRegenerateLoading),
    regenerableId: computed(() => (isRegenerateLoading.value ? null : latestId.value)),
    regenerate,
  }
}

/** What the character said since the user last did. */
function trailingReplies(messages: readonly ChatMessage[]): ChatMessage[] {
  const said = messages.filter((message) => !isNonContentMessage(message))
  // For sides user, npc, npc the last other side is at 0, so the slice from 1 gives both replies.
  // With npc messages alone findLastIndex gives -1, and the slice from 0 takes them all.
  return said.slice(said.findLastIndex(({ side }) => side !== 'npc') + 1)
}
