/*
 * Sends a failed message again under its old tempId. onRetry turns away bubbles that can't be
 * retried and takes written text through the gate. resend then restarts the bubble, lets the phone
 * resume an attempt it still holds, and otherwise picks the send function by the kind of message.
 */
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useWechat } from '@/core/root/use-wechat'
import { trimmedText } from '@/platform/read-values'
import type { TempBubble } from '../../data/rules/temp-bubble'
import { sendContextOf, type RoomConversation } from '../contracts'
import { stripMentionMetadata } from '../mentions'
import type { MessageSends, Written } from './use-message-sends'
import type { useOutgoingGate } from './use-outgoing-gate'
import type { TempBubbles } from './use-temp-bubbles'
import type { useUnsentSends } from './use-unsent-sends'

/** Texts typed in this room have no kind yet and passed the gate when they were sent. */
const GATED = ['text', 'voice', 'quote', 'image']

/** The tap on a message that didn't get through. */
export function useRetry(
  room: RoomConversation,
  bubbles: TempBubbles,
  sends: MessageSends,
  unsent: ReturnType<typeof useUnsentSends>,
  passGate: ReturnType<typeof useOutgoingGate>,
  retryRealImage: (temp: TempBubble) => void,
  resendVoice: (written: Written, seconds?: number) => void,
) {
  const wechat = useWechat()

  /** True when the phone still holds the first attempt, and takes it up again. */
  function resumeHeld({ tempId }: TempBubble, conversationId: string): boolean {
    // A resumed attempt needs no new call, so resend stops there. It is tracked anew because it is
    // on its way again.
    if (!wechat.resendHeldOutgoing(tempId)) return false
    unsent.track(tempId, conversationId, sendContextOf(room))
    return true
  }

  function resendSticker({ tempId, body, metadata }: TempBubble, conversationId: string): void {
    const stickerId = trimmedText(metadata?.stickerId)
    // A sticker needs its id, its image address and some wording, either the semantic text or the
    // body. If one is missing, the bubble fails at once without a call to the server.
    const isComplete = stickerId && metadata?.imageUrl && (trimmedText(metadata.semanticText) || body)
    if (!isComplete) return bubbles.fail(tempId, '表情发送失败')
    void sends.sendSticker(conversationId, tempId, stickerId, trimmedText(metadata.stickerPackId) || null)
  }

  function resend(temp: TempBubble): void {
    const conversationId = room.conversationId.value
    bubbles.restart(temp)
    if (resumeHeld(temp, conversationId)) return
    const { tempId, body, metadata, messageKind } = temp
    const written = { conversationId, tempId, body, metadata }
    // Voice and photos go without the mention data; texts and quotes use written and keep it.
    const plain = { ...written, metadata: stripMentionMetadata(metadata) }
    const quotedMessageId = trimmedText(metadata?.quotedMessageId)
    // The order of the cases matters at the end: a quote whose quotedMessageId is blank, and any
    // kind not named here, goes out as plain text.
    if (messageKind === 'voice') resendVoice(plain, secondsOf(temp))
    else if (messageKind === 'sticker') resendSticker(temp, conversationId)
    else if (messageKind === 'image') {
      if (metadata?.aiMediaImage) retryRealImage(temp)
      else void sends.sendPhoto(plain, trimmedText(metadata?.imageUrl) || undefined)
    } else if (messageKind === 'quote' && quotedMessageId) {
      void sends.sendQuote({ ...written, quotedMessageId })
    } else void sends.sendText(written)
  }

  return function onRetry(tempId: string): void {
    const temp = bubbles.find(tempId)
    if (room.isReadOnly.value || !room.conversationId.value) return
    // One that is on its way again was tapped twice.
    if (temp?.status !== 'failed' || temp.sendErrorCode) return
    const text = temp.body.trim()
    // Kinds outside the list, such as stickers, and messages without text go straight to resend.
    if (!text || !GATED.includes(temp.messageKind ?? '')) return resend(temp)
    const answer = passGate(text, () => resend(temp))
    if (answer === 'blocked') bubbles.fail(tempId, SEND_BLOCKED_MESSAGE)
    else if (answer === 'held') {
      // The gate now has the text and may call resend later. The closure holds the whole bubble,
      // so the kept copy and the bubble can go without losing what a later send needs.
      unsent.forget(tempId)
      bubbles.remove(tempId)
    }
  }
}

function secondsOf({ metadata }: TempBubble): number | undefined {
  const seconds = metadata?.displayDuration
  // A length of 4.5 is passed on; 0, a negative number, NaN or the string "4" counts as unknown.
  return typeof seconds === 'number' && seconds > 0 ? seconds : undefined
}
