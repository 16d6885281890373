/*
 * Watches one opening of a chat and sends a journey event when it resolves or stays unfinished for
 * too long. An update replaces the state and evaluates it anew: a stall that holds gets a timer,
 * one that no longer holds loses it, and an error or a visible block ends the watch. A timer that
 * runs out checks the newest state before it fires, and the same event is not fired twice. Events
 * leave through a zero-delay timer, so stop() also drops those still waiting.
 */
import { clientEnvironmentSnapshot, trackJourneyEvent } from '@/platform/journey-events'

/** How long a chat that was opened may stay in each unfinished state. */
export const CHAT_ENTRY_TIMEOUTS = {
  mask_timeout: 3000,
  messages_timeout: 8000,
  blocks_empty_timeout: 2000,
  loading_stuck: 8000,
} as const

type Stall = keyof typeof CHAT_ENTRY_TIMEOUTS

export interface ChatEntryState {
  conversationLocalId: string | null
  activeMaskCharacterId: string | null
  virtualAccountId: string | null
  /** Messages loaded. */
  rawMessageCount: number
  /** Message blocks on the screen. */
  messageBlockCount: number
  hasChatError: boolean
  chatErrorCode: number | null
  loadingVisible: boolean
  entrySource?: string | object | null
}

export interface ChatEntryWatchdogOptions {
  entryId?: string
  emitStarted?: boolean
}

/** Ties together the reports of one opening of a conversation. */
export function createChatEntryId(conversationLocalId?: string | null): string {
  const random = Math.random().toString(36).slice(2, 10)
  return `${conversationLocalId || 'missing-conversation'}:${Date.now()}:${random}`
}

export function nonNegativeCount(value: unknown): number {
  // NaN, infinities and values that are not numbers give 0; 2.9 becomes 2 and -1 becomes 0.
  return Number.isFinite(value) ? Math.max(0, Math.floor(value as number)) : 0
}

const isStalled: Record<Stall, (state: ChatEntryState) => boolean> = {
  mask_timeout: (state) => !state.virtualAccountId,
  messages_timeout: (state) => Boolean(state.virtualAccountId) && state.rawMessageCount === 0,
  // Visible blocks need no test here, because evaluate() resolves the entry before it looks at the
  // stalls.
  blocks_empty_timeout: (state) => state.rawMessageCount > 0,
  loading_stuck: (state) => state.loadingVisible,
}

/** Follows the entry into one chat: reports when it shows something, and each stall that lasts too long. */
export function createChatEntryWatchdog(initial: ChatEntryState, options: ChatEntryWatchdogOptions = {}) {
  const entryStartedAt = Date.now()
  const entryId = options.entryId ?? createChatEntryId(initial.conversationLocalId)
  const timers = new Map<Stall, ReturnType<typeof setTimeout>>()
  const fired = new Set<string>()
  let state = normalized(initial)
  let isStopped = false

  function send(eventName: string, fields: object = {}): void {
    // State and elapsed time are read when this callback runs, so an update made in the same turn
    // is already in the report.
    setTimeout(() => {
      if (isStopped) return
      trackJourneyEvent(eventName, {
        ...clientEnvironmentSnapshot(),
        entryId,
        entryStartedAt,
        elapsedMs: Date.now() - entryStartedAt,
        ...state,
        ...fields,
      })
    }, 0)
  }

  function fire(eventName: string, reason: string): void {
    if (isStopped || fired.has(eventName)) return
    fired.add(eventName)
    send(eventName, { reason })
  }

  function cancel(stall: Stall): void {
    clearTimeout(timers.get(stall))
    timers.delete(stall)
  }

  function cancelAll(): void {
    for (const stall of stalls) cancel(stall)
  }

  function arm(stall: Stall): void {
    // A running timer is left alone, so that repeated updates do not restart the wait; a stall
    // already reported is not timed again.
    if (timers.has(stall) || fired.has(`chat.${stall}`)) return
    const onTimeout = (): void => {
      timers.delete(stall)
      if (state.conversationLocalId && isStalled[stall](state)) fire(`chat.${stall}`, stall)
    }
    timers.set(stall, setTimeout(onTimeout, CHAT_ENTRY_TIMEOUTS[stall]))
  }

  function evaluate(): void {
    if (isStopped || fired.has('chat.entry_resolved')) return
    if (state.hasChatError || state.messageBlockCount > 0) {
      cancelAll()
      fire('chat.entry_resolved', state.hasChatError ? 'chat_error_visible' : 'message_blocks_visible')
    } else if (state.conversationLocalId) {
      for (const stall of stalls) {
        if (isStalled[stall](state)) arm(stall)
        else cancel(stall)
      }
    } else {
      // Without a conversation no waiting time is kept; the limits start from zero once there is
      // one.
      cancelAll()
    }
  }

  if (options.emitStarted !== false) send('chat.entry_started')
  evaluate()

  return {
    update(next: ChatEntryState): void {
      state = normalized(next)
      evaluate()
    },
    stop(): void {
      isStopped = true
      cancelAll()
    },
  }
}

const stalls = Object.keys(CHAT_ENTRY_TIMEOUTS) as Stall[]

function normalized(state: ChatEntryState): ChatEntryState {
  // A NaN count is neither equal to 0 nor above it, so without this step neither message stall
  // would hold.
  return {
    ...state,
    rawMessageCount: nonNegativeCount(state.rawMessageCount),
    messageBlockCount: nonNegativeCount(state.messageBlockCount),
  }
}
