/*
 * Starts couple photo jobs, reads one by its id and lists the finished ones, all under one path.
 * Requests go through call, which turns an answer that isn't ok into a thrown error. Answers
 * arrive as loose dictionaries and are read field by field, so callers get the declared shape even
 * when the server leaves something out.
 */
import type { HistoryCursor, HistoryPage, ShotMeta } from '@/pose/composer/mount-types'
import { callApi, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import { fieldsOf, listOf, numberOf, oneOf, textOf, type Dictionary } from '@/platform/read-values'

export interface CoupleSelfieJob {
  jobId: string
  status: 'processing' | 'succeeded' | 'failed'
  /** The server's code for why the job failed. */
  error: string
  imageUrl: string
  resultObjectKey: string
  createdAt: string
}

/** Whom the photo shows, and where it was asked for. */
export interface CouplePlace {
  maskCharacterId: string
  peerCharacterId: string
  conversationLocalId: string
}

const JOBS = '/v1/couple-selfie/jobs'

/** The same scene always gives the same job, so asking again after a lost answer costs nothing. */
export async function createCoupleSelfieJob(
  sceneObjectKey: string,
  place: CouplePlace,
  meta: ShotMeta | null,
  signal: AbortSignal,
): Promise<string> {
  const body = { sceneObjectKey, ...place, ...describeShot(meta), prompt: '' }
  return textOf((await call(JOBS, { method: 'POST', body, signal })).jobId)
}

/**
 * Gives every field a value even without meta: the view is then 'orbit', eyeView is empty and
 * night is false.
 */
function describeShot(meta: ShotMeta | null) {
  const given: Partial<ShotMeta> = meta ?? {}
  return {
    view: given.view === 'selfie' ? 'selfie' : 'orbit',
    eyeView: oneOf(['A', 'B'], given.eyeView) ?? '',
    colorA: textOf(given.colorA),
    colorB: textOf(given.colorB),
    heightA: numberOf(given.heightA),
    heightB: numberOf(given.heightB),
    poseLabel: textOf(given.poseLabel),
    handNote: textOf(given.handNote),
    night: given.night === true,
  }
}

export async function getCoupleSelfieJob(jobId: string, signal: AbortSignal): Promise<CoupleSelfieJob> {
  const job = readJob(await call(`${JOBS}/${encodeURIComponent(jobId)}`, { signal }))
  // An answer may leave out its id; the one asked for stands in, so the caller can rely on jobId.
  return { ...job, jobId: job.jobId || jobId }
}

/** Finished photos, newest first. */
export async function listCoupleSelfieJobs(cursor: HistoryCursor | null): Promise<HistoryPage> {
  // A cursor counts only with both its parts; otherwise the first page is asked for.
  const query = cursor?.createdAt && cursor.id ? { ...cursor } : undefined
  const { items, nextCreatedAt, nextId } = await call(JOBS, { query })
  return {
    photos: listOf(items).flatMap((item) => {
      // An item without an id or a picture address is dropped, so a page can hold fewer photos
      // than the server sent.
      const { jobId: id, imageUrl, resultObjectKey: objectKey, createdAt } = readJob(fieldsOf(item))
      const thumbUrl = textOf(fieldsOf(item).thumbUrl)
      return id && imageUrl ? [{ id, imageUrl, objectKey, createdAt, thumbUrl }] : []
    }),
    nextCreatedAt: textOf(nextCreatedAt),
    nextId: textOf(nextId),
  }
}

/**
 * A status other than the two final ones reads as 'processing', so 'thinking' keeps a waiting
 * caller asking instead of failing it.
 */
function readJob(fields: Dictionary): CoupleSelfieJob {
  return {
    jobId: textOf(fields.jobId),
    status: oneOf(['succeeded', 'failed'], fields.status) ?? 'processing',
    error: textOf(fields.error),
    imageUrl: textOf(fields.imageUrl),
    resultObjectKey: textOf(fields.resultObjectKey),
    createdAt: textOf(fields.createdAt),
  }
}

async function call(path: string, options: ApiCall): Promise<Dictionary> {
  const answer = await callApi(path, options)
  if (!answer.ok) throw failureOf(answer)
  return answer.fields
}

/**
 * The message is the server's error code when it sends one, and the status travels along on the
 * error.
 */
const failureOf = ({ fields, status }: ApiAnswer) =>
  Object.assign(new Error(textOf(fields.error) || 'couple_selfie_failed'), { status })
