import type { BubbleCharacter } from './bubble-blocks'
import type { MessageRow } from './stored-bubble'
import { isVoiceCallTipMessage, pickLaterCallTip, voiceCallIdOfMessage } from './voice-call-tips'

export interface CallTipRows {
  key: string
  /** Where the call stands in the chat. */
  first: MessageRow
  /** The most advanced copy, which is shown. */
  latest: MessageRow
}

/** Every call of the chat once, by the row of its first tip. */
export function callTipRows(rows: readonly MessageRow[]): Map<MessageRow, CallTipRows> {
  const calls = new Map<string, CallTipRows>()
  for (const row of rows) {
    if (!isVoiceCallTipMessage(row.message)) continue
    const key = voiceCallIdOfMessage(row.message) ?? `anon:${row.id}`
    const call = calls.get(key)
    if (!call) calls.set(key, { key, first: row, latest: row })
    else if (pickLaterCallTip(call.latest.message, row.message) === row.message) call.latest = row
  }
  return new Map([...calls.values()].map((call) => [call.first, call]))
}

/** The name and avatar that the character's last message carried. */
export function lastSeenIdentity(
  rows: readonly MessageRow[],
  characterId: string | null,
): Partial<BubbleCharacter> {
  const last = rows.findLast(
    ({ message }) =>
      characterId !== null &&
      message.senderCharacterId === characterId &&
      Boolean(message.senderDisplayName || message.senderAvatarUrl),
  )?.message
  return { displayName: last?.senderDisplayName, avatarUrl: last?.senderAvatarUrl }
}
