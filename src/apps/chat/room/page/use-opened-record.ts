/*
 * Reports a conversation as opened whenever its id, its characters or the page stack change,
 * unless the room is covered, the user is acting as a character or the same report was made within
 * the last half minute. The times are kept per mounted room, so a room mounted anew starts with
 * none.
 */
import { watch } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { activeChatConversationId, chatPageStack } from '@/shell/navigation/chat-page-stack'
import { sendContextOf } from '../contracts'
import type { RoomFacts } from './use-room-conversation'

const ONCE_EVERY_MS = 30_000

/** Tells the characters that the user has opened the chat, though not again at each turn within it. */
export function useOpenedRecord(room: RoomFacts, stackEntryKey: string | undefined): void {
  const wechat = useWechat()
  const recordedAt = new Map<string, number>()

  /** Another chat lies over this one. */
  function isCovered(): boolean {
    const topRoom = chatPageStack.value.findLast(({ pageName }) => pageName === 'ChatRoom')
    // Two entries may show rooms at once in the stack; only the topmost one may report.
    if (stackEntryKey && topRoom && topRoom.innerKey !== stackEntryKey) return true
    const active = activeChatConversationId(chatPageStack.value, wechat.activeConversationId)
    return active !== '' && active !== room.conversationId.value
  }

  function record(): void {
    const context = sendContextOf(room)
    const id = room.conversationId.value
    if (room.isActing.value || !id || !context || isCovered()) return
    const others = context.isGroup ? context.participantCharacterIds.join() : context.peerCharacterId
    const key = `${id}:${context.initiatorCharacterId}:${others}`
    // A key without a time counts as -Infinity, so the difference is Infinity and the first report
    // passes.
    if (Date.now() - (recordedAt.get(key) ?? -Infinity) < ONCE_EVERY_MS) return
    // Set before the call is answered, so that a change in the meantime doesn't report twice.
    recordedAt.set(key, Date.now())
    // A record that failed is made again at the next occasion.
    wechat.recordConversationOpened(id, context).catch(() => recordedAt.delete(key))
  }

  watch(
    () => {
      // Joined into one string, the sources trigger only when a value differs, not when a context
      // object is replaced by an equal one.
      const { directContext: direct, groupContext: group } = room
      return [
        room.conversationId.value,
        direct.value?.initiatorCharacterId,
        direct.value?.peerCharacterId,
        group.value?.initiatorCharacterId,
        group.value?.participantCharacterIds.join(),
        chatPageStack.value.length,
        chatPageStack.value.at(-1)?.pageName,
      ].join('|')
    },
    record,
    { immediate: true },
  )
}
