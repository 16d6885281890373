export interface AssistantState {
  conversationLocalId: string | null
  messages: unknown[]
  thinkingTicketId: string | null
  loading: boolean
  lastError: string | null
}

export const ASSISTANT_INITIAL_STATE: AssistantState = {
  conversationLocalId: null,
  messages: [],
  thinkingTicketId: null,
  loading: false,
  lastError: null,
}
