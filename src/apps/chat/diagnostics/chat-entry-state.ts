/** The codes shown and reported when the chat app has nothing to show. */
export const WECHAT_ERROR_CODES = {
  LIST_LOAD_FAILED: 2001,
  LIST_MASK_MISSING: 2002,
  LIST_LOADING_STUCK: 2003,
  LIST_EMPTY: 2004,
  CHAT_CONVERSATION_MISSING: 2101,
  CHAT_MESSAGES_LOAD_FAILED: 2102,
  CHAT_LOADING_STUCK: 2103,
  CHAT_MASK_MISSING: 2104,
  CHAT_BLOCK_RENDER_FAILED: 2105,
  WECHAT_RENDER_FAILED: 2901,
} as const

/** The codes that a chat's visible state can lead to. */
export const CHAT_BLOCKING_ERROR_CODES = {
  CHAT_CONVERSATION_MISSING: WECHAT_ERROR_CODES.CHAT_CONVERSATION_MISSING,
  CHAT_LOADING_STUCK: WECHAT_ERROR_CODES.CHAT_LOADING_STUCK,
  CHAT_MASK_MISSING: WECHAT_ERROR_CODES.CHAT_MASK_MISSING,
  CHAT_BLOCK_RENDER_FAILED: WECHAT_ERROR_CODES.CHAT_BLOCK_RENDER_FAILED,
} as const

export type ChatBlockingErrorCode = (typeof CHAT_BLOCKING_ERROR_CODES)[keyof typeof CHAT_BLOCKING_ERROR_CODES]

const RECOVERY_DELAY_MS = 8000

/** How long the chat room waits, once it has a code, before it tries to recover. */
export const CHAT_ERROR_TIMEOUTS: Record<ChatBlockingErrorCode, number> = {
  [CHAT_BLOCKING_ERROR_CODES.CHAT_MASK_MISSING]: 3000,
  [CHAT_BLOCKING_ERROR_CODES.CHAT_BLOCK_RENDER_FAILED]: 2000,
  [CHAT_BLOCKING_ERROR_CODES.CHAT_LOADING_STUCK]: RECOVERY_DELAY_MS,
  [CHAT_BLOCKING_ERROR_CODES.CHAT_CONVERSATION_MISSING]: RECOVERY_DELAY_MS,
}

/** A conversation list that still loads after this long is stuck. */
export const WECHAT_LIST_LOADING_STUCK_MS = 8000

export const NETWORK_ERROR_TITLE = '网络错误'
export const NETWORK_ERROR_HINT =
  '如遇网络问题，可重新加载；如 iOS 版本低于 18.0，建议升级后使用，避免体验不畅。'

export interface ChatVisibleState {
  /** An error is already on the screen. */
  hasChatError: boolean
  hasConversation: boolean
  hasMask: boolean
  rawMessageCount: number
  messageBlockCount: number
  /** The first page of messages has arrived. */
  initialLoaded?: boolean
  loadingVisible: boolean
}

/** What keeps a chat from showing anything; null when nothing does. */
export function resolveChatErrorCode(state: ChatVisibleState): ChatBlockingErrorCode | null {
  const { rawMessageCount, messageBlockCount } = state
  if (state.hasChatError) return null
  if (!state.hasConversation) return CHAT_BLOCKING_ERROR_CODES.CHAT_CONVERSATION_MISSING
  if (!state.hasMask) return CHAT_BLOCKING_ERROR_CODES.CHAT_MASK_MISSING
  if (messageBlockCount > 0) return null
  if (rawMessageCount > 0) return CHAT_BLOCKING_ERROR_CODES.CHAT_BLOCK_RENDER_FAILED
  if (state.initialLoaded === true || !state.loadingVisible) return null
  return CHAT_BLOCKING_ERROR_CODES.CHAT_LOADING_STUCK
}
