import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { ChatMessagePage } from '../api/message-pages'
import type { ChatApi } from '../chat-api'
import type { ChatStore } from '../chat-state'
import type { ChatMessage } from '../rules/chat-message'

/** What the chat actions work with and what they remember between calls; never persisted. */
export interface ChatContext {
  readonly signal: SignalSubmitter
  readonly store: ChatStore
  readonly api: ChatApi

  /** The three by `<virtualAccountId>:<conversationLocalId>`; revisions and orders are digit texts. */
  readonly pendingConversationReads: Map<string, PendingConversationRead>
  readonly confirmedConversationReads: Map<string, { revision: string; unread: number }>
  readonly confirmedReadOrders: Map<string, string>
  /** What was read while there was no line. */
  readonly unsentReads: Map<string, UnsentRead>

  readonly initialMessagePageJobs: Map<string, InitialMessagePageJob>
  readonly sentencePullsGivenUp: WeakSet<InitialMessagePageJob>
  prewarmMessagePageQueue: InitialMessagePageJob[]
  prewarmMessagePageActive: boolean

  /** The rest by conversation id, unless said otherwise. */
  readonly enterTailReady: Map<string, Promise<void>>
  readonly loadMessagesGeneration: Map<string, number>
  readonly refreshMessagesInflight: Map<string, Promise<void>>
  readonly refreshMessagesLastAt: Map<string, number>
  readonly latestAppliedTailFetch: Map<string, number>
  /** The newest message of a saved tail, until a newest page has joined or replaced it. */
  readonly looseEnds: Map<string, ChatMessage>
  readonly pendingSentenceRewinds: Map<string, { at: string; order: string | null }>

  /** Rises at every switch of the owner account; whoever began before it drops its result. */
  contextRevision: number
  /** Rises with every request for the conversation list; only the latest is published. */
  conversationRequestRevision: number

  /** The three by message id. */
  readonly npcImageResendFollowUps: Map<string, ReturnType<typeof setInterval>>
  readonly npcImageResendFollowTokens: Map<string, object>
  readonly npcImageResendFollowReads: Set<string>
}

/** How far the user has seen. */
export interface ReadCursor {
  messageId: string
  at: string
  order: string
}

export interface ConfirmedConversationRead {
  unreadCount: number
  inboxRevision: string
  virtualAccountId: string
}

export interface UnsentRead {
  userId: string
  virtualAccountId: string
  conversationLocalId: string
  cursor: ReadCursor
}

export interface PendingConversationRead extends Deferred<ConfirmedConversationRead | null> {
  latest: ReadCursor
  settled: boolean
}

/** The one fetch of a conversation's newest page, shared by everyone who waits for it. */
export interface InitialMessagePageJob extends Deferred<ChatMessagePage> {
  key: string
  conversationLocalId: string
  historyOnly: boolean
  started: boolean
  /** It holds the single prewarm slot. */
  background: boolean
  writtenAfter: number
  fetchSerial: number
  armGiveUp?: () => void
  giveUpTimer?: ReturnType<typeof setTimeout>
  giveUpListeners?: (() => void)[]
}

export interface Deferred<T> {
  promise: Promise<T>
  resolve: (value: T) => void
  reject: (reason: unknown) => void
}

export function createChatContext(signal: SignalSubmitter, store: ChatStore, api: ChatApi): ChatContext {
  return {
    signal,
    store,
    api,
    pendingConversationReads: new Map(),
    confirmedConversationReads: new Map(),
    confirmedReadOrders: new Map(),
    unsentReads: new Map(),
    initialMessagePageJobs: new Map(),
    sentencePullsGivenUp: new WeakSet(),
    prewarmMessagePageQueue: [],
    prewarmMessagePageActive: false,
    enterTailReady: new Map(),
    loadMessagesGeneration: new Map(),
    refreshMessagesInflight: new Map(),
    refreshMessagesLastAt: new Map(),
    latestAppliedTailFetch: new Map(),
    looseEnds: new Map(),
    pendingSentenceRewinds: new Map(),
    contextRevision: 0,
    conversationRequestRevision: 0,
    npcImageResendFollowUps: new Map(),
    npcImageResendFollowTokens: new Map(),
    npcImageResendFollowReads: new Set(),
  }
}
