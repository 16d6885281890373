/*
 * Shows a picked sticker as a pending bubble at once and then hands the send to sends.sendSticker.
 * Nothing happens in a read-only room or without a conversation.
 */
import { newClientId } from '@/platform/client-ids'
import type { RoomConversation } from '../contracts'
import type { MessageSends } from './use-message-sends'
import type { TempBubbles } from './use-temp-bubbles'

export interface StickerSelection {
  stickerId: string
  sticker: {
    title: string
    semanticText: string
    imageUrl: string
    mimeType?: string | null
    width?: number | null
    height?: number | null
    isAnimated?: boolean
  }
}

export function useStickerSending(room: RoomConversation, bubbles: TempBubbles, sends: MessageSends) {
  return function onSendSticker(
    { stickerId, sticker }: StickerSelection,
    pack: { id: string; title: string } | null,
  ): void {
    const conversationId = room.conversationId.value
    if (room.isReadOnly.value || !conversationId) return
    // The bubble and the send share this id. It is what useStoredTemps later looks for among the
    // clientMessageId values of the room's messages.
    const tempId = newClientId()
    const { title, semanticText, imageUrl, mimeType, width, height, isAnimated } = sticker
    // The metadata carries all the sticker's details, since the bubble has to be drawn before the
    // server has answered. Absent values become null, and isAnimated is true for a literal true
    // alone.
    bubbles.add(tempId, semanticText, {
      messageKind: 'sticker',
      metadata: {
        stickerId,
        stickerPackId: pack?.id ?? null,
        stickerTitle: title,
        stickerPackTitle: pack?.title ?? null,
        semanticText,
        imageUrl,
        mimeType: mimeType ?? null,
        width: width ?? null,
        height: height ?? null,
        isAnimated: isAnimated === true,
      },
    })
    void sends.sendSticker(conversationId, tempId, stickerId, pack?.id ?? null)
  }
}
