/*
 * Turns a composed shot into a finished photo: upload the scene, begin a job for its key, wait for
 * the result. The latest result is kept in completed, where the history side picks it up to show
 * it ahead of the stored photos. The uploaded key is kept in open between calls, so a repeated try
 * with the same shot can join the job it began before. Once the signal fires, a running generate
 * fails and openCompleted shows nothing.
 */
import type {
  CompletedPhoto,
  GeneratePhoto,
  HistoryPhoto,
  PhotoHistorySource,
  ShotMeta,
} from '@/pose/composer/mount-types'
import { callOutcome } from '@/platform/call-outcome'
import { uploadImage } from '@/ui/media/upload-image'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { completedPhotoList } from './completed-photo'
import { createCoupleSelfieJob, listCoupleSelfieJobs, type CouplePlace } from './couple-selfie-api'
import { unlessLeft } from './left-page'
import { abortableDelay, JobFailedError, PAUSE_MS, waitForCoupleSelfieJob } from './wait-for-job'

/**
 * Counts the first attempt too: triesLeft runs 2, 1, 0, with a pause after the first two failures.
 */
const TRIES = 3

interface PhotoSourceOptions {
  place: CouplePlace
  /** Fires when the page is left. */
  signal: AbortSignal
  showPhotos(id: string, photos: readonly HistoryPhoto[]): void
}

/** Couple photos that the server makes and keeps, as the composer wants them. */
export function createPhotoSource({ place, signal, showPhotos }: PhotoSourceOptions): {
  generate: GeneratePhoto
  historySource: PhotoHistorySource
} {
  let completed: CompletedPhoto | null = null
  /** The shot whose photo nobody has seen yet: trying it again asks for the same photo, not for a second one. */
  let open: { image: Blob; objectKey: string } | null = null

  // Compares the blob by identity, so the same object skips the upload while an equal copy is
  // uploaded again.
  async function keyOf(image: Blob): Promise<string> {
    if (open?.image === image) return open.objectKey
    const file = new File([image], 'scene.png', { type: image.type || 'image/png' })
    const { objectKey } = await uploadImage(file, undefined, { signal })
    open = { image, objectKey }
    return objectKey
  }

  /** A lost answer may have begun the job: asking again tells which one it is. */
  async function beginJob(objectKey: string, meta: ShotMeta | null): Promise<string> {
    for (let triesLeft = TRIES - 1; ; triesLeft--) {
      try {
        return await unlessLeft(signal, () => createCoupleSelfieJob(objectKey, place, meta, signal))
      } catch (error) {
        // A refusal is a definite answer and isn't repeated. If the page was left, the delay below
        // throws at once.
        if (!triesLeft || callOutcome(error) === 'refused') throw error
        await abortableDelay(PAUSE_MS, signal)
      }
    }
  }

  return {
    async generate({ sceneImage, shotMeta }) {
      // Cleared first, so that a failed run doesn't leave the previous photo standing as its
      // result.
      completed = null
      try {
        const objectKey = await unlessLeft(signal, () => keyOf(sceneImage))
        const jobId = await beginJob(objectKey, shotMeta)
        const { imageUrl, resultObjectKey, createdAt } = await waitForCoupleSelfieJob(jobId, signal)
        completed = { id: jobId, imageUrl, objectKey: resultObjectKey, createdAt }
        open = null
      } catch (error) {
        // After a failed job or a refusal the same key would lead back to the same end, so the
        // next try uploads anew. A timeout or lost answers keep the key, since the job may still
        // be running.
        if (error instanceof JobFailedError || callOutcome(error) === 'refused') open = null
        throw error
      }
      return null
    },
    historySource: {
      async list({ cursor }) {
        try {
          return await listCoupleSelfieJobs(cursor)
        } catch (error) {
          if (!signal.aborted) showCwGlobalToast('合照记录没有读到')
          throw error
        }
      },
      completedPhoto: () => completed,
      open: showPhotos,
      async openCompleted() {
        // A list that can't be read becomes null, and the photo just made is then shown alone.
        const page = await listCoupleSelfieJobs(null).catch(() => null)
        const shown = completedPhotoList(completed, page?.photos ?? [])
        if (!shown || signal.aborted) return false
        showPhotos(shown.id, shown.photos)
        return true
      },
    },
  }
}
