import type { ChatMessageMetadata } from './chat-message'
import type { ChatSendContext } from './send-context'

/** What a message's metadata adds to the context of a send to a group. */
function mentionScopeOf(
  metadata: ChatMessageMetadata | null | undefined,
): { mentionScope: 'all' | 'people'; mentionedCharacterIds: string[] } | undefined {
  const { mentionScope, mentionedCharacterIds: ids } = metadata ?? {}
  if (mentionScope === 'all') return { mentionScope, mentionedCharacterIds: [] }
  if (mentionScope !== 'people' || !Array.isArray(ids)) return undefined
  return { mentionScope, mentionedCharacterIds: ids.filter((id) => typeof id === 'string') }
}

/** Tells a group's characters who is addressed. */
export function withMentionScope(
  context: ChatSendContext | null,
  metadata: ChatMessageMetadata | null | undefined,
): ChatSendContext | null {
  return context?.isGroup ? { ...context, ...mentionScopeOf(metadata) } : context
}
