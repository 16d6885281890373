/*
 * Writes moments for characters and follows the parts that a user asks for afterwards. A moment
 * begins as a job in `writing` and becomes a record when a timer finishes it. A part has no job:
 * asking for it stores the time and perhaps a planned failure, and `momentToWire` works out its
 * status from the clock at each reading. All of this lives in one state slice, so changes to it
 * are followed by `state.changed()`.
 */
import { randomUUID } from 'node:crypto'
import { voiceIdOf } from '../chat/voices'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { notify } from '../engagement/notify'
import { momentIdeaFor, type MomentIdea } from '../people/moments'

/** What is made of a moment when the user asks for it. */
export const MOMENT_PARTS = ['photo', 'voice', 'zh'] as const
export type MomentPart = (typeof MOMENT_PARTS)[number]

interface Failure {
  /** What is stuck never ends. */
  outcome: 'failed' | 'blocked' | 'stuck'
  errorCode: string
}

type Failures = Partial<Record<MomentPart, Failure>>

export interface MomentRecord {
  recordId: string
  createdAt: string
  idea: MomentIdea
  readAt: string | null
  /** When each of these was asked for; it is done some seconds later. */
  photoAt?: number
  voiceAt?: number
  zhAt?: number
  /** Stand until the part is asked for again. */
  failures?: Failures
}

interface Moments {
  /** Newest first, by character. */
  records: Record<string, MomentRecord[]>
  /** Moments that are being written. */
  writing: Record<string, { source: string; since: string; ticketId: string }>
  /** Characters that wait to be asked. */
  resting: Record<string, true>
  /** How the next of these ends, by user. */
  next?: Record<string, Failures>
}

const WRITING_MS = 5000
/**
 * No timer runs for this one; it is compared with the time of asking whenever a moment is read.
 */
const MAKING_MS = 6000
export const RECORD_LIMIT = 200
const SPOKEN_PER_SECOND = 3.8

export const momentsIn = (backend: Backend) =>
  backend.state.slice<Moments>('moments', () => ({ records: {}, writing: {}, resting: {} }))

/**
 * Stores the empty list for a new character, so that callers can add to the result in place.
 */
export const recordsOf = (backend: Backend, characterId: string) =>
  (momentsIn(backend).records[characterId] ??= [])

export function beginMoment(
  backend: Backend,
  character: CharacterRecord,
  source: 'user' | 'today' | 'chat',
): void {
  const { writing } = momentsIn(backend)
  // One job at a time for each character: asking again while one is being written changes nothing.
  if (writing[character.id]) return
  writing[character.id] = { source, since: new Date().toISOString(), ticketId: randomUUID() }
  backend.state.changed()
  backend.later(WRITING_MS, () => finishMoment(backend, character))
}

export function finishMoment(backend: Backend, character: CharacterRecord): void {
  const { writing } = momentsIn(backend)
  const job = writing[character.id]
  // The job is removed once it is used, so a second call for the same job adds no second record.
  if (!job || character.deletedAt) return
  delete writing[character.id]
  const records = recordsOf(backend, character.id)
  // The newest record is still at index 0 here, and its thought goes along with the request for
  // the next idea.
  const idea = momentIdeaFor(character.manner, new Date().getHours(), records[0]?.idea.thought)
  records.unshift({ recordId: randomUUID(), createdAt: new Date().toISOString(), idea, readAt: null })
  // Cuts everything from index 200 on; as the new record was put in front, the oldest one goes.
  records.splice(RECORD_LIMIT)
  backend.state.changed()
  // Who asked for it is looking already.
  if (job.source !== 'chat') return
  notify(backend, character.ownerUserId, {
    source: 'character_moment',
    category: 'moment',
    title: character.displayName,
    body: idea.thought,
    imageUrl: character.avatarUrl || null,
    target: 'character_moment',
    params: { characterId: character.id },
    thread: `moment:${character.id}`,
  })
}

/** Begins with a part, unless it is there or on its way. */
export function makePart(
  backend: Backend,
  { ownerUserId }: CharacterRecord,
  record: MomentRecord,
  part: MomentPart,
): void {
  // A recorded failure opens the way for another try; without one, a part that was asked for stays
  // as it is.
  if (record[`${part}At`] && !record.failures?.[part]) return
  const next = momentsIn(backend).next?.[ownerUserId]
  record[`${part}At`] = Date.now()
  // How the part ends is settled now, though it shows later. With no failure planned this writes
  // undefined, which clears the failure of an earlier try.
  record.failures = { ...record.failures, [part]: next?.[part] }
  // A planned failure is used up by the first part that meets it, so the next try can succeed.
  delete next?.[part]
  backend.state.changed()
}

export function momentToWire(backend: Backend, character: CharacterRecord, record: MomentRecord) {
  const { recordId, createdAt, idea, readAt, failures } = record
  const statusOf = (part: MomentPart) => {
    const askedAt = record[`${part}At`]
    if (!askedAt) return 'idle'
    const { outcome = 'completed' } = failures?.[part] ?? {}
    const isDone = backend.settings.instant || Date.now() - askedAt >= MAKING_MS
    // A part asked for at 10,000 ms is processing until 15,999 and shows its outcome from 16,000,
    // or at once with `instant`. A stuck one stays processing in both cases.
    return isDone && outcome !== 'stuck' ? outcome : 'processing'
  }
  const photo = `images/generate/${idea.photo}.svg`
  const voice = voiceIdOf(character)
  // Length is estimated from the text: 40 characters at 3.8 a second give 10.5, rounded up to 11
  // seconds. Anything beyond 228 characters stays at 60.
  const seconds = Math.min(60, Math.ceil(idea.innerVoice.length / SPOKEN_PER_SECOND))
  const isSeen = statusOf('photo') === 'completed'
  const isSpoken = statusOf('voice') === 'completed' && voice !== null
  // The voice id is encoded so that a slash in it can't split the path. The empty fallback never
  // gets out, as `isSpoken` requires a voice.
  const speech = `speech/${encodeURIComponent(voice ?? '')}/${seconds}.wav`
  return {
    recordId,
    createdAt,
    readAt,
    isUnread: readAt === null,
    todayOutfit: idea.outfit,
    currentThought: idea.thought,
    innerVoice: idea.innerVoice,
    innerVoiceDisplay: { status: 'completed', text: idea.innerVoice },
    innerVoiceZh: { status: statusOf('zh'), text: statusOf('zh') === 'completed' ? idea.zh : '' },
    canRequestInnerVoiceZh: idea.zh !== undefined,
    momentPhoto: {
      recordId,
      status: statusOf('photo'),
      errorCode: failures?.photo?.errorCode,
      ...(isSeen && { imageUrl: `/media/${photo}`, objectKey: photo }),
    },
    innerVoiceAudio: {
      recordId,
      status: voice ? statusOf('voice') : 'idle',
      errorCode: failures?.voice?.errorCode,
      ...(isSpoken && { audioUrl: `/media/${speech}`, objectKey: speech, durationMs: seconds * 1000 }),
    },
  }
}
