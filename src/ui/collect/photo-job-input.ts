/*
 * Turns a finished photo job into the input for a notebook entry, or refuses it when the job has
 * no id or no picture stored for its user.
 */
import { COLLECT_IMAGE_UNAVAILABLE_TEXT } from '@/apps/collect/data/collect-texts'
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import { refused, relatedCharacterRef, toIsoTimestamp } from './collect-rules'
import { ownedObjectKey } from './object-keys'

export interface CollectablePhotoJob {
  jobId: string
  userId: string
  objectKey?: string | null
  imageUrl?: string | null
  createdAt?: string | null
  peerCharacterId?: string | null
  peerName?: string | null
}

/** A picture of two that was made for the user. */
export function photoJobCollectInput(job: CollectablePhotoJob): CollectInputResult {
  const sourceRef = job.jobId.trim()
  // The key is tried first and the address second, both against the job's own user.
  const objectKey = ownedObjectKey(job.userId, job.objectKey) || ownedObjectKey(job.userId, job.imageUrl)
  if (!sourceRef || !objectKey) return refused(COLLECT_IMAGE_UNAVAILABLE_TEXT)
  const occurredAt = toIsoTimestamp(job.createdAt)
  // An unreadable time or an unusable peer costs only that detail: undefined and null spread to
  // nothing, and the picture is still collected.
  return {
    ok: true,
    input: {
      sourceAppId: 'rerazozivuriv',
      sourceKind: 'message',
      sourceRef,
      bodyText: '',
      media: [{ kind: 'image', objectKey }],
      ...(occurredAt && { occurredAt }),
      ...relatedCharacterRef(job.peerCharacterId, job.peerName),
    },
  }
}
