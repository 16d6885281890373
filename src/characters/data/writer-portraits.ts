/*
 * Turns raw answers about portrait lenses and portrait jobs into typed values. Lenses are read
 * leniently: what can't be used is left out and the rest is still shown. Jobs are read strictly,
 * and an unreadable one raises an error. For a creation request, known refusals get an error class
 * of their own, so a caller can tell them from failures whose outcome is unknown.
 */
import { isDictionary, isWholeNumber, listOf, textOf, trimmedText } from '@/platform/read-values'
import { refusalOf, type JsonAnswer } from './characters-http'
import { readLensTrait, readUserImageLens, type ImageLensTrait, type UserImageLens } from './image-lenses'

export interface WriterPortraitLens {
  id: string
  displayName: string
  description: string
  portraitCaption: string
  sampleImageUrl: string
  batteryAmount: number
  isDefault: boolean
  portraitOnly: boolean
}

export interface WriterPortraitLenses {
  lenses: WriterPortraitLens[]
  userLenses: UserImageLens[]
  traits: ImageLensTrait[]
}

/**
 * Both the source of the status type and the list that incoming values are checked against, so the
 * two can't drift apart.
 */
const JOB_STATUSES = ['processing', 'succeeded', 'failed'] as const

/** A portrait made from a written appearance. */
export interface WriterPortraitJob {
  id: string
  status: (typeof JOB_STATUSES)[number]
  lensName: string
  appearanceText: string
  resultUrl: string
  resultObjectKey: string
  errorCode: string
  createdAt: string
}

export interface WriterPortraitRequest {
  appearance: string
  lensId: string
  lensKind: 'official' | 'user'
}

/** No job was made; any other failure leaves that open. */
export class WriterPortraitCreateRejectedError extends Error {
  /**
   * The code doubles as the message, so a handler that reads only the message still gets it.
   */
  constructor(readonly code: string) {
    super(code)
    this.name = 'WriterPortraitCreateRejectedError'
  }
}

/**
 * Status and code have to match as a pair: unauthorized counts with 401 but not with 400.
 */
const REFUSALS: Record<number, readonly string[]> = {
  400: ['appearance_required', 'appearance_too_long', 'invalid_image_lens'],
  401: ['unauthorized'],
  503: ['database_unavailable'],
}

/**
 * A bad entry has a different reach in each list. Lenses and user lenses are read one by one and
 * lose only that entry; traits are read in a single attempt, so one that throws empties their
 * list.
 */
export function readWriterPortraitLenses(answer: Record<string, unknown>): WriterPortraitLenses {
  return {
    lenses: listOf(answer.lenses).flatMap(readLens),
    userLenses: listOf(answer.userLenses).flatMap((raw) => orNothing(() => [readUserImageLens(raw)])),
    traits: orNothing(() => listOf(answer.traits).map(readLensTrait)),
  }
}

export function readCreatedPortraitJob(answer: JsonAnswer): WriterPortraitJob {
  // An ok answer without a readable job throws writer_portrait_failed, which isn't the rejected
  // error, so it doesn't claim that no job was made.
  if (answer.ok) return requiredJob(answer.body.job)
  const code = textOf(answer.body.error)
  if (REFUSALS[answer.status]?.includes(code)) throw new WriterPortraitCreateRejectedError(code)
  throw refusalOf(answer, 'code-first')
}

export function requiredJob(raw: unknown): WriterPortraitJob {
  const job = readPortraitJob(raw)
  if (!job) throw new Error('writer_portrait_failed')
  return job
}

export function readPortraitJobs(raw: unknown): WriterPortraitJob[] {
  // A value that isn't an array becomes one null, so it fails by the same check as an unreadable
  // job. An empty array passes and gives no jobs.
  const jobs = Array.isArray(raw) ? raw.map(readPortraitJob) : [null]
  if (!jobs.every((job) => job !== null)) throw new Error('invalid_writer_portrait_jobs_response')
  return jobs
}

function readPortraitJob(raw: unknown): WriterPortraitJob | null {
  if (!isDictionary(raw)) return null
  const id = trimmedText(raw.id)
  // Found in the list instead of cast, so an unknown status gives undefined and the job is
  // refused. Id and status are the only fields a job can't do without.
  const status = JOB_STATUSES.find((each) => each === raw.status)
  if (!id || !status) return null
  return {
    id,
    status,
    lensName: trimmedText(raw.lensName),
    appearanceText: textOf(raw.appearanceText),
    resultUrl: textOf(raw.resultUrl),
    resultObjectKey: textOf(raw.resultObjectKey),
    errorCode: textOf(raw.errorCode),
    createdAt: textOf(raw.createdAt),
  }
}

/**
 * Returns none or one in an array, so that flatMap drops the unusable lenses without a separate
 * filter.
 */
function readLens(raw: unknown): WriterPortraitLens[] {
  if (!isDictionary(raw)) return []
  const id = trimmedText(raw.id)
  const displayName = trimmedText(raw.displayName)
  if (!id || !displayName) return []
  // Numeric text is accepted, so '12' becomes 12; a missing amount gives NaN and ends as 0, as
  // does 2.5.
  const amount = Number(raw.batteryAmount)
  return [
    {
      id,
      displayName,
      description: textOf(raw.description),
      portraitCaption: textOf(raw.portraitCaption),
      sampleImageUrl: textOf(raw.sampleImageUrl),
      batteryAmount: isWholeNumber(amount) ? amount : 0,
      isDefault: raw.isDefault === true,
      portraitOnly: raw.portraitOnly === true,
    },
  ]
}

function orNothing<T>(read: () => T[]): T[] {
  try {
    return read()
  } catch {
    return [] // here a malformed entry is only left out
  }
}
