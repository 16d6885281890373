/*
 * Carries out a change of who takes part in the running meeting. The request is checked against
 * the state in the store, registered with the generation tracker, shown optimistically and then
 * sent. The epoch that the tracker hands out ties the later confirmation or clearing to this
 * request and no other. If the signal fails, the optimistic row and the waiting state are taken
 * back and the error goes on to the caller.
 */
import { codedError } from '@/core/gateway/coded-error'
import type { SignalAck } from '@/core/gateway/signal-types'
import { newClientId } from '@/platform/client-ids'
import type { GenerationWatch } from './generation-status'
import {
  emptyGeneration,
  messageOf,
  requireSession,
  runningGeneration,
  submitMeetSignal,
  type MeetContext,
} from './meet-context'
import { confirmOptimisticMeetRow, optimisticMeetNarrationRow } from './meet-rows'
import type { MeetState } from './meet-state'
import type { PendingGenerations } from './pending-generation'

export interface ParticipantNames {
  /** Of those who come, in the order in which they do. */
  joinedNames?: string[]
  nameById?: Record<string, string>
}

/** Who is there. */
export function participantActions(
  context: MeetContext,
  generations: PendingGenerations,
  { refreshGenerationStatusSilently }: GenerationWatch,
) {
  const { store } = context

  function requireIdle({ status, waitingForNpc, currentGeneration }: MeetState): void {
    if (status !== 'active') throw new Error('session not active')
    const { status: writing, reason } = currentGeneration
    // Something that nearly happened holds nobody up.
    const isAtRest = writing === null || (writing === 'failed' && reason === 'plot_event')
    // The action below sets waitingForNpc itself, so a second change made while the first is under
    // way ends here.
    if (waitingForNpc || !isAtRest) {
      throw codedError('jianmian_generation_in_progress', '角色正在行动，请稍后再改见面的人')
    }
  }

  async function submitChangeParticipants(
    characterIds: string[],
    { joinedNames = [], nameById = {} }: ParticipantNames = {},
    clientEventId = newClientId(),
  ): Promise<SignalAck> {
    const sessionId = requireSession(context)
    const state = store.getState()
    requireIdle(state)
    const present = state.characterIds
    // Blank ids fall out and repeated ones collapse into the first, which keeps the order asked
    // for.
    const next = [...new Set(characterIds.filter((id) => id.trim()))]
    if (!next.length) throw new Error('characterIds required')
    const joined = next.filter((id) => !present.includes(id))
    const hasLeavers = present.some((id) => !next.includes(id))
    // The two lists are compared as sets: with a and b present, asking for b and a yields neither
    // joiners nor leavers and throws.
    if (!joined.length && !hasLeavers) throw new Error('participant list unchanged')

    const names = joinedNames.map((name) => name.trim()).filter(Boolean)
    // An id missing from a list has index -1, which reads undefined and lets the next source
    // speak. With a present and b joining, b takes nameById's entry, or else names[0].
    const nameOf = (id: string): string =>
      state.currentParticipantNames[present.indexOf(id)] || nameById[id] || names[joined.indexOf(id)] || ''
    const greeting =
      !hasLeavers && names.length
        ? optimisticMeetNarrationRow(`${names.join('、')}加入了这场见面。`, clientEventId)
        : null
    // Registered before the store changes and the signal leaves, so that a report arriving
    // meanwhile meets a pending entry in its submitting phase.
    const epoch = generations.beginPendingLocalGeneration(sessionId, 'participants', clientEventId, {
      mixed: joined.length > 0 && hasLeavers,
      nextCharacterIds: next,
      nextParticipantNames: next.map(nameOf),
      optimisticRenderKey: greeting?.renderKey,
    })
    store.update({
      ...(greeting && { messages: [...state.messages, greeting] }),
      waitingForNpc: true,
      currentGeneration: runningGeneration(),
      lastError: null,
    })
    try {
      const payload = { sessionId, characterIds: next }
      const ack = await submitMeetSignal(context, 'change_participants', payload, clientEventId)
      const { messageId, messageRound, characterIds: confirmedIds, participantNames } = ack
      const { sessionId: shown, messages } = store.getState()
      // The user may have moved to another session while the signal was under way; its rows and
      // roster must stay untouched.
      if (shown === sessionId) {
        store.update({
          // Whoever leaves is there until the farewell is told.
          ...(!hasLeavers && confirmedIds && { characterIds: confirmedIds }),
          ...(!hasLeavers &&
            confirmedIds &&
            participantNames && { currentParticipantNames: participantNames }),
          ...(greeting &&
            messageId && {
              messages: confirmOptimisticMeetRow(messages, greeting.renderKey, messageId, messageRound),
            }),
        })
      }
      generations.confirmPendingParticipants(sessionId, epoch, ack.factId ?? null, messageRound ?? null)
      refreshGenerationStatusSilently().catch(() => undefined) // polls go on asking
      return ack
    } catch (error) {
      generations.clearPendingLocalGeneration(sessionId, epoch)
      const { sessionId: shown, messages } = store.getState()
      if (shown === sessionId) {
        // Nothing running is lost by emptying the generation, since requireIdle let through only
        // an absent one or a failed plot event.
        store.update({
          messages: messages.filter((row) => row.renderKey !== greeting?.renderKey),
          waitingForNpc: false,
          currentGeneration: emptyGeneration(),
          lastError: messageOf(error),
        })
      }
      throw error
    }
  }

  return { submitChangeParticipants }
}
