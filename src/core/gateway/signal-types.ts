/** What the server needs to know about one user action, whoever asks for it. */
export interface SignalEnvelope {
  clientEventId: string
  userId: string
  deviceId: string
  appId: string
  kind: string
  payload: object
  emittedAt: string
  clientSurface: 'ios_native' | 'web'
  runtimeContext?: { timeZone: string }
  actingCharacterId?: string
  virtualAccountId?: string
}

/** `interactive` fails at once without a connection, `resilient` waits for it. */
export type SignalMode = 'interactive' | 'resilient'

export type SignalInterrupt = 'socket_close' | 'heartbeat_timeout'

/** What the caller of a held signal learns when its answer is late. */
export interface StillWaitingInfo {
  clientEventId: string
  wsState: 'disconnected' | 'connecting' | 'connected' | 'reconnecting'
  frameSent: boolean
  reconnectAttempt: number
  interrupt: SignalInterrupt | null
}

export interface SignalSubmitOptions {
  mode?: SignalMode
  /**
   * For signals that make something new: without an id of its own, the same content goes out under the same one
   * until the server has said yes or no. A list names what else makes the content, such as the cart that is paid.
   */
  once?: boolean | readonly unknown[]
  /** 25 s unless given, at most 120 s; a held signal has no such limit. */
  ackTimeoutMs?: number
  /** Waits until the server answers, through any number of reconnects. */
  holdUntilAck?: boolean
  onStillWaiting?: (info: StillWaitingInfo) => void
}

/** Failures of a signal: `message` is a code such as "ws_not_connected" or the server's own text. */
export interface SignalError extends Error {
  code?: string
  /** Only the server's own no refuses a signal; any other failure leaves open what happened. */
  outcome?: 'refused'
  sessionId?: string
  voiceCallId?: string
  conversationLocalId?: string
  /** Held signals only: whether the server may have received it. */
  frameSent?: boolean
}

export interface AcceptedCharacterRefresh {
  key: string
  version: number
  requirementKey: string
}

/** The server's answer to a signal; a field is there only when its value was usable. */
export interface SignalAck {
  ok: true
  clientEventId?: string
  factId?: string
  storySessionId?: string
  sceneRecordId?: string
  roundId?: string
  roundIndex?: number
  messageRound?: number
  deduped?: true
  alreadyEnded?: true
  alreadyCollected?: true
  audienceDropped?: true
  sensitiveBlocked?: true
  messageId?: string
  chatMessageId?: string
  todoItemId?: string
  letterPublicId?: string
  letterTranslation?: string
  replyPending?: boolean
  collected?: boolean
  narrationUrl?: string
  collectionItemId?: string
  collectionFolderId?: string
  orderId?: string
  orderIds?: string[]
  postId?: string
  commentId?: string
  searchId?: string
  draftId?: string
  completionId?: string
  sessionId?: string
  maskCharacterName?: string
  participantNames?: string[]
  characterIds?: string[]
  backgroundUrl?: string
  sceneNameSnapshot?: string
  sceneDescriptionSnapshot?: string
  sceneImageUrl?: string
  cached?: true
  pending?: true
  suggestions?: string[]
  voiceCallId?: string
  utteranceId?: string
  systemMessageId?: string
  systemMessage?: Record<string, unknown>
  connectedAt?: string
  durationDeadlineAt?: string
  billingHalt?: true
  prepaidThroughMinute?: number
  togetherAudioMode?: string
  togetherAudioUrl?: string
  togetherAudioKind?: string
  togetherAudioScene?: string
  togetherAudioNMinutes?: number
  togetherAudioAction?: 'play' | 'skip'
  togetherAudioVolume?: number
  characterRefreshAccepted?: AcceptedCharacterRefresh[]
}
