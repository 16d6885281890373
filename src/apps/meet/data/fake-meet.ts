/*
 * Wires the real store, actions and command handler to a mocked signal and API. A test sets the
 * answers with `setPage` and `setReport`, pushes frames in with `emit` or commands with `command`,
 * and reads the outcome from the store or the mocks. Actions and command handler share one store
 * and one delete tracker, so what one notes the other sees.
 */
import { vi } from 'vitest'
import { createAppStore } from '@/core/app-store'
import type { SignalAck } from '@/core/gateway/signal-types'
import { createMeetActions } from './meet-actions'
import type { MeetApi } from './meet-api'
import { handleMeetCommand } from './meet-commands'
import { MeetDeleteTracker } from './meet-delete-tracker'
import {
  NO_MEET_GENERATION,
  readGenerationReport,
  readMessagesResponse,
  type MeetMessageDto,
} from './meet-records'
import { buildMeetRow, type MeetMessageRow } from './meet-rows'
import { MEET_INITIAL_STATE } from './meet-state'
import { createMeetStore } from './meet-store'

type Json = Record<string, unknown>

/** A line that begins with "u" is the user's, with "n" the narrator's. */
export function line(messageId: string, round: number, more: Partial<MeetMessageDto> = {}): MeetMessageDto {
  // The first letter decides: 'u1' is the user's, 'n1' the narrator's, and any other id belongs to
  // a character.
  const side = messageId.startsWith('u') ? 'user' : messageId.startsWith('n') ? 'narration' : 'character'
  const who = side === 'character' ? { characterId: 'c', characterName: '林夏' } : {}
  const nobody = { characterId: null, characterName: null, characterAvatarUrl: null }
  const text = { text: messageId, requiresLanguageGate: false }
  // The order matters: `nobody` fills in nulls, `who` replaces them for a character, and `more`
  // overrides everything before it.
  return { messageId, round, displayOrder: 0, side, ...nobody, ...who, ...text, ...more }
}

/**
 * Builds the row with the app's own function, so its defaults match; `more` then sets fields of
 * the finished row.
 */
export const row = (
  messageId: string,
  round: number,
  more: Partial<MeetMessageRow> = {},
): MeetMessageRow => ({
  ...buildMeetRow(line(messageId, round)),
  ...more,
})

/** The meet app with a server that says what a test wants it to say. */
export function fakeMeet() {
  const store = createMeetStore(createAppStore('jianmian', MEET_INITIAL_STATE))
  // Accepts whatever is sent; a test can give the mock another answer to play a refusal.
  const submit = vi.fn(async (..._sent: unknown[]): Promise<SignalAck> => ({ ok: true }))
  let page: Json = {}
  let report: Json = {}
  // The answers are read at the time of the call and pass through the app's own readers. An action
  // that needs a call not listed here would fail.
  const calls = {
    fetchMessages: vi.fn(async () => readMessagesResponse(page)),
    fetchGenerationStatus: vi.fn(async () => readGenerationReport(report)),
    fetchActiveSession: vi.fn(async (): Promise<unknown> => null),
  }
  const listeners = new Map<string, (frame: never) => void>()
  // Keeps one listener for each type; a later one replaces the earlier.
  const signal = { submit, on: (type: string, take: never) => void listeners.set(type, take) }
  const deletes = new MeetDeleteTracker()
  const actions = createMeetActions({
    signal: signal as never,
    store,
    api: calls as unknown as MeetApi,
    deletes,
  })
  const take = handleMeetCommand(store, deletes, {
    shouldAcceptSceneResponse: actions.shouldAcceptSceneResponse,
    // Joins the two halves: a scene that arrives as a command can settle the generation that the
    // actions are waiting for.
    onAfterSceneResponse: (id, round, { hasCharacter }) =>
      actions.settlePendingGenerationFromWs(id, round, hasCharacter),
  })
  // Starts inside an active session, so tests needn't create one.
  store.update({ status: 'active', sessionId: 's', characterIds: ['a'], currentParticipantNames: ['甲'] })
  return {
    store,
    actions,
    submit,
    calls,
    deletes,
    ids: () => store.getState().messages.map(({ messageId }) => messageId),
    hidden: () => store.getState().messages.flatMap((each) => (each.revealed ? [] : each.messageId)),
    setPage: (next: Json) => void (page = next),
    setReport: (next: Json) => void (report = next),
    // A type that nobody listens to is dropped silently.
    emit: (type: string, frame: Json) => listeners.get(type)?.(frame as never),
    // Adds the app's prefix, so a test passes only what follows 'jianmian.' in the command's type.
    command: (type: string, payload: Json, ticketId?: string) =>
      take({ type: 'cmd.frontend', appId: 'jianmian', commandType: `jianmian.${type}`, payload, ticketId }),
    rest: { waitingForNpc: false, currentGeneration: NO_MEET_GENERATION },
  }
}
