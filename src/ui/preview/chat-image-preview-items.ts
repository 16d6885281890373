/*
 * Picks the photos that a preview can page through, leaving out messages that are revoked, aren't
 * images or count as a fresh resend.
 */
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { isImageResendFresh } from '@/apps/chat/data/rules/npc-image-rules'
import type { PhotoPreviewItem } from './use-photo-pager'

type PhotoMessage = Pick<ChatMessage, 'id' | 'messageKind' | 'isRevoked' | 'metadata'>

/** The photos of a conversation, in the order of their messages. */
export function chatImagePreviewItems(messages: readonly PhotoMessage[]): PhotoPreviewItem[] {
  return messages.flatMap(({ id, messageKind, isRevoked, metadata }) => {
    if (messageKind !== 'image' || isRevoked || isImageResendFresh(metadata)) return []
    // Without metadata the address becomes '', and an item lacking id or address is dropped below.
    const item = { id: id.trim(), src: String(metadata?.imageUrl ?? '').trim() }
    return item.id && item.src ? [item] : []
  })
}
