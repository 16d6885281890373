import { onScopeDispose, watch } from 'vue'
import { isHttpFallbackPending, onHttpFallbackOutcome } from '@/core/gateway/http-fallback'
import type { StillWaitingInfo } from '@/core/gateway/signal-types'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { sessionUserId } from '@/core/session/access'
import { detectPlatformRuntime } from '@/platform/bridge'
import { trackJourneyEvent } from '@/platform/journey-events'
import type { HoldOptions } from '../../data/actions/sending'
import type { RoomConversation } from '../contracts'
import { classifySocketInterrupt, isSocketInterruptionError } from '../socket-interruptions'
import {
  NOT_DELIVERED_TEXT,
  onUnsentMessageSaved,
  readUnsentMessages,
  removeUnsentMessage,
  saveUnsentMessage,
  type UnsentChatMessage,
} from '../unsent-messages'
import type { TempBubbles } from './use-temp-bubbles'

type WaitReport = Omit<StillWaitingInfo, 'clientEventId'>

/** There the connection comes and goes with the app, and a text waits for its answer as long as it takes. */
export function isAndroidClient(): boolean {
  return detectPlatformRuntime().platform === 'android'
}

/** Keeps texts and stickers that the server may not have, until it's known that it has. */
export function useUnsentSends(room: RoomConversation, bubbles: TempBubbles) {
  const isAndroid = isAndroidClient()
  const candidates = new Map<string, UnsentChatMessage>()
  const confirmed = new Set<string>()
  const reported = new Set<string>()
  /** What the gateway said while the same message was on its way over HTTP. */
  const parked = new Map<string, WaitReport>()
  let mayHaveEntries = false
  let lastUserId = sessionUserId.value

  const isMine = (message: UnsentChatMessage) => message.userId === sessionUserId.value
  const isUndelivered = (tempId: string) => bubbles.find(tempId)?.errorText === NOT_DELIVERED_TEXT

  /** The user has taken the message back, or must change it first. */
  function isGivenUp(message: UnsentChatMessage): boolean {
    if (!isMine(message)) return false
    const temp = bubbles.find(message.clientEventId)
    return !temp || temp.errorText === SEND_BLOCKED_MESSAGE
  }

  function track(tempId: string, conversationLocalId: string): void {
    const temp = bubbles.find(tempId)
    const userId = sessionUserId.value
    if (!isAndroid || !userId || !conversationLocalId || !temp) return
    candidates.set(tempId, {
      userId,
      conversationLocalId,
      body: temp.body,
      clientEventId: tempId,
      messageKind: temp.messageKind === 'sticker' ? 'sticker' : 'text',
      createdAt: temp.createdAt,
      metadata: temp.metadata ?? undefined,
    })
  }

  function forget(tempId: string): void {
    const candidate = candidates.get(tempId)
    if (!candidate) return
    candidates.delete(tempId)
    removeUnsentMessage(candidate.userId, tempId)
  }

  function showUndelivered(message: UnsentChatMessage, report: WaitReport): void {
    saveUnsentMessage(message)
    const { clientEventId, conversationLocalId } = message
    if (!isMine(message) || !bubbles.find(clientEventId)) return
    bubbles.fail(clientEventId, NOT_DELIVERED_TEXT)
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
    if (isHttpFallbackPending(tempId)) {
      parked.set(tempId, report)
      return
    }
    const candidate = candidates.get(tempId)
    if (candidate && !isGivenUp(candidate)) showUndelivered(candidate, report)
  }

  /** True for the first answer. */
  function confirm(tempId: string): boolean {
    if (confirmed.has(tempId)) return false
    confirmed.add(tempId)
    parked.delete(tempId)
    if (isUndelivered(tempId)) bubbles.patch(tempId, { status: 'pending', errorText: '' })
    forget(tempId)
    return true
  }

  /** True when the bubble says already what there is to say. */
  function takeFailure(tempId: string, error: unknown): boolean {
    const candidate = candidates.get(tempId)
    if (!candidate) return false
    if (!isSocketInterruptionError(error)) {
      forget(tempId)
      return false
    }
    candidates.delete(tempId)
    if (isGivenUp(candidate)) return bubbles.find(tempId) !== undefined
    const lost = { wsState: 'disconnected', reconnectAttempt: 0 } as const
    showUndelivered(candidate, { ...lost, ...classifySocketInterrupt(error) })
    return true
  }

  function restore(): void {
    const userId = sessionUserId.value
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
    const stored = new Set(room.messages.value.map(({ clientMessageId }) => clientMessageId))
    for (const message of unsent) {
      if (stored.has(message.clientEventId)) removeUnsentMessage(userId, message.clientEventId)
      else if (!bubbles.find(message.clientEventId)) showRestored(message)
    }
  }

  function showRestored({ clientEventId, body, createdAt, messageKind, metadata }: UnsentChatMessage): void {
    const failure = { status: 'failed', errorText: NOT_DELIVERED_TEXT } as const
    bubbles.add(clientEventId, body, { ...failure, createdAt, messageKind, metadata })
  }

  function onSaved(clientEventId: string): void {
    const saved = readUnsentMessages(sessionUserId.value, room.conversationId.value)
    const message = saved.find((each) => each.clientEventId === clientEventId)
    if (!message) return
    mayHaveEntries = true
    if (bubbles.find(clientEventId)) bubbles.fail(clientEventId, NOT_DELIVERED_TEXT)
    else showRestored(message)
  }

  /** Whatever is still on its way can be found again when the chat is opened the next time. */
  function keepPending(): void {
    const stored = new Set(room.messages.value.map(({ clientMessageId }) => clientMessageId))
    for (const [tempId, candidate] of candidates) {
      const hasFailed = bubbles.find(tempId)?.status === 'failed'
      if (!hasFailed && !isGivenUp(candidate) && !stored.has(tempId)) saveUnsentMessage(candidate)
    }
  }

  if (isAndroid) {
    watch([room.conversationId, sessionUserId], restore, { immediate: true })
    watch(room.messages, () => {
      if (mayHaveEntries) restore()
    })
    const stopListening = [
      onUnsentMessageSaved(onSaved),
      onHttpFallbackOutcome(({ clientEventId, outcome }) => {
        const report = parked.get(clientEventId)
        parked.delete(clientEventId)
        if (report && outcome === 'failed') onStillWaiting(clientEventId, report)
      }),
    ]
    onScopeDispose(() => {
      stopListening.forEach((stop) => stop())
      keepPending()
    })
  }

  return {
    track,
    confirm,
    takeFailure,
    keepPending,
    isConfirmed: (tempId: string) => confirmed.has(tempId),
    holdOptions(tempId: string): HoldOptions | undefined {
      if (!isAndroid) return undefined
      return { holdUntilAck: true, onStillWaiting: (info) => onStillWaiting(tempId, info) }
    },
  }
}
