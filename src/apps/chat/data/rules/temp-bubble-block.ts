/*
 * Builds the block and its single bubble for a message still on its way. Both ids derive from
 * `tempId`, with `tmp:` for the block and `temp:` for the bubble. The caller's lookup finds the
 * sender's identity and gets the name and picture kept with the message as a fallback.
 */
import {
  NOBODY,
  bubbleBlock,
  type BubbleCharacter,
  type ChatBubbleBlock,
  type ChatBubbleMessage,
} from './bubble-blocks'
import type { TempBubble } from './temp-bubble'

/** A block of its own for a message that the server hasn't confirmed. A pat shows as a system line. */
export function tempBubbleBlock(
  temp: TempBubble,
  identityOf: (senderId: string | null, fallback: BubbleCharacter) => BubbleCharacter,
): ChatBubbleBlock {
  const id = `tmp:${temp.tempId}`
  if (temp.side === 'system') {
    // The overrides must follow the spread: a failed pat then shows no failure and no sender,
    // though its pending flag stays.
    const line = { ...bubbleOf(temp), isTempFailed: false, errorText: '', senderCharacterId: null }
    return bubbleBlock(id, 'system', null, NOBODY, line)
  }
  const sender = { displayName: temp.senderDisplayName, avatarUrl: temp.senderAvatarUrl }
  return bubbleBlock(
    id,
    'user',
    temp.senderCharacterId,
    identityOf(temp.senderCharacterId, sender),
    bubbleOf(temp),
  )
}

function bubbleOf(temp: TempBubble): ChatBubbleMessage {
  // Without a side the message is the user's. A missing kind then becomes `text`, or `pat_dm` on a
  // system line.
  const side = temp.side ?? 'user'
  return {
    id: `temp:${temp.tempId}`,
    body: temp.body,
    displayTime: '',
    isTempPending: temp.status === 'pending',
    isTempFailed: temp.status === 'failed',
    tempId: temp.tempId,
    errorText: temp.errorText,
    ...(temp.sendErrorCode && { sendErrorCode: temp.sendErrorCode }),
    ...(temp.dmBlockFailureKind && { dmBlockFailureKind: temp.dmBlockFailureKind }),
    messageKind: temp.messageKind ?? (side === 'system' ? 'pat_dm' : 'text'),
    metadata: temp.metadata ?? null,
    isRevoked: false,
    revokedAt: null,
    side,
    senderCharacterId: temp.senderCharacterId,
  }
}
