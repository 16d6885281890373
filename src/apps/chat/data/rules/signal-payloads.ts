import type { ChatMessageKind } from './chat-message'
import type { ChatSendContext } from './send-context'

type Context = ChatSendContext | null | undefined

/** The payload of a message signal; what the context says holds over the fields given here. */
export function messagePayload(
  conversationLocalId: string,
  messageKind: ChatMessageKind,
  fields: object,
  context: Context,
): object {
  return { conversationLocalId, ...fields, messageKind, ...context }
}

export function isGroupContext(context: Context): boolean {
  return context?.isGroup === true
}

/** The context without the people whom a message addresses. */
export function withoutMentions(context: Context): object {
  if (!context?.isGroup) return { ...context }
  const { mentionScope: _scope, mentionedCharacterIds: _ids, ...rest } = context
  return rest
}
