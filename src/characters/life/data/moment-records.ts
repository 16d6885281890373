/*
 * Turns loose server values into moments and records whose required fields have the declared
 * types. Normalizers read anything but an object as an empty one, so broken data gives defaults
 * instead of an exception. Moments and records share `normalizeParts`, which hands the record id
 * down to photo and audio. Raw fields are spread first and checked ones after them: extra fields
 * survive, and that order keeps raw values from replacing checked ones.
 */
import { isDictionary, textOf, trimmedText } from '@/platform/read-values'

type Json = Record<string, unknown>

/**
 * Both the type and the runtime check come from this list, so a new status is added here once.
 */
const STATUSES = ['idle', 'processing', 'completed', 'failed', 'blocked'] as const
export type MomentStatus = (typeof STATUSES)[number]
export type MomentTextStatus = Exclude<MomentStatus, 'blocked'>

/** A text that the server writes on request. */
export interface MomentText {
  status: MomentTextStatus
  text: string
}

export interface MomentPhoto {
  recordId: string
  status: MomentStatus
  imageUrl: string
  objectKey: string
  errorCode: string
}

/** The inner monologue, spoken. */
export interface MomentAudio {
  recordId: string
  status: MomentStatus
  audioUrl: string
  objectKey: string
  errorCode: string
  durationMs: number
}

interface MomentParts {
  innerVoice: string
  /** Goes before `innerVoice` once it is complete. */
  innerVoiceDisplay: MomentText
  innerVoiceZh: MomentText
  momentPhoto: MomentPhoto
  innerVoiceAudio: MomentAudio
}

/** What a character is doing right now. */
export interface CharacterMoment extends MomentParts {
  currentRecordId: string | null
  currentRecordCreatedAt: string | null
  todayOutfit: string
  currentThought: string
  canRequestInnerVoiceZh: boolean
  displayName?: string
  updatedAt?: string
}

/**
 * Null marks a text the record doesn't have, where a current moment holds an empty string.
 */
export interface MomentRecord extends MomentParts {
  recordId: string
  todayOutfit: string | null
  currentThought: string | null
  createdAt?: string
  isUnread?: boolean
  readAt?: string | null
}

const fieldsOf = (value: unknown): Json => (isDictionary(value) ? value : {})

export function normalizeMomentStatus(value: unknown): MomentStatus {
  const status = trimmedText(value)
  // Anything not in the list, even a known word in other letter case, becomes 'idle'.
  return STATUSES.find((each) => each === status) ?? 'idle'
}

export function normalizeMomentTextStatus(value: unknown): MomentTextStatus {
  const status = normalizeMomentStatus(value)
  // A text has no blocked state, so it reads as one not yet requested.
  return status === 'blocked' ? 'idle' : status
}

export function normalizeMomentText(value: unknown): MomentText {
  const raw = fieldsOf(value)
  return { ...raw, status: normalizeMomentTextStatus(raw.status), text: textOf(raw.text) }
}

/**
 * An id in the data wins over the one passed in, unless it is blank.
 */
function normalizeMedia(raw: Json, recordId: string) {
  return {
    ...raw,
    recordId: trimmedText(raw.recordId) || recordId,
    status: normalizeMomentStatus(raw.status),
    objectKey: textOf(raw.objectKey),
    errorCode: textOf(raw.errorCode),
  }
}

/** `recordId` is the record that was asked for, where the answer names none. */
export function normalizeMomentPhoto(value: unknown, recordId = ''): MomentPhoto {
  const raw = fieldsOf(value)
  return { ...normalizeMedia(raw, recordId), imageUrl: textOf(raw.imageUrl) }
}

export function normalizeMomentAudio(value: unknown, recordId = ''): MomentAudio {
  const raw = fieldsOf(value)
  // Only real numbers count, so the text '12' gives 0. Truncating leaves NaN and Infinity as they
  // are, which is why the result is checked again below; 1234.9 becomes 1234 and -5 becomes 0.
  const duration = typeof raw.durationMs === 'number' ? Math.trunc(raw.durationMs) : 0
  return {
    ...normalizeMedia(raw, recordId),
    audioUrl: textOf(raw.audioUrl),
    durationMs: Number.isFinite(duration) ? Math.max(0, duration) : 0,
  }
}

function normalizeParts(raw: Json, recordId: string): MomentParts {
  return {
    innerVoice: textOf(raw.innerVoice),
    innerVoiceDisplay: normalizeMomentText(raw.innerVoiceDisplay),
    innerVoiceZh: normalizeMomentText(raw.innerVoiceZh),
    momentPhoto: normalizeMomentPhoto(raw.momentPhoto, recordId),
    innerVoiceAudio: normalizeMomentAudio(raw.innerVoiceAudio, recordId),
  }
}

export function normalizeCharacterMoment(value: unknown): CharacterMoment {
  const raw = fieldsOf(value)
  // Trimmed before the parts are built, so photo and audio inherit 'r1' from ' r1 '. Without an id
  // this is null, and the parts get an empty string.
  const currentRecordId = trimmedText(raw.currentRecordId) || null
  return {
    ...raw,
    ...normalizeParts(raw, currentRecordId ?? ''),
    currentRecordId,
    currentRecordCreatedAt: trimmedText(raw.currentRecordCreatedAt) || null,
    todayOutfit: textOf(raw.todayOutfit),
    currentThought: textOf(raw.currentThought),
    canRequestInnerVoiceZh: raw.canRequestInnerVoiceZh === true,
  }
}

/**
 * `createdAt`, `isUnread` and `readAt` come through the spread as sent, without a check.
 */
export function normalizeMomentRecord(value: unknown): MomentRecord {
  const raw = fieldsOf(value)
  const recordId = textOf(raw.recordId)
  return {
    ...raw,
    ...normalizeParts(raw, recordId),
    recordId,
    todayOutfit: firstText(raw.todayOutfit, raw.today_outfit),
    currentThought: firstText(raw.currentThought, raw.current_thought),
  }
}

/**
 * An empty string counts as found, so an empty `todayOutfit` isn't replaced by `today_outfit`.
 * Null means that none of the values is a string.
 */
const firstText = (...values: unknown[]): string | null =>
  values.find((value): value is string => typeof value === 'string') ?? null
