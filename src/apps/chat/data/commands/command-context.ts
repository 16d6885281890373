import { trimmedText, type Dictionary } from '@/platform/read-values'
import type { ChatStore } from '../chat-state'
import type { IncomingVoiceCall } from '../rules/incoming-voice-call'

/** What a command may set off beside its own changes; one that is absent is skipped. */
export interface ChatCommandCallbacks {
  loadFriendGraph?: () => void
  loadConversations?: () => void
  onIncomingVoiceCall?: (call: IncomingVoiceCall) => void
  catchUpConversationSentence?: (conversationLocalId: string) => void
  noteNpcImageGenerating?: (messageId: string, conversationLocalId: string) => void
  dropRemovedMessages?: (conversationLocalId: string, messageIds: readonly string[]) => void
}

export interface ChatCommandContext extends ChatCommandCallbacks {
  store: ChatStore
}

export type RunChatCommand = (context: ChatCommandContext, payload: Dictionary, commandId?: string) => void

/** The conversation that the command names, else the open one; empty without either. */
export function conversationOf({ store }: ChatCommandContext, { conversationLocalId }: Dictionary): string {
  return trimmedText(conversationLocalId) || store.getState().activeConversationId || ''
}
