import { trimmedText } from '@/platform/read-values'
import type { ChatMessageMetadata } from './chat-message'

/** A resend that has run longer than this is taken as lost. */
const RESEND_WINDOW_MS = 180_000

/** One of several copies of the same picture message that reach the client by different roads. */
export interface NpcImageCopy {
  metadata?: ChatMessageMetadata | null
}

type Copy = NpcImageCopy | null | undefined

const field = (copy: Copy, name: string) => trimmedText(copy?.metadata?.[name])
const urlOf = (copy: Copy) => field(copy, 'imageUrl')
const requestIdOf = (copy: Copy) => field(copy, 'imageResendRequestId')
const generateStatusOf = (copy: Copy) => field(copy, 'imageGenerateStatus')
const isResending = (copy: Copy) => field(copy, 'imageResendStatus') === 'processing'
const conflict = (a: string, b: string) => a !== '' && b !== '' && a !== b

export function isImageResendFresh(
  metadata: ChatMessageMetadata | null | undefined,
  now = Date.now(),
): boolean {
  if (!isResending({ metadata })) return false
  const startedAt = Date.parse(field({ metadata }, 'imageResendStartedAt'))
  return Number.isNaN(startedAt) || now - startedAt < RESEND_WINDOW_MS
}

export function isNpcImageGenerating(message: Copy): boolean {
  return generateStatusOf(message) === 'processing' && !isResending(message)
}

/**
 * Whether a resend's answer may replace the stored copy: a late or stale one never takes away a finished
 * picture or a newer resend. `before` is the copy stored when the request began.
 */
export function mayReplaceNpcImage(before: Copy, stored: Copy, incoming: Copy): boolean {
  if (!incoming) return false
  if (!stored || stored === before) return true
  if (urlOf(stored) && urlOf(stored) !== urlOf(incoming)) return false
  const settledOrRunning = ['failed', 'completed', 'blocked', 'processing'].includes(generateStatusOf(stored))
  if (!urlOf(incoming) && generateStatusOf(incoming) === 'processing' && settledOrRunning) return false
  // With an id, the stored copy belongs to another request or already shows this one.
  if (requestIdOf(stored)) return requestIdOf(incoming) === ''
  return !isResending(incoming)
}

/** The same for a resend to which the user has agreed: its running state may come in late. */
export function mayReplaceNpcImageConfirmed(before: Copy, stored: Copy, incoming: Copy): boolean {
  if (mayReplaceNpcImage(before, stored, incoming)) return true
  return (
    isResending(incoming) &&
    Boolean(stored) &&
    stored !== before &&
    !requestIdOf(stored) &&
    !conflict(urlOf(stored), urlOf(incoming))
  )
}

/** For updates that the server pushes. */
export function mayApplyMessageUpdate(stored: Copy, incoming: Copy): boolean {
  if (!incoming) return false
  return !stored || !isResending(incoming) || mayReplaceNpcImage(null, stored, incoming)
}

export function needsResendFollowUp(stored: Copy, incoming: Copy, now = Date.now()): boolean {
  return (
    isImageResendFresh(stored?.metadata, now) &&
    isImageResendFresh(incoming?.metadata, now) &&
    !conflict(requestIdOf(stored), requestIdOf(incoming))
  )
}

export function mayAcceptResendPoll(stored: Copy, fetched: Copy, now = Date.now()): boolean {
  return isResending(stored) && !isImageResendFresh(fetched?.metadata, now)
}

export function mayAcceptGeneratePoll(stored: Copy, fetched: Copy): boolean {
  return isNpcImageGenerating(stored) && Boolean(fetched) && !isNpcImageGenerating(fetched)
}
