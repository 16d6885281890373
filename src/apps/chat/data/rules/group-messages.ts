/*
 * Turns a conversation's messages into the blocks of bubbles that the room draws. One pass over
 * the rows, in the order given, either draws a call, adds a system line or extends the open run of
 * one sender. The helpers inside `groupMessagesIntoBubbles` share its arguments, the rows and the
 * growing list of blocks. Bubbles that have no stored copy yet follow after all stored ones.
 */
import { trimmedText } from '@/platform/read-values'
import {
  NOBODY,
  bubbleBlock,
  bubbleIdentity,
  type BubbleCharacter,
  type ChatBubbleBlock,
} from './bubble-blocks'
import { callTipRows, lastSeenIdentity, type CallTipRows } from './call-tip-rows'
import { isControlMessageKind, type ChatMessage } from './chat-message'
import { localVoicePreview, messageRow, storedBubble, type MessageRow } from './stored-bubble'
import type { TempBubble } from './temp-bubble'
import { tempBubbleBlock } from './temp-bubble-block'
import { isVoiceCallTipMessage, tipInitiatorSide } from './voice-call-tips'

/** Messages of one sender stand together while each follows the one before within this time. */
const JOIN_WINDOW_MS = 300_000

interface Run {
  /**
   * The same object already stands in the result, so a bubble pushed here shows up there.
   */
  block: ChatBubbleBlock
  /**
   * The last known time in the run, or NaN as long as none of its messages had a readable one.
   */
  lastTime: number
}

/** The blocks that the chat room shows for a conversation's messages and its unconfirmed ones. */
export function groupMessagesIntoBubbles(
  messages: readonly ChatMessage[],
  temps: readonly TempBubble[],
  revokedRowIds: ReadonlySet<string>,
  characters: ReadonlyMap<string, BubbleCharacter>,
  myCharacterId: string | null,
  formatTime: (createdAt: string | undefined) => string,
): ChatBubbleBlock[] {
  // Control messages go before the loop; inside it they could part a run without being visible.
  const rows = messages.filter((message) => !isControlMessageKind(message.messageKind)).map(messageRow)
  const calls = callTipRows(rows)
  const tempsById = new Map(temps.map((temp) => [temp.tempId, temp]))
  const blocks: ChatBubbleBlock[] = []
  let run: Run | null = null

  for (const row of rows) {
    const call = calls.get(row)
    // Calls are looked up by the row object itself, so these must be the same rows that
    // `callTipRows` received. A tip that doesn't stand for its call is skipped by the next branch
    // and leaves the open run untouched.
    if (call) blocks.push(callBlock(call))
    else if (isVoiceCallTipMessage(row.message)) continue
    else if (isSystemLine(row.message)) {
      blocks.push(bubbleBlock(`sys:${row.id}`, 'system', null, NOBODY, bubbleOf(row)))
    } else {
      // `continue` passes over the reset below, which is meant for calls and system lines:
      // whatever follows those opens a new block.
      run = joinOrOpen(run, row)
      continue
    }
    run = null
  }

  const confirmed = new Set(rows.map(({ message }) => message.clientMessageId))
  // A temporary bubble waits until it is flagged as stored or a row carries its `tempId` as
  // `clientMessageId`; otherwise the message would show twice.
  const waiting = temps.filter(({ tempId, isStored }) => !isStored && !confirmed.has(tempId))
  return [...blocks, ...waiting.map((temp) => tempBubbleBlock(temp, identityOf))]

  function joinOrOpen(open: Run | null, row: MessageRow): Run {
    const { message } = row
    // An empty sender counts as the user. If the user's character is unknown too, the sender is
    // null and the message joins no run.
    const sender = message.senderCharacterId || myCharacterId || null
    const time = message.createdAt ? Date.parse(message.createdAt) : NaN
    const preview = localVoicePreview(message, tempsById)
    const bubble = { ...bubbleOf(row), ...preview }
    // An unknown time never parts two messages.
    const inTime = !(open && time - open.lastTime > JOIN_WINDOW_MS)
    // The limit itself still joins: a gap of 300,000 ms passes, 300,001 ms parts.
    if (open && inTime && sender !== null && open.block.senderCharacterId === sender) {
      open.block.messages.push(bubble)
      // A message without a readable time leaves the last known one in force for the next
      // comparison.
      if (!Number.isNaN(time)) open.lastTime = time
      return open
    }
    const side = sender !== null && sender === myCharacterId ? 'user' : 'npc'
    const identity = identityOf(sender, {
      displayName: message.senderDisplayName,
      avatarUrl: message.senderAvatarUrl,
    })
    // With a local preview the block keeps its temporary id, so that the change to the stored
    // message doesn't replace the block that is playing.
    const id = preview ? `tmp:${message.clientMessageId}` : `blk:${row.id}`
    const block = bubbleBlock(id, side, sender, identity, bubble)
    blocks.push(block)
    return { block, lastTime: time }
  }

  function callBlock({ key, first, latest }: CallTipRows): ChatBubbleBlock {
    const side = tipInitiatorSide(latest.message)
    const caller =
      trimmedText(latest.message.metadata?.initiatorCharacterId) || (side === 'user' ? myCharacterId : null)
    // The content is that of the latest tip, the time that of the first, when the call began.
    const bubble = {
      ...bubbleOf(latest),
      displayTime: formatTime(first.message.createdAt),
      side,
      senderCharacterId: caller,
    }
    const identity = identityOf(caller, lastSeenIdentity(rows, caller))
    return bubbleBlock(`vct:${key}`, side, caller, identity, bubble)
  }

  function bubbleOf(row: MessageRow) {
    const bubble = storedBubble(row, formatTime(row.message.createdAt))
    // A recall that is still under way marks a copy of the bubble; otherwise the stored state
    // stands.
    return revokedRowIds.has(row.id) ? { ...bubble, isRevoked: true } : bubble
  }

  function identityOf(senderId: string | null, fallback: Partial<BubbleCharacter>): BubbleCharacter {
    return bubbleIdentity(characters, myCharacterId, senderId, fallback)
  }
}

function isSystemLine({ side, messageKind }: ChatMessage): boolean {
  return side === 'system' || ['pat_dm', 'pat_group', 'recall'].includes(messageKind)
}
