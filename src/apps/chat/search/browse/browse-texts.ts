/*
 * Words the voice and trade rows of the message browser from a message's metadata. Both functions
 * just compute: one gives a length or a fallback text, the other joins card appearance, status and
 * note into one row.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatMessage } from '../../data/rules/chat-message'
import { isVoiceMemoMessage } from '../../data/rules/voice-memo'
import {
  walletCardAppearance,
  walletNoteDisplay,
  walletStatusLabel,
  type WalletKind,
} from '../../data/rules/wallet-cards'

const LONGEST_VOICE_S = 60

export function voiceSubtitle(message: ChatMessage): string {
  // A missing duration becomes NaN, which is not above zero, so it takes the fallback texts below.
  const seconds = Number(message.metadata?.displayDuration)
  // The length is kept within 1 to 60: 0.4 rounds to 0 and is raised to 1, 75 is cut to 60.
  if (seconds > 0) return `${Math.min(LONGEST_VOICE_S, Math.max(1, Math.round(seconds)))}秒`
  return isVoiceMemoMessage(message) ? '留了一段声音' : '语音消息'
}

/** What a red packet's or transfer's row shows beside its amount. */
export function tradeRow(message: ChatMessage, viewerCharacterId: string) {
  const kind: WalletKind = message.messageKind === 'transfer' ? 'transfer' : 'red_packet'
  const status = trimmedText(message.metadata?.walletStatus)
  // An empty viewer id must not match an empty sender id and pass for the sender.
  const sentByCurrentViewer = viewerCharacterId !== '' && viewerCharacterId === message.senderCharacterId
  const note = walletNoteDisplay({
    noteText: trimmedText(message.metadata?.walletText),
    displayText: message.walletNoteDisplayText,
    displayTextStatus: message.walletNoteDisplayStatus,
  })
  return {
    kind,
    ...walletCardAppearance({ kind, status }),
    statusText: walletStatusLabel({ kind, status, sentByCurrentViewer }),
    note: note.pending ? '...' : note.text,
  }
}
