/*
 * Turns the server's answer to a signal into a typed ack or an error. For an ack, each known field
 * has a reader that takes an unknown value and returns a checked one or undefined, and
 * `buildAckFromMessage` keeps only what was defined. A malformed field is thus lost without
 * failing the ack. `refusalOf` reads its few text fields by itself.
 */
import { isDictionary } from '@/platform/read-values'
import type { AcceptedCharacterRefresh, SignalAck, SignalError } from './signal-types'

/**
 * `-?` makes every field but `ok` required here, so a field added to `SignalAck` doesn't compile
 * until it has a reader.
 */
type Readers = { [Field in Exclude<keyof SignalAck, 'ok'>]-?: (value: unknown) => SignalAck[Field] }

const UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i

const isText = (value: unknown): value is string => typeof value === 'string'

/**
 * Keeps the text as sent, spaces included, where `trimmed` below turns ' m ' into 'm' and a blank
 * text into undefined.
 */
const anyText = (value: unknown) => (isText(value) ? value : undefined)
const trimmed = (value: unknown) => (isText(value) && value.trim()) || undefined
/**
 * False is dropped like a missing value; `boolean` below is for fields where false is news in
 * itself.
 */
const flag = (value: unknown) => (value === true ? value : undefined)
const boolean = (value: unknown) => (typeof value === 'boolean' ? value : undefined)
/**
 * Numbers in text form and fractions are dropped, not converted or rounded.
 */
const integerFrom = (least: number) => (value: unknown) =>
  Number.isInteger(value) && (value as number) >= least ? (value as number) : undefined
const integer = integerFrom(-Infinity)
/**
 * Blank texts and other types are left out, the rest stay untrimmed; if nothing remains, the field
 * is absent, not an empty list.
 */
const texts = (value: unknown) => {
  const found = Array.isArray(value) ? value.filter((each) => isText(each) && each.trim() !== '') : []
  return found.length ? (found as string[]) : undefined
}

/**
 * The limit applies after the filter. Two valid ids and 'other' give two ids; four valid ones give
 * undefined, not the first three.
 */
function orderIds(value: unknown): string[] | undefined {
  const ids = (texts(value) ?? []).map((id) => id.trim()).filter((id) => UUID.test(id))
  return ids.length >= 1 && ids.length <= 3 ? ids : undefined
}

function acceptedRefreshes(value: unknown): AcceptedCharacterRefresh[] | undefined {
  const accepted = (Array.isArray(value) ? value : []).filter(isDictionary).flatMap((each) => {
    const key = trimmed(each.key)
    const requirementKey = trimmed(each.requirementKey)
    // `Number(null)` and `Number('')` are 0, so only a number or a text that isn't blank is
    // converted. '3' gives 3; anything that ends up as no integer drops its entry, not the whole
    // list.
    const version = typeof each.version === 'number' || trimmed(each.version) ? Number(each.version) : NaN
    return key && requirementKey && Number.isInteger(version) ? [{ key, version, requirementKey }] : []
  })
  return accepted.length ? accepted : undefined
}

const readers: Readers = {
  clientEventId: anyText,
  factId: anyText,
  storySessionId: trimmed,
  sceneRecordId: trimmed,
  roundId: trimmed,
  roundIndex: integer,
  messageRound: integer,
  deduped: flag,
  alreadyEnded: flag,
  alreadyCollected: flag,
  audienceDropped: flag,
  sensitiveBlocked: flag,
  messageId: trimmed,
  chatMessageId: trimmed,
  todoItemId: trimmed,
  letterPublicId: trimmed,
  letterTranslation: (value) => (isText(value) && value.length <= 16_000 ? value : undefined),
  replyPending: boolean,
  collected: boolean,
  narrationUrl: (value) =>
    isText(value) && /^https?:\/\//.test(value) && value.length <= 2000 ? value : undefined,
  collectionItemId: trimmed,
  collectionFolderId: trimmed,
  orderId: trimmed,
  orderIds,
  postId: trimmed,
  commentId: trimmed,
  searchId: trimmed,
  draftId: trimmed,
  completionId: trimmed,
  sessionId: trimmed,
  maskCharacterName: trimmed,
  participantNames: texts,
  characterIds: texts,
  backgroundUrl: trimmed,
  sceneNameSnapshot: trimmed,
  sceneDescriptionSnapshot: trimmed,
  sceneImageUrl: trimmed,
  cached: flag,
  pending: flag,
  suggestions: texts,
  voiceCallId: trimmed,
  utteranceId: trimmed,
  systemMessageId: trimmed,
  systemMessage: (value) => (isDictionary(value) ? value : undefined),
  connectedAt: trimmed,
  durationDeadlineAt: trimmed,
  billingHalt: flag,
  prepaidThroughMinute: integerFrom(0),
  togetherAudioMode: trimmed,
  togetherAudioUrl: trimmed,
  togetherAudioKind: trimmed,
  togetherAudioScene: trimmed,
  togetherAudioNMinutes: integerFrom(1),
  togetherAudioAction: (value) => (value === 'play' || value === 'skip' ? value : undefined),
  // Clamped, not refused: 1.7 becomes 1 and -0.5 becomes 0. Only a value that is no finite number
  // is dropped.
  togetherAudioVolume: (value) =>
    typeof value === 'number' && Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : undefined,
  characterRefreshAccepted: acceptedRefreshes,
}

/**
 * Goes by the readers' names, not the frame's, so `type`, `id` and unknown fields never reach the
 * ack.
 */
export function buildAckFromMessage(frame: Record<string, unknown>): SignalAck {
  const fields = Object.entries(readers)
    .map(([name, read]) => [name, read(frame[name])])
    .filter(([, value]) => value !== undefined)
  return { ok: true, ...Object.fromEntries(fields) }
}

/** Any other answer than an ack refuses the signal, unless the server itself has failed over it. */
export function refusalOf(frame: Record<string, unknown>): SignalError {
  const read = (field: string) => {
    const value = frame[field]
    return typeof value === 'string' ? value.trim() : ''
  }
  // Missing, blank and non-text details read as '' and are left off the error.
  const details = ['code', 'sessionId', 'voiceCallId', 'conversationLocalId']
    .map((field) => [field, read(field)] as const)
    .filter(([, value]) => value)
  // The message falls back to the code, then to a fixed text. For 'internal_error' the last
  // argument is false, which `Object.assign` ignores, so that error has no `outcome`.
  return Object.assign(
    new Error(read('message') || read('code') || 'signal_error'),
    Object.fromEntries(details),
    read('code') !== 'internal_error' && { outcome: 'refused' as const },
  )
}
