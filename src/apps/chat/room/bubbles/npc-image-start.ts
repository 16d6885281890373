import { trimmedText } from '@/platform/read-values'
import type { ChatMessageMetadata } from '../../data/rules/chat-message'

/** When the photo began to be made; none while the request is still on its way. */
export function npcImageProgressStartMs(
  metadata: ChatMessageMetadata | null | undefined,
  createdAt: string | undefined,
  pending: boolean,
): number | null {
  if (pending) return null
  const isResend = metadata?.imageResendStatus === 'processing'
  const startedAt = Date.parse(isResend ? trimmedText(metadata.imageResendStartedAt) : (createdAt ?? ''))
  return Number.isNaN(startedAt) ? null : startedAt
}
