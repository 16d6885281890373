import { callOutcome } from '@/platform/call-outcome'
import { getCoupleSelfieJob, type CoupleSelfieJob } from './couple-selfie-api'
import { throwIfLeft, unlessLeft } from './left-page'

const LIMIT_MS = 720_000
export const PAUSE_MS = 1500

/** A job that has ended without a photo: the next try is another one. */
export class JobFailedError extends Error {}

/**
 * Asks until the photo is there. An answer that gets lost says nothing about the photo, which is being made and has
 * been paid for: only the server's no, a failed job or the time limit end the wait.
 */
export async function waitForCoupleSelfieJob(jobId: string, signal: AbortSignal): Promise<CoupleSelfieJob> {
  throwIfLeft(signal)
  const deadline = Date.now() + LIMIT_MS
  while (Date.now() < deadline) {
    const job = await unlessLeft(signal, () => askAbout(jobId, signal))
    if (job?.status === 'failed') throw new JobFailedError(job.error || 'couple_selfie_failed')
    if (job?.status === 'succeeded') {
      if (!job.imageUrl) throw new JobFailedError('couple_selfie_empty')
      return job
    }
    await abortableDelay(PAUSE_MS, signal)
  }
  throw new Error('couple_selfie_timeout')
}

async function askAbout(jobId: string, signal: AbortSignal): Promise<CoupleSelfieJob | null> {
  try {
    return await getCoupleSelfieJob(jobId, signal)
  } catch (error) {
    if (callOutcome(error) === 'refused') throw error
    return null
  }
}

export async function abortableDelay(ms: number, signal: AbortSignal): Promise<void> {
  throwIfLeft(signal)
  await new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer)
      signal.removeEventListener('abort', end)
      resolve()
    }
    const timer = setTimeout(end, ms)
    signal.addEventListener('abort', end)
  })
  throwIfLeft(signal)
}
