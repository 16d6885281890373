import type { Backend } from '../context'
import {
  activePersonaOf,
  findByVirtualAccount,
  findCharacter,
  type CharacterRecord,
} from '../domains/characters'
import { ApiFailure, text } from '../http'
import { translateToChinese } from '../people/translator'
import { writesForeignLanguage } from '../writer'

export interface Line {
  messageId: string
  round: number
  displayOrder: number
  side: 'user' | 'character' | 'narration'
  characterId: string | null
  text: string
  zhTranslation: string | null
  voice: string | null
  voiceUrl: string | null
  createdAt: string
  /** In another language, and not ready to be read before then. */
  readyAt?: string
}

/** Lines that are being written. */
export interface Generation {
  ticketId: string
  /** The signal that asked for them; empty when something happens by itself. */
  clientEventId: string
  kind: 'opening' | 'answer' | 'join' | 'leave' | 'plot_event'
  round: number
  status: 'running' | 'failed'
  /** Who speaks, in this order. */
  speakers: string[]
  /** They come in the round after, when the others have left. */
  newcomers: string[]
  /** Lines that these replace: they are not written again. */
  replaced: string[]
  /** Told before anybody speaks. */
  tells?: string
}

export interface Place {
  sceneId: string
  name: string
  description: string
  imageObjectKey: string | null
}

export interface Meeting {
  sessionId: string
  userId: string
  personaId: string
  characterIds: string[]
  status: 'active' | 'ended'
  displayTitle: string | null
  scene: { name: string; description: string; imageUrl: string | null }
  backgroundUrl: string | null
  lines: Line[]
  generation: Generation | null
  /** The one before, for whoever asks how it ended. */
  last: Generation | null
  inspiration: { round: number; lines: string[] } | null
  createdAt: string
  /** Since when the user is somewhere else, and whether somebody has called after them since. */
  away?: { since: number; isCalled: boolean }
  /** What was said while the user was away, and not looked at yet. */
  unseen?: number
}

interface MeetSlice {
  meetings: Meeting[]
  places: Record<string, Place[]>
  /** Pictures already turned into words, by user. */
  described: Record<string, number>
}

export const meetIn = (backend: Backend): MeetSlice =>
  backend.state.slice<MeetSlice>('meet', () => ({ meetings: [], places: {}, described: {} }))

/** As whom the user meets people. */
export function viewerOf(backend: Backend, userId: string, virtualAccountId: unknown): CharacterRecord {
  const named = findByVirtualAccount(backend, text(virtualAccountId))
  const viewer = named?.ownerUserId === userId ? named : activePersonaOf(backend, userId)
  if (!viewer) throw new ApiFailure(409, 'persona_required', '先创建自己的身份吧')
  return viewer
}

/** A meeting ends with whoever was deleted. */
export function isActive(backend: Backend, { status, characterIds }: Meeting): boolean {
  return status === 'active' && characterIds.every((id) => !findCharacter(backend, id)?.deletedAt)
}

export function activeMeetingOf(backend: Backend, viewer: CharacterRecord): Meeting | null {
  return (
    meetIn(backend).meetings.find((each) => each.personaId === viewer.id && isActive(backend, each)) ?? null
  )
}

export function meetingOf(backend: Backend, userId: string, sessionId: unknown): Meeting {
  const found = meetIn(backend).meetings.find(
    (each) => each.sessionId === sessionId && each.userId === userId,
  )
  if (!found) throw new ApiFailure(404, 'jianmian_session_not_found', '这次见面已经不在了')
  return found
}

export function runningMeetingOf(backend: Backend, userId: string, sessionId: unknown): Meeting {
  const found = meetingOf(backend, userId, sessionId)
  if (!isActive(backend, found)) throw new ApiFailure(409, 'jianmian_session_ended', '这次见面已经结束了')
  return found
}

export function lineOf(
  backend: Backend,
  userId: string,
  messageId: unknown,
): { meeting: Meeting; line: Line } {
  for (const meeting of meetIn(backend).meetings) {
    const line = meeting.userId === userId && meeting.lines.find((each) => each.messageId === messageId)
    if (line) return { meeting, line }
  }
  throw new ApiFailure(404, 'jianmian_message_not_found', '这条消息已经不在了')
}

export function lineToWire(backend: Backend, line: Line): Record<string, unknown> {
  const speaker = line.characterId ? findCharacter(backend, line.characterId) : null
  const isForeign = line.side === 'character' && speaker !== null && writesForeignLanguage(speaker)
  const { voice: _voice, readyAt, ...sent } = line
  return {
    ...sent,
    characterName: speaker?.displayName ?? null,
    characterAvatarUrl: speaker?.avatarUrl ?? null,
    canRequestZhTranslation: isForeign && translateToChinese(line.text) !== null,
    requiresLanguageGate: readyAt !== undefined,
    ...(isForeign && { languageGateStatus: readyAt ? 'pending' : 'ready' }),
    ...(readyAt && { languageGateRefreshAt: readyAt }),
  }
}

const personToWire = (backend: Backend, id: string) => {
  const person = findCharacter(backend, id)
  return { characterId: id, name: person?.displayName ?? '', avatarUrl: person?.avatarUrl ?? null }
}

export function meetingToWire(backend: Backend, meeting: Meeting): Record<string, unknown> {
  const participants = meeting.characterIds.map((id) => personToWire(backend, id))
  return {
    sessionId: meeting.sessionId,
    status: isActive(backend, meeting) ? 'active' : 'ended',
    characterIds: meeting.characterIds,
    maskCharacterName: findCharacter(backend, meeting.personaId)?.displayName ?? null,
    participantNames: participants.map(({ name }) => name),
    participants,
    displayTitle: meeting.displayTitle,
    backgroundUrl: meeting.backgroundUrl,
    createdAt: meeting.createdAt,
    totalRounds: new Set(meeting.lines.filter(({ side }) => side === 'user').map(({ round }) => round)).size,
  }
}

export function sceneToWire({ scene }: Meeting): Record<string, unknown> {
  return {
    sceneNameSnapshot: scene.name,
    sceneDescriptionSnapshot: scene.description,
    sceneImageUrl: scene.imageUrl,
  }
}

export function generationToWire({ generation }: Meeting): Record<string, unknown> | null {
  if (!generation) return null
  const { status, ticketId, round, kind } = generation
  return { status, retryable: status === 'failed', generationId: ticketId, round, reason: kind }
}

/** With the last of those who were there, the memory of a meeting goes too. */
export function forgetMeetingsWith(backend: Backend, character: CharacterRecord): void {
  const slice = meetIn(backend)
  slice.meetings = slice.meetings.filter(
    ({ characterIds }) =>
      !characterIds.includes(character.id) ||
      !characterIds.every((id) => findCharacter(backend, id)?.deletedAt),
  )
  backend.state.changed()
}
