/*
 * Finds a short line for a quoted message, trying the stored preview first, then labels for
 * certain kinds, then the body.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatMessage } from '../../data/rules/chat-message'
import { cutText } from '../../data/rules/cut-text'
import { isVoiceMemoMessage } from '../../data/rules/voice-memo'

const PREVIEW_LENGTH = 120

/** The line that stands for a message above an answer to it. */
export function quotePreviewOf(message: ChatMessage): string {
  const { body, messageKind: kind, metadata } = message
  // An answer is thus shown by the line that it quoted itself, not by its own body.
  const quoted = trimmedText(metadata?.quotedPreview)
  if (quoted) return cutText(quoted, PREVIEW_LENGTH)
  if (isVoiceMemoMessage(message)) return '[语音留言]'
  // The body of such a photo is a description, which the label keeps out of the preview.
  if (kind === 'image' && trimmedText(metadata?.imageGenerateStatus)) return '[图片]'
  // Used when the trimmed body is empty.
  const fallback = kind === 'voice' ? '[语音]' : kind === 'image' ? '[图片]' : '消息'
  return cutText(body.trim(), PREVIEW_LENGTH) || fallback
}
