import { trimmedText } from '@/platform/read-values'
import type { ChatMessage } from '../data/rules/chat-message'

/** Whether the character who sent this photo can be given another lens from it. */
export function canSwitchLensOnChatPhoto(
  message: ChatMessage | null | undefined,
  /** A switch is already running, or the conversation can only be read. */
  isNotNow: boolean,
): boolean {
  if (!message || isNotNow || message.isRevoked) return false
  const { id, side, messageKind, senderCharacterId, metadata } = message
  return (
    id !== '' &&
    !id.startsWith('temp:') &&
    side === 'npc' &&
    messageKind === 'image' &&
    Boolean(senderCharacterId) &&
    trimmedText(metadata?.imageUrl) !== ''
  )
}
