import type { ChatMessageMetadata } from '../../data/rules/chat-message'
import { isDictionary } from '../../data/rules/read-values'
import type { ChatSendContext } from '../../data/rules/send-context'
import { sendContextOf, type RoomConversation } from '../contracts'
import { mentionScopeOf } from '../mentions'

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

/** Tells a group's characters who is addressed. */
export function withMentionScope(
  context: ChatSendContext | null,
  metadata: ChatMessageMetadata | null | undefined,
): ChatSendContext | null {
  return context?.isGroup ? { ...context, ...mentionScopeOf(metadata) } : context
}

/** Reads a context that was stored with an unfinished send. */
export function normalizeChatSendContext(stored: unknown): ChatSendContext | undefined {
  if (!isDictionary(stored)) return undefined
  const { initiatorCharacterId, initiatorVirtualAccountId, activeMaskCharacterId } = stored
  const { peerCharacterId, peerVirtualAccountId, participantCharacterIds } = stored
  if (
    typeof initiatorCharacterId !== 'string' ||
    typeof initiatorVirtualAccountId !== 'string' ||
    typeof activeMaskCharacterId !== 'string'
  ) {
    return undefined
  }
  const initiator = {
    initiatorCharacterId,
    initiatorVirtualAccountId,
    activeMaskCharacterId,
    initiatorIsUserControlled: stored.initiatorIsUserControlled === true,
  }
  if (stored.isGroup === true) {
    if (!Array.isArray(participantCharacterIds)) return undefined
    return {
      isGroup: true,
      ...initiator,
      participantCharacterIds: participantCharacterIds.filter((id) => typeof id === 'string'),
    }
  }
  if (typeof peerCharacterId !== 'string' || typeof peerVirtualAccountId !== 'string') return undefined
  return { ...initiator, peerCharacterId, peerVirtualAccountId }
}
