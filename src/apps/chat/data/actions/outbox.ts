/*
 * Sends saved unsent messages again when the signed-in user and the owning account are both known.
 * A store subscription watches for a change of that pair and then starts a resend for each message
 * saved for it. Each goes through the send function of its kind; an answer removes the saved
 * entry, while a failure leaves it or marks it refused.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import { callOutcome } from '@/platform/call-outcome'
import { trimmedText } from '@/platform/read-values'
import { withMentionScope } from '../rules/mention-scope'
import type { ChatContext } from './context'
import { confirmSentMessage } from './confirming'
import {
  resendHeldOutgoing,
  sendImageMessage,
  sendQuoteMessage,
  sendStickerMessage,
  sendTextMessage,
  sendVoiceMessage,
  type HoldOptions,
} from './sending'
import {
  removeUnsentMessage,
  saveUnsentMessage,
  unsentMessagesOf,
  type UnsentChatMessage,
} from '../unsent-messages'

/**
 * What was written before the page was closed, and never answered, goes out as soon as its writer is back. The
 * id is the one of the first try, so it arrives once.
 */
export function startOutbox(chat: ChatContext): void {
  let writer = ''
  chat.store.subscribe(({ conversationsVirtualAccountId }) => {
    const account = conversationsVirtualAccountId?.trim() ?? ''
    const { userId } = chat.signal
    const now = userId && account ? `${userId}:${account}` : ''
    // The subscriber also runs on store updates that have nothing to do with the account.
    // Comparing the key, such as `u:va`, lets one round start per change of writer; losing the
    // account resets it, so coming back counts as a new change.
    if (now === writer) return
    writer = now
    if (!now) return
    // Not awaited, so one message without an answer doesn't hold up the others.
    for (const message of unsentMessagesOf(userId, account)) void sendAgain(chat, message)
  })
}

async function sendAgain(chat: ChatContext, message: UnsentChatMessage): Promise<void> {
  const { userId, clientEventId, conversationLocalId } = message
  // The first try still waits for its answer.
  if (resendHeldOutgoing(chat, clientEventId)) return
  // Writes the entry again as no longer fresh, with its id and content unchanged.
  const onStillWaiting = () => saveUnsentMessage({ ...message, isFresh: false })
  try {
    const { messageId } = await submitUnsent(chat, message, { holdUntilAck: true, onStillWaiting })
    // The entry goes as soon as the answer is there, before the sent message is confirmed, so a
    // slow confirmation doesn't leave it due for another round.
    removeUnsentMessage(userId, clientEventId)
    await confirmSentMessage(chat, conversationLocalId, clientEventId, messageId)
  } catch (error) {
    const refusal = error instanceof Error ? error.message : ''
    // Only a refusal is written down, with its reason. Other errors, such as a closed connection,
    // leave the entry for the writer's next return.
    if (callOutcome(error) === 'refused') saveUnsentMessage({ ...message, isFresh: false, refusal })
    else console.debug('[cw-wechat] an unsent message waits on', error)
  }
}

function submitUnsent(
  chat: ChatContext,
  { conversationLocalId, clientEventId, messageKind, body, metadata, context }: UnsentChatMessage,
  options: HoldOptions,
): Promise<SignalAck> {
  const to = withMentionScope(context ?? null, metadata)
  const textOf = (key: string) => trimmedText(metadata?.[key])
  const quotedId = textOf('quotedMessageId')
  const sticker = [textOf('stickerId'), textOf('stickerPackId')] as const
  const rest = [to, clientEventId, options] as const
  if (messageKind === 'sticker') return sendStickerMessage(chat, conversationLocalId, ...sticker, ...rest)
  if (messageKind === 'quote') return sendQuoteMessage(chat, conversationLocalId, body, quotedId, ...rest)
  if (messageKind === 'image') {
    return sendImageMessage(chat, conversationLocalId, body, textOf('imageUrl'), ...rest)
  }
  if (messageKind === 'voice') {
    // A missing, unreadable or zero duration becomes undefined: `'3'` gives 3, while 0 and NaN
    // fall through.
    const seconds = Number(metadata?.displayDuration) || undefined
    // Takes the seconds between id and options, so the shared `rest` doesn't fit here.
    return sendVoiceMessage(chat, conversationLocalId, body, to, clientEventId, seconds, options)
  }
  // Text is also the fallback for a kind not named above.
  return sendTextMessage(chat, conversationLocalId, body, ...rest)
}
