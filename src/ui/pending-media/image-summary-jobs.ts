/*
 * Creates and reads the server's summary jobs. Both requests go through ask(), which turns a
 * refusal into an Error and a good answer into a checked ImageSummaryJob. The error text keeps the
 * server's code, so that callers can look for it in the message. A separate helper derives from a
 * chat task who is looking at the pictures.
 */
import { callApi, type ApiAnswer } from '@/platform/call-api'
import { fieldsOf, textOf } from '@/platform/read-values'
import { uploadJsonAuthHeaders } from '../media/upload-image'
import { reportMediaStep } from './report-media-step'
import type { PendingMediaTask } from './pending-media-task'

/** The server's work of putting pictures into words. */
export interface ImageSummaryJob {
  id: string
  requestId: string
  mode: 'single' | 'stitch'
  objectKeys: string[]
  /** `pending`, `running`, `failed`; anything else is done. */
  status: string
  text: string
  errorCode: string
  errorMessage: string
  attemptCount: number
  startedAt: string | null
  createdAt: string
  updatedAt: string
}

export type LookContext =
  | { isGroup: false; peerCharacterId: string; maskCharacterId: string }
  | { isGroup: true; maskCharacterId: string; participantCharacterIds: string[] }

/**
 * Only id and status are indispensable and throw when they aren't text. The rest falls back: an
 * unknown mode becomes 'single', keys that aren't text are dropped, and an empty startedAt becomes
 * null.
 */
export function normalizeImageSummaryJob(answer: unknown): ImageSummaryJob {
  const { id, status, objectKeys, attemptCount, startedAt, ...job } = fieldsOf(answer)
  if (typeof id !== 'string' || typeof status !== 'string') {
    throw new Error('image_summary_job_invalid_response')
  }
  return {
    id,
    status,
    requestId: textOf(job.requestId),
    mode: job.mode === 'stitch' ? 'stitch' : 'single',
    objectKeys: Array.isArray(objectKeys) ? objectKeys.filter((key) => typeof key === 'string') : [],
    text: textOf(job.text),
    errorCode: textOf(job.errorCode),
    errorMessage: textOf(job.errorMessage),
    attemptCount: typeof attemptCount === 'number' ? attemptCount : 0,
    startedAt: textOf(startedAt) || null,
    createdAt: textOf(job.createdAt),
    updatedAt: textOf(job.updatedAt),
  }
}

export interface ImageSummaryRequest {
  objectKeys: string[]
  requestId: string
  /** Who looks at the pictures: people in them are then called by name. */
  lookContext?: LookContext
}

export async function createImageSummaryJob(request: ImageSummaryRequest): Promise<ImageSummaryJob> {
  const job = await ask('', 'image_summary_job_create_failed', request)
  reportMediaStep('summary_job_created', {
    jobId: job.id,
    mode: job.mode,
    imageCount: request.objectKeys.length,
  })
  return job
}

export function getImageSummaryJob(jobId: string): Promise<ImageSummaryJob> {
  // Encoded, so that a slash or question mark in the id can't change the path.
  return ask(`/${encodeURIComponent(jobId)}`, 'image_summary_job_get_failed')
}

/**
 * The body decides the kind of request: with one it is a POST, without one the method is left
 * undefined for callApi.
 */
async function ask(path: string, fallback: string, body?: ImageSummaryRequest): Promise<ImageSummaryJob> {
  const headers = uploadJsonAuthHeaders()
  const answer = await callApi(`/v1/media/image-summary-jobs${path}`, {
    method: body && 'POST',
    body,
    headers,
  })
  if (!answer.ok) throw new Error(refusalOf(answer, fallback))
  return normalizeImageSummaryJob(answer.json)
}

/**
 * Puts the code before the message: error 'battery_insufficient' with message 'low' gives
 * 'battery_insufficient: low'. An answer that isn't JSON is quoted with its status instead.
 */
function refusalOf({ status, text, json, fields }: ApiAnswer, fallback: string): string {
  if (json === undefined) return `${fallback}: ${status} ${text}`
  const said = textOf(fields.message) || fallback
  const code = textOf(fields.error)
  return code.trim() ? `${code}: ${said}` : said
}

export function imageSummaryLookContext(task: PendingMediaTask): LookContext | undefined {
  // Only a chat task can have a send context; for a post, or a photo stored without one, the
  // request goes out without lookContext.
  const ctx = task.surface === 'wechat' ? task.target.ctx : undefined
  if (!ctx) return undefined
  const maskCharacterId = ctx.activeMaskCharacterId
  return ctx.isGroup
    ? { isGroup: true, maskCharacterId, participantCharacterIds: ctx.participantCharacterIds }
    : { isGroup: false, peerCharacterId: ctx.peerCharacterId, maskCharacterId }
}
