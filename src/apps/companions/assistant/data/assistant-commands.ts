/*
 * Applies incoming frontend commands to the assistant's store. A command counts only for the open
 * conversation; its type then picks the handler, and unknown types do nothing.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { FrontendCommand } from '@/core/gateway/frontend-command'
import { textOf } from '@/platform/read-values'
import { inOrder, type AssistantMessage, type AssistantState } from './assistant-state'

type Payload = Record<string, unknown>
type AssistantStore = MiniAppStore<AssistantState>

const COMMANDS: Record<string, (store: AssistantStore, payload: Payload) => void> = {
  'zovadudureveviv.message_appended': appendMessage,
  'zovadudureveviv.npc_thinking_start': (store, { ticketId }) => {
    if (textOf(ticketId)) store.update({ thinkingTicketId: textOf(ticketId) })
  },
  'zovadudureveviv.npc_thinking_stop': (store, { ticketId }) => {
    const current = store.getState().thinkingTicketId
    // With 'a' thinking, a stop for 'b' is ignored; a stop without a ticket clears whatever is
    // there.
    const isAnother = textOf(ticketId) && current && ticketId !== current
    if (!isAnother) store.update({ thinkingTicketId: null })
  },
}

export function handleAssistantCommand(
  store: AssistantStore,
  { commandType, payload = {} }: FrontendCommand,
): void {
  const { conversationLocalId } = store.getState()
  // The first check keeps a null in the payload from matching when no conversation is open.
  if (conversationLocalId && payload.conversationLocalId === conversationLocalId) {
    COMMANDS[commandType]?.(store, payload)
  }
}

function appendMessage(store: AssistantStore, payload: Payload): void {
  const { messages } = store.getState()
  const { messageId, side, text, ticketId, createdAt } = (payload.message ?? {}) as Payload
  // A message without an id or with one already listed is dropped, so a repeated delivery changes
  // nothing.
  if (!textOf(messageId) || messages.some((message) => message.messageId === messageId)) return
  const message: AssistantMessage = {
    messageId: textOf(messageId),
    side: textOf(side),
    text: textOf(text),
    clientEventId: null,
    ticketId: textOf(ticketId) || null,
    createdAt: textOf(createdAt),
  }
  store.update({ messages: inOrder([...messages, message]) })
}
