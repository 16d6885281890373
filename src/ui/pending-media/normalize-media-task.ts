/*
 * Rebuilds a pending task from untrusted stored data, field by field. The shared fields are
 * checked first, then the surface chooses which function reads the target. Fields the task can't
 * do without make the whole result null, while the others get a default, so an incomplete record
 * is either usable or dropped. Nothing here throws by itself on a wrong shape.
 */
import { normalizeChatSendContext } from '@/apps/chat/data/rules/normalize-send-context'
import { isDictionary, oneOf, type Dictionary } from '@/platform/read-values'
import type { ChatPhotoTarget, CirclePostTarget, PendingMediaTask } from './pending-media-task'

const STATUSES = ['summary_pending', 'summary_running', 'sending', 'failed'] as const

const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null)
const textsIn = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((each) => typeof each === 'string') : []
/**
 * NaN and the infinities count as missing too, so times can be compared and subtracted. The
 * fallback may have another type, such as null.
 */
const numberOr = <Other>(value: unknown, other: Other): number | Other =>
  typeof value === 'number' && Number.isFinite(value) ? value : other

/** Reads a task as it was stored; null for anything that could not be carried on. */
export function normalizePendingMediaTask(stored: unknown): PendingMediaTask | null {
  if (!isDictionary(stored)) return null
  const { id, surface, summaryRequestId, finalClientEventId, objectKeys, target } = stored
  const userId = textOrNull(stored.userId)?.trim()
  // One object key that isn't text refuses the whole task, but an empty list passes: a post may
  // have no pictures.
  if (
    typeof id !== 'string' ||
    !userId ||
    typeof summaryRequestId !== 'string' ||
    typeof finalClientEventId !== 'string' ||
    !Array.isArray(objectKeys) ||
    !objectKeys.every((key) => typeof key === 'string') ||
    !isDictionary(target)
  ) {
    return null
  }
  // An unknown status becomes 'summary_pending', the state in which a task begins. A missing
  // createdAt becomes the present, so such a task counts as new.
  const task = {
    id,
    userId,
    status: oneOf(STATUSES, stored.status) ?? 'summary_pending',
    summaryRequestId,
    finalClientEventId,
    jobId: textOrNull(stored.jobId),
    objectKeys,
    errorText: textOrNull(stored.errorText) ?? '',
    sendingStartedAt: numberOr(stored.sendingStartedAt, null),
    createdAt: numberOr(stored.createdAt, Date.now()),
    updatedAt: numberOr(stored.updatedAt, Date.now()),
  }
  if (surface === 'wechat') {
    const photo = chatPhotoTarget(target, objectKeys)
    // A target that can't be read is null, and the && passes that null on as the result for the
    // whole task.
    return photo && { ...task, surface, target: photo }
  }
  if (surface === 'friendcircle') {
    const post = circlePostTarget(target)
    return post && { ...task, surface, target: post }
  }
  return null
}

/**
 * Takes the task's object keys as well: a target without its own objectKey uses the first of them,
 * or an empty string if there are none.
 */
function chatPhotoTarget(target: Dictionary, [firstKey = '']: string[]): ChatPhotoTarget | null {
  const { conversationLocalId, imageUrl } = target
  if (typeof conversationLocalId !== 'string' || typeof imageUrl !== 'string') return null
  return {
    conversationLocalId,
    imageUrl,
    objectKey: textOrNull(target.objectKey) ?? firstKey,
    ctx: normalizeChatSendContext(target.ctx),
    senderCharacterId: textOrNull(target.senderCharacterId),
    senderVirtualAccountId: textOrNull(target.senderVirtualAccountId),
    senderDisplayName: textOrNull(target.senderDisplayName),
    senderAvatarUrl: textOrNull(target.senderAvatarUrl),
  }
}

function circlePostTarget(target: Dictionary): CirclePostTarget | null {
  const { body, images } = target
  if (typeof body !== 'string' || !Array.isArray(images)) return null
  // Unlike a broken body, a broken image costs only itself: of one good entry and the text
  // 'broken', the good one stays. A mime that isn't text leaves the property out altogether.
  return {
    body,
    images: images.filter(isDictionary).flatMap(({ objectKey, url, mime }) => {
      if (typeof objectKey !== 'string' || typeof url !== 'string') return []
      return [{ objectKey, url, ...(typeof mime === 'string' && { mime }) }]
    }),
    visibilityMode: oneOf(['selected', 'private'], target.visibilityMode) ?? 'public',
    selectedFriendCharacterIds: textsIn(target.selectedFriendCharacterIds),
    selectedFriendVirtualAccountIds: textsIn(target.selectedFriendVirtualAccountIds),
    authorDisplayName: textOrNull(target.authorDisplayName) ?? '朋友圈',
    authorAvatarUrl: textOrNull(target.authorAvatarUrl),
    authorCharacterId: textOrNull(target.authorCharacterId),
    authorVirtualAccountId: textOrNull(target.authorVirtualAccountId),
  }
}
