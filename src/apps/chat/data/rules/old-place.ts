import type { ChatMessage } from './chat-message'
import type { MessagePageState } from './message-page-state'

/** A stretch of a conversation around one of its old messages, apart from the newest ones. */
export interface OldPlace {
  conversationLocalId: string
  messages: readonly ChatMessage[]
  page: MessagePageState
  loadingNewer: boolean
}
