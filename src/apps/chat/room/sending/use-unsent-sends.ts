/*
 * Saves each tracked message before its outcome is known, and drops the saved copy when the server
 * confirms it or refuses it for a reason other than a broken connection. Messages that stay
 * unanswered turn into failed bubbles with NOT_DELIVERED_TEXT. On entering a chat or changing
 * user, saved messages are read again and shown as bubbles where none exists. The maps and sets
 * here are keyed by tempId, which is also the clientEventId of the saved message.
 */
import { onScopeDispose, watch } from 'vue'
import { isHttpFallbackPending, onHttpFallbackOutcome } from '@/core/gateway/http-fallback'
import type { StillWaitingInfo } from '@/core/gateway/signal-types'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useWechat } from '@/core/root/use-wechat'
import { sessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { trackJourneyEvent } from '@/platform/journey-events'
import { chatSendErrorText } from '@/ui/chat/chat-send-errors'
import type { HoldOptions } from '../../data/actions/sending'
import type { ChatSendContext } from '../../data/rules/send-context'
import type { RoomConversation } from '../contracts'
import { classifySocketInterrupt, isSocketInterruptionError } from '../socket-interruptions'
import {
  NOT_DELIVERED_TEXT,
  onUnsentMessageSaved,
  readUnsentMessages,
  removeUnsentMessage,
  saveUnsentMessage,
  type UnsentChatMessage,
} from '../../data/unsent-messages'
import type { TempBubbles } from './use-temp-bubbles'

type WaitReport = Omit<StillWaitingInfo, 'clientEventId'>

/** Keeps what the user has written until it's known that the server has it, also when the page is closed. */
export function useUnsentSends(room: RoomConversation, bubbles: TempBubbles) {
  const wechat = useWechat()
  const mask = useEffectiveMask()
  // Messages sent from here whose outcome is still open, each with the user who wrote it.
  const candidates = new Map<string, UnsentChatMessage>()
  const confirmed = new Set<string>()
  const reported = new Set<string>()
  /** What the gateway said while the same message was on its way over HTTP. */
  const parked = new Map<string, WaitReport>()
  // Spares a read of the saved messages on every change of room.messages until some are known to
  // exist.
  let mayHaveEntries = false
  let lastUserId = sessionUserId.value

  const isMine = (message: UnsentChatMessage) => message.userId === sessionUserId.value
  const isUndelivered = (tempId: string) => bubbles.find(tempId)?.errorText === NOT_DELIVERED_TEXT

  /** The user must change it first. */
  const isBlocked = ({ clientEventId }: UnsentChatMessage) =>
    bubbles.find(clientEventId)?.errorText === SEND_BLOCKED_MESSAGE

  function track(tempId: string, conversationLocalId: string, context: ChatSendContext | null): void {
    // The bubble has to be added before track is called, as body, kind and time are read from it.
    // Without a bubble, a user or a conversation nothing is saved.
    const temp = bubbles.find(tempId)
    const userId = sessionUserId.value
    if (!userId || !conversationLocalId || !temp) return
    const { body, createdAt, metadata, messageKind = 'text' } = temp
    if (messageKind === 'pat_dm' || messageKind === 'pat_group') return
    const candidate: UnsentChatMessage = {
      userId,
      conversationLocalId,
      body,
      clientEventId: tempId,
      messageKind,
      createdAt,
      metadata: metadata ?? undefined,
      virtualAccountId: context?.initiatorVirtualAccountId ?? mask.virtualAccountId.value ?? undefined,
      context: context ?? undefined,
    }
    candidates.set(tempId, candidate)
    // isFresh marks a message that a page is still sending. The candidate itself goes without it,
    // so when showUndelivered saves it later the mark is gone.
    saveUnsentMessage({ ...candidate, isFresh: true })
  }

  function forget(tempId: string): void {
    const candidate = candidates.get(tempId)
    if (!candidate) return
    candidates.delete(tempId)
    // The owner comes from the candidate and not from the session, so the right copy is removed
    // even after the user has changed.
    removeUnsentMessage(candidate.userId, tempId)
  }

  function showUndelivered(message: UnsentChatMessage, report: WaitReport): void {
    // Saved before the checks: the text must be kept even when its bubble has gone or another user
    // is signed in.
    saveUnsentMessage(message)
    const { clientEventId, conversationLocalId } = message
    if (!isMine(message) || !bubbles.find(clientEventId)) return
    bubbles.fail(clientEventId, NOT_DELIVERED_TEXT)
    // A message can be reported as waiting several times. Its bubble is marked each time, but the
    // event is tracked once.
    if (reported.has(clientEventId)) return
    reported.add(clientEventId)
    const { wsState, reconnectAttempt, interrupt, frameSent } = report
    trackJourneyEvent('wechat.send_unconfirmed', {
      clientEventId,
      conversationLocalId,
      reason: frameSent ? 'ack_wait' : 'not_connected',
      wsState,
      reconnectAttempt,
      interrupt,
    })
  }

  function onStillWaiting(tempId: string, report: WaitReport): void {
    if (confirmed.has(tempId)) return
    // While the HTTP attempt is open the message may still arrive, so the report is set aside
    // until that attempt has ended.
    if (isHttpFallbackPending(tempId)) {
      parked.set(tempId, report)
      return
    }
    const candidate = candidates.get(tempId)
    if (candidate && !isBlocked(candidate)) showUndelivered(candidate, report)
  }

  /** True for the first answer. */
  function confirm(tempId: string): boolean {
    // The same message can be answered more than once, and the callers learn from the result
    // whether this was the first time.
    if (confirmed.has(tempId)) return false
    confirmed.add(tempId)
    parked.delete(tempId)
    // A late answer takes back the undelivered mark. Bubbles that failed with another text are
    // left alone.
    if (isUndelivered(tempId)) bubbles.patch(tempId, { status: 'pending', errorText: '' })
    forget(tempId)
    return true
  }

  /** True when the bubble says already what there is to say. */
  function takeFailure(tempId: string, error: unknown): boolean {
    const candidate = candidates.get(tempId)
    if (!candidate) return false
    // Here the server or the client has given a real refusal, so keeping the text for later makes
    // no sense. False leaves the wording of the error to the caller.
    if (!isSocketInterruptionError(error)) {
      forget(tempId)
      return false
    }
    // Only the candidate goes. The saved copy stays, so that the message can be shown again later.
    candidates.delete(tempId)
    if (isBlocked(candidate)) return true
    const lost = { wsState: 'disconnected', reconnectAttempt: 0 } as const
    // The spread order lets the classified interruption override the assumed state of a lost
    // connection.
    showUndelivered(candidate, { ...lost, ...classifySocketInterrupt(error) })
    return true
  }

  function restore(): void {
    const userId = sessionUserId.value
    // After a change of user, tracked bubbles of someone else are removed. For untracked ones the
    // owner is unknown, so those marked undelivered go and the rest stay.
    if (userId !== lastUserId) {
      const isOf = (tempId: string) => candidates.get(tempId)?.userId
      bubbles.dropWhere(({ tempId }) => {
        const owner = isOf(tempId)
        return owner ? owner !== userId : isUndelivered(tempId)
      })
      lastUserId = userId
    }
    const conversationId = room.conversationId.value
    if (!userId || !conversationId) return
    const unsent = readUnsentMessages(userId, conversationId)
    if (unsent.length) mayHaveEntries = true
    // A saved message whose id is among the server's messages has arrived after all, so it isn't
    // shown again.
    const stored = new Set(room.messages.value.map(({ clientMessageId }) => clientMessageId))
    for (const message of unsent) {
      const { clientEventId, isFresh } = message
      if (!stored.has(clientEventId)) {
        if (!bubbles.find(clientEventId)) showRestored(message)
      } else if (!isFresh) {
        // A fresh one is left to the tab that sends it, which may just be adding the next.
        removeUnsentMessage(userId, clientEventId)
      }
    }
  }

  function showRestored(message: UnsentChatMessage): void {
    const { clientEventId, body, createdAt, messageKind, metadata, isFresh } = message
    // Only a fresh message is offered for resending. If that is taken up the bubble is pending,
    // otherwise it shows as failed with its reason.
    const isUnderWay = isFresh && wechat.resendHeldOutgoing(clientEventId)
    const state = isUnderWay
      ? ({ status: 'pending' } as const)
      : ({ status: 'failed', errorText: failureOf(message) } as const)
    bubbles.add(clientEventId, body, { ...state, createdAt, messageKind, metadata })
  }

  function onSaved(clientEventId: string): void {
    // Read for the current user and chat, so a message saved for another conversation isn't found
    // and changes nothing here.
    const saved = readUnsentMessages(sessionUserId.value, room.conversationId.value)
    const message = saved.find((each) => each.clientEventId === clientEventId)
    if (!message) return
    mayHaveEntries = true
    if (bubbles.find(clientEventId)) bubbles.fail(clientEventId, failureOf(message))
    else showRestored(message)
  }

  watch([room.conversationId, sessionUserId], restore, { immediate: true })
  watch(room.messages, () => {
    if (mayHaveEntries) restore()
  })
  const stopListening = [
    onUnsentMessageSaved(onSaved),
    onHttpFallbackOutcome(({ clientEventId, outcome }) => {
      // The report is taken out whatever the outcome, and replayed only after a failure.
      // onStillWaiting asks about the HTTP attempt again, so it must no longer count as pending by
      // now, or the report would be parked anew.
      const report = parked.get(clientEventId)
      parked.delete(clientEventId)
      if (report && outcome === 'failed') onStillWaiting(clientEventId, report)
    }),
  ]
  // Vue stops the two watchers with the scope, but these subscriptions have to be ended by hand.
  onScopeDispose(() => stopListening.forEach((stop) => stop()))

  return {
    track,
    confirm,
    takeFailure,
    /** The user has taken it back. */
    forget,
    isConfirmed: (tempId: string) => confirmed.has(tempId),
    holdOptions: (tempId: string): HoldOptions => ({
      holdUntilAck: true,
      onStillWaiting: (info) => onStillWaiting(tempId, info),
    }),
  }
}

const failureOf = ({ refusal }: UnsentChatMessage): string =>
  refusal ? chatSendErrorText(refusal) : NOT_DELIVERED_TEXT
