/*
 * Sends, edits, deletes and retries lines, each as a signal for the current session. Sending,
 * deleting and retrying change the store before the server answers and roll back or reset it when
 * the signal fails; editing waits for the answer. Sends and retries also begin a pending
 * generation, and its epoch is what later confirms or clears it. Another session may be open once
 * an answer is there, so later changes to the store go through updateSession.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import { newClientId } from '@/platform/client-ids'
import type { GenerationWatch } from './generation-status'
import {
  activeSessionId,
  emptyGeneration,
  messageOf,
  requireSession,
  runningGeneration,
  submitMeetSignal,
  type MeetContext,
} from './meet-context'
import {
  confirmOptimisticMeetRow,
  isServerRow,
  optimisticMeetUserRow,
  restoreDeletedMeetRow,
  type MeetMessageRow,
} from './meet-rows'
import type { MeetState } from './meet-state'
import type { PendingGenerations } from './pending-generation'
import type { WindowRefresh } from './window-refresh'

/**
 * Waits before each look, not times since the start: the third look comes after 2000 ms of waiting
 * in all.
 */
const LOOKUPS_AFTER_MS = [0, 500, 1500]

export const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))
const ignored = (): undefined => undefined

/** What the user says and changes in a meeting. */
export function messageActions(
  context: MeetContext,
  generations: PendingGenerations,
  { refreshCurrentSessionSilently }: WindowRefresh,
  { refreshGenerationStatusSilently }: GenerationWatch,
) {
  const { store, deletes } = context

  /** Changes nothing when another session has been opened meanwhile. */
  function updateSession(sessionId: string, change: (state: MeetState) => Partial<MeetState>): void {
    const state = store.getState()
    if (state.sessionId === sessionId) store.update(change(state))
  }
  // Goes by renderKey because confirming a line changes its messageId but not this key.
  const withoutRow = (rows: MeetMessageRow[], renderKey: string): MeetMessageRow[] =>
    rows.filter((row) => row.renderKey !== renderKey)

  async function sendMessage(text: string, clientEventId = newClientId()): Promise<SignalAck> {
    const sessionId = requireSession(context)
    const words = text.trim()
    const row = optimisticMeetUserRow(words, clientEventId)
    const epoch = generations.beginPendingLocalGeneration(sessionId, 'message', clientEventId)
    // Sending again under the same client event id replaces the earlier bubble instead of adding a
    // second. The row stands last, with round -1, until it is confirmed.
    store.update({
      messages: [...withoutRow(store.getState().messages, row.renderKey), row],
      waitingForNpc: true,
      currentGeneration: runningGeneration(),
      loading: false,
    })
    // Tells whether the line reached the server, and if so settles the pending message with the id
    // and round found. The row found is already a server row in the store, so the messages need no
    // change here.
    const confirmFound = async (factId: string | null): Promise<boolean> => {
      const found = await recoverSentUserMessage(clientEventId)
      if (found) {
        generations.confirmPendingMessage(sessionId, epoch, found.messageId, factId, found.round)
      }
      return found !== null
    }
    try {
      const payload = { sessionId, text: words }
      const ack = await submitMeetSignal(context, 'user_message', payload, clientEventId, 'resilient')
      const { messageId, messageRound, factId = null } = ack
      // Without messageRound the row gets its id but keeps round -1 and a place at the end. An
      // answer that is only deduped names no line, so the line has to be looked up.
      if (messageId) {
        updateSession(sessionId, ({ messages }) => ({
          messages: confirmOptimisticMeetRow(messages, row.renderKey, messageId, messageRound),
        }))
        generations.confirmPendingMessage(sessionId, epoch, messageId, factId, messageRound ?? null)
      } else if (ack.deduped) await confirmFound(factId)
      return ack
    } catch (error) {
      // A failed request doesn't prove that the line was not stored. Looking first keeps a stored
      // line on the screen, and the caller gets a success marked deduped. Only when no look finds
      // it are the row and the pending generation removed and the error passed on.
      if (await confirmFound(null)) return { ok: true, deduped: true }
      generations.clearPendingLocalGeneration(sessionId, epoch)
      updateSession(sessionId, ({ messages }) => ({
        messages: withoutRow(messages, row.renderKey),
        waitingForNpc: false,
        currentGeneration: emptyGeneration(),
      }))
      throw error
    }
  }

  /** The server keeps a line under its client event id, so one whose answer was lost can be found again. */
  async function recoverSentUserMessage(
    clientEventId: string,
  ): Promise<{ messageId: string; round: number } | null> {
    for (const ms of LOOKUPS_AFTER_MS) {
      await pause(ms)
      // With no session open there is no window left to look in.
      if (!activeSessionId(context)) return null
      await refreshCurrentSessionSilently().catch(ignored) // the next look may reach the server
      // The optimistic row carries the same id, so the id alone proves nothing: only a round of 0
      // or more shows that the server has the line.
      const found = store
        .getState()
        .messages.find((row) => row.messageId === clientEventId && isServerRow(row))
      if (found) return { messageId: found.messageId, round: found.round }
    }
    return null
  }

  async function editMessage(messageId: string, text: string, clientEventId?: string): Promise<SignalAck> {
    const sessionId = requireSession(context)
    // Checked before anything is sent; text of spaces alone counts as missing.
    if (!messageId || !text.trim()) throw new Error('messageId and text required')
    const payload = { action: 'edit', sessionId, messageId, text: text.trim() }
    const ack = await submitMeetSignal(context, 'message_action', payload, clientEventId)
    await refreshCurrentSessionSilently().catch(ignored) // it is changed; the screen follows later
    return ack
  }

  async function deleteMessage(messageId: string, clientEventId?: string): Promise<SignalAck> {
    const { sessionId, messages: before } = store.getState()
    if (!sessionId) throw new Error('no current session')
    if (!messageId) throw new Error('messageId required')
    // Marked before the row goes, and until the refresh has settled, whether it worked or not. The
    // caller gets the answer without waiting for that refresh.
    deletes.begin(sessionId, messageId)
    store.update({ messages: before.filter((row) => row.messageId !== messageId) })
    try {
      const payload = { action: 'delete', sessionId, messageId }
      const ack = await submitMeetSignal(context, 'message_action', payload, clientEventId)
      refreshCurrentSessionSilently()
        .catch(ignored)
        .finally(() => deletes.end(messageId, sessionId))
      return ack
    } catch (error) {
      deletes.end(messageId, sessionId)
      // Works on the present messages and takes only the row's place from the old list; bringing
      // that list back whole would lose lines that came while the request ran.
      updateSession(sessionId, ({ messages }) => ({
        messages: restoreDeletedMeetRow(messages, before, messageId),
      }))
      throw error
    }
  }

  /** Has the characters' last lines written anew; the user's own line stays. */
  async function retryLastRound(clientEventId = newClientId()): Promise<SignalAck> {
    const sessionId = requireSession(context)
    // The last two are held for the way back: a failed retry restores both as they were.
    const { messages, waitingForNpc, currentGeneration } = store.getState()
    // With the user at round 5 and the last character line at round 4 this gives 4. With no such
    // lines, or only unconfirmed narration at -1, the round is null.
    const last = Math.max(-1, ...messages.filter(({ side }) => side !== 'user').map(({ round }) => round))
    const round = last < 0 ? null : last
    const epoch = generations.beginPendingLocalGeneration(sessionId, 'retry', clientEventId)
    store.update({
      waitingForNpc: true,
      currentGeneration: { ...currentGeneration, status: 'running', retryable: false, preview: null },
    })
    try {
      const payload = { action: 'retry_last_round', sessionId }
      const ack = await submitMeetSignal(context, 'message_action', payload, clientEventId)
      generations.confirmPendingRetry(sessionId, epoch, ack.factId ?? null, round)
      // The old lines stay readable until the server has accepted the retry. Then the whole round
      // goes except the user's line; with a null round no row matches, so nothing is removed.
      updateSession(sessionId, (state) => ({
        messages: state.messages.filter((row) => row.side === 'user' || row.round !== round),
      }))
      refreshGenerationStatusSilently().catch(ignored) // polls go on asking
      return ack
    } catch (error) {
      generations.clearPendingLocalGeneration(sessionId, epoch)
      updateSession(sessionId, () => ({ waitingForNpc, currentGeneration }))
      throw error
    }
  }

  async function retryFailedGeneration(clientEventId = newClientId()): Promise<SignalAck> {
    const sessionId = requireSession(context)
    const { currentGeneration } = store.getState()
    // Thrown before the store is touched, so a generation that can't be retried is left as it was.
    if (currentGeneration.status !== 'failed' || !currentGeneration.retryable) {
      throw new Error('generation_not_failed')
    }
    const epoch = generations.beginPendingLocalGeneration(sessionId, 'retry', clientEventId)
    store.update({
      waitingForNpc: true,
      currentGeneration: { ...currentGeneration, status: 'running', retryable: false, preview: null },
      lastError: null,
    })
    try {
      const payload = { action: 'retry_failed_round', sessionId }
      const ack = await submitMeetSignal(context, 'message_action', payload, clientEventId)
      // The round comes from the state read before it was set to running. Unlike retryLastRound,
      // this takes no rows out.
      generations.confirmPendingRetry(sessionId, epoch, ack.factId ?? null, currentGeneration.round ?? null)
      return ack
    } catch (error) {
      generations.clearPendingLocalGeneration(sessionId, epoch)
      // The failed state isn't brought back: the generation is emptied and the error's message
      // goes to lastError.
      updateSession(sessionId, () => ({
        waitingForNpc: false,
        currentGeneration: emptyGeneration(),
        lastError: messageOf(error),
      }))
      throw error
    }
  }

  return {
    sendMessage,
    recoverSentUserMessage,
    editMessage,
    deleteMessage,
    retryLastRound,
    retryFailedGeneration,
  }
}
