import { randomUUID } from 'node:crypto'
import { voiceIdOf } from '../chat/voices'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { notify } from '../engagement/notify'
import { momentIdeaFor, type MomentIdea } from '../people/moments'

export interface MomentRecord {
  recordId: string
  createdAt: string
  idea: MomentIdea
  readAt: string | null
  /** When each of these was asked for; it is done some seconds later. */
  photoAt?: number
  voiceAt?: number
  zhAt?: number
}

interface Moments {
  /** Newest first, by character. */
  records: Record<string, MomentRecord[]>
  /** Moments that are being written. */
  writing: Record<string, { source: string; since: string; ticketId: string }>
  /** Characters that wait to be asked. */
  resting: Record<string, true>
  /** The request that last asked a character for a moment. */
}

const WRITING_MS = 5000
const MAKING_MS = 6000
export const RECORD_LIMIT = 200
const SPOKEN_PER_SECOND = 3.8

export const momentsIn = (backend: Backend) =>
  backend.state.slice<Moments>('moments', () => ({ records: {}, writing: {}, resting: {} }))

export const recordsOf = (backend: Backend, characterId: string) =>
  (momentsIn(backend).records[characterId] ??= [])

export function beginMoment(
  backend: Backend,
  character: CharacterRecord,
  source: 'user' | 'today' | 'chat',
): void {
  const { writing } = momentsIn(backend)
  if (writing[character.id]) return
  writing[character.id] = { source, since: new Date().toISOString(), ticketId: randomUUID() }
  backend.state.changed()
  backend.later(WRITING_MS, () => finishMoment(backend, character))
}

export function finishMoment(backend: Backend, character: CharacterRecord): void {
  const { writing } = momentsIn(backend)
  const job = writing[character.id]
  if (!job || character.deletedAt) return
  delete writing[character.id]
  const records = recordsOf(backend, character.id)
  const idea = momentIdeaFor(character.manner, new Date().getHours(), records[0]?.idea.thought)
  records.unshift({ recordId: randomUUID(), createdAt: new Date().toISOString(), idea, readAt: null })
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

export function momentToWire(backend: Backend, character: CharacterRecord, record: MomentRecord) {
  const { recordId, createdAt, idea, readAt, photoAt, voiceAt, zhAt } = record
  const statusOf = (askedAt?: number) => {
    if (!askedAt) return 'idle'
    return backend.settings.instant || Date.now() - askedAt >= MAKING_MS ? 'completed' : 'processing'
  }
  const photo = `images/generate/${idea.photo}.svg`
  const voice = voiceIdOf(character)
  const seconds = Math.min(60, Math.ceil(idea.innerVoice.length / SPOKEN_PER_SECOND))
  const isSeen = statusOf(photoAt) === 'completed'
  const isSpoken = statusOf(voiceAt) === 'completed' && voice !== null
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
    innerVoiceZh: { status: statusOf(zhAt), text: statusOf(zhAt) === 'completed' ? idea.zh : '' },
    canRequestInnerVoiceZh: idea.zh !== undefined,
    momentPhoto: {
      recordId,
      status: statusOf(photoAt),
      ...(isSeen && { imageUrl: `/media/${photo}`, objectKey: photo }),
    },
    innerVoiceAudio: {
      recordId,
      status: voice ? statusOf(voiceAt) : 'idle',
      ...(isSpoken && { audioUrl: `/media/${speech}`, objectKey: speech, durationMs: seconds * 1000 }),
    },
  }
}
