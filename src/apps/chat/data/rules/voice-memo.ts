/*
 * Words the label of a voice memo and marks it as unread until its metadata carries an opening
 * time. The label functions all take the mark from voiceMemoLabelWithAlert, so the unread rule
 * sits in one place.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatMessage, ChatMessageMetadata } from './chat-message'

type Memo = Pick<ChatMessage, 'messageKind' | 'metadata'>

const LABEL = '语音留言'
const UNREAD = '[未读]'

export function isVoiceMemoMessage(message: Pick<ChatMessage, 'messageKind'>): boolean {
  return message.messageKind === 'voice_memo'
}

export function isVoiceMemoOpened(metadata: ChatMessageMetadata | null | undefined): boolean {
  return trimmedText(metadata?.openedAt) !== ''
}

export function voiceMemoLabelWithAlert(message: Memo): { alert: string | null; text: string } {
  // A message of another kind gets no mark but still gets the memo's label, so a caller with mixed
  // messages checks the kind first.
  const unread = isVoiceMemoMessage(message) && !isVoiceMemoOpened(message.metadata)
  return { alert: unread ? UNREAD : null, text: LABEL }
}

export function voiceMemoLabel(message: Memo): string {
  const { alert, text } = voiceMemoLabelWithAlert(message)
  return `${alert ?? ''}${text}`
}

/** The memo's line in the conversation list; null for other messages. */
export function voiceMemoListLabel(message: Memo): string | null {
  if (!isVoiceMemoMessage(message)) return null
  // An unread memo gives [未读][语音留言] and an opened one [语音留言].
  return `${voiceMemoLabelWithAlert(message).alert ?? ''}[${LABEL}]`
}
