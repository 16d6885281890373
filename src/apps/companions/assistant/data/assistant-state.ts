export interface AssistantMessage {
  /** "local:<clientEventId>" while only this phone has the user's message. */
  messageId: string
  /** `user`; anything else is the assistant's. */
  side: string
  text: string
  clientEventId: string | null
  ticketId: string | null
  createdAt: string
}

export interface AssistantState {
  /** The virtual account of whom the user acts as. */
  conversationLocalId: string | null
  messages: AssistantMessage[]
  /** Set while the assistant writes. */
  thinkingTicketId: string | null
  loading: boolean
  /** Whether the server's answer has been here: only then does an empty list mean that nothing was said. */
  isLoaded: boolean
  lastError: string | null
}

export const ASSISTANT_INITIAL_STATE: AssistantState = {
  conversationLocalId: null,
  messages: [],
  thinkingTicketId: null,
  loading: false,
  isLoaded: false,
  lastError: null,
}

export const inOrder = (messages: AssistantMessage[]): AssistantMessage[] =>
  [...messages].sort((a, b) => (a.createdAt < b.createdAt ? -1 : a.createdAt > b.createdAt ? 1 : 0))
