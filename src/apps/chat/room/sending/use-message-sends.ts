/*
 * Gives each kind of written message its own call to the store and leaves the rest to deliver.
 * Each method passes a submit closure, which deliver calls once it has settled the context. The
 * messages are marked as kept, so they are tracked as unsent until the server answers. Text and
 * quote do more after delivery, and voice hands the result to its caller.
 */
import { noteAgeDisclosureInText } from '@/account/data/youth-disclosure-rules'
import { useWechat } from '@/core/root/use-wechat'
import { getSessionUserId } from '@/core/session/access'
import type { ChatMessageMetadata } from '../../data/rules/chat-message'
import type { ChatSendContext } from '../../data/rules/send-context'
import type { Delivered, useDelivery } from './use-delivery'
import type { useUnsentSends } from './use-unsent-sends'

/** A message whose bubble stands already. */
export interface Written {
  /**
   * The chat in which it was written. The room may show another one by the time it is sent, so it
   * is carried along rather than read again.
   */
  conversationId: string
  tempId: string
  body: string
  metadata?: ChatMessageMetadata | null
}

export interface ConfirmedText {
  conversationLocalId: string
  text: string
  /**
   * The tempId of the bubble, not the id of the stored message, which may be unknown even after
   * delivery.
   */
  clientEventId: string
}

/** The kinds of message, each with its own call to the server. */
export function useMessageSends(
  { deliver }: ReturnType<typeof useDelivery>,
  unsent: ReturnType<typeof useUnsentSends>,
  onTextMessageConfirmed?: (message: ConfirmedText) => void,
) {
  const wechat = useWechat()

  return {
    async sendText({ conversationId, tempId, body, metadata }: Written): Promise<void> {
      const delivered = await deliver({
        conversationId,
        tempId,
        metadata,
        isKept: true,
        // Uses the context that deliver passes in, which already has the scope of the mentions.
        // The same tempId goes to the server and to the hold options, so late notices find the
        // right bubble.
        submit: (context) =>
          wechat.sendTextMessage(conversationId, body, context, tempId, unsent.holdOptions(tempId)),
      })
      // Only null means failure. A result of { messageId: '' } is still an object, so a message
      // delivered without a known id passes here too.
      if (delivered) {
        noteAgeDisclosureInText(getSessionUserId(), body)
        onTextMessageConfirmed?.({ conversationLocalId: conversationId, text: body, clientEventId: tempId })
      }
    },

    async sendQuote(written: Written & { quotedMessageId: string }): Promise<void> {
      const { conversationId, tempId, body, metadata, quotedMessageId } = written
      const delivered = await deliver({
        conversationId,
        tempId,
        metadata,
        isKept: true,
        submit: (context) =>
          wechat.sendQuoteMessage(
            conversationId,
            body,
            quotedMessageId,
            context,
            tempId,
            unsent.holdOptions(tempId),
          ),
      })
      // Looks at the user's own words, not at the quoted message. Unlike sendText, a quote isn't
      // reported to onTextMessageConfirmed.
      if (delivered) noteAgeDisclosureInText(getSessionUserId(), body)
    },

    async sendSticker(
      conversationId: string,
      tempId: string,
      stickerId: string,
      packId: string | null,
    ): Promise<void> {
      // The result isn't needed: on failure deliver has already seen to the bubble, and nothing
      // follows a success.
      await deliver({
        conversationId,
        tempId,
        isKept: true,
        submit: (context) =>
          wechat.sendStickerMessage(
            conversationId,
            stickerId,
            packId,
            context,
            tempId,
            unsent.holdOptions(tempId),
          ),
      })
    },

    /** Without an address the photo consists of its description. */
    async sendPhoto({ conversationId, tempId, body, metadata }: Written, imageUrl?: string): Promise<void> {
      await deliver({
        conversationId,
        tempId,
        metadata,
        isKept: true,
        submit: (context) =>
          wechat.sendImageMessage(
            conversationId,
            body,
            imageUrl,
            context,
            tempId,
            unsent.holdOptions(tempId),
          ),
      })
    },

    // The context may be the one taken when the user spoke. Without it deliver falls back to the
    // room's present one, provided the room still shows this conversation.
    sendVoice(
      { conversationId, tempId, body }: Written,
      seconds: number | undefined,
      context?: ChatSendContext | null,
    ): Promise<Delivered> {
      return deliver({
        conversationId,
        tempId,
        context,
        isKept: true,
        // Takes the given context and not the parameter above, which may be empty and lacks what
        // deliver has worked out since.
        submit: (given) =>
          wechat.sendVoiceMessage(conversationId, body, given, tempId, seconds, unsent.holdOptions(tempId)),
      })
    },
  }
}

export type MessageSends = ReturnType<typeof useMessageSends>
