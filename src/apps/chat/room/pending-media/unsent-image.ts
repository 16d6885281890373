/*
 * Links a temporary bubble to its pending media task, and tells whether its photo can still be
 * withdrawn.
 */
import { trimmedText } from '@/platform/read-values'
import type { PendingMediaStatus } from '@/ui/pending-media/pending-media-task'
import type { ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import type { TempBubble } from '../../data/rules/temp-bubble'

type Bubble = Pick<
  ChatBubbleMessage,
  'id' | 'tempId' | 'messageKind' | 'metadata' | 'isTempPending' | 'isTempFailed'
>

/**
 * An id in the metadata wins. Without one it is built from the temporary id: 't1' gives
 * 'wechat:t1'.
 */
export const mediaTaskIdOf = ({ tempId, metadata }: Pick<TempBubble, 'tempId' | 'metadata'>): string =>
  trimmedText(metadata?.pendingMediaTaskId) || `wechat:${tempId}`

/** The temporary id of a photo that can still be taken back; null for every other message. */
export function unsentImageTempIdOf(bubble: Bubble, taskStatus?: PendingMediaStatus): string | null {
  const { id, tempId, messageKind, metadata, isTempPending, isTempFailed } = bubble
  // Pending and failed photos both qualify, but only under their temporary id, such as 'temp:t1'
  // for 't1'. A task that is being sent rules it out; an unknown status doesn't.
  const isUnsent =
    messageKind === 'image' &&
    metadata?.aiMediaImage === true &&
    (isTempPending || isTempFailed) &&
    tempId.trim() !== '' &&
    id === `temp:${tempId}` &&
    taskStatus !== 'sending'
  return isUnsent ? tempId : null
}
