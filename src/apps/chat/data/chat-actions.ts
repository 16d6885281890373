import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { createChatContext } from './actions/context'
import * as owner from './actions/owner'
import { bindContext } from './bind-context'
import type { ChatApi } from './chat-api'
import type { ChatStore } from './chat-state'

/** The chat app's controller. Every export of the modules joined here is one of its methods. */
export function createChatActions(signal: SignalSubmitter, store: ChatStore, api: ChatApi) {
  const chat = createChatContext(signal, store, api)
  return {
    ...bindContext(chat, owner),
  }
}

export type ChatActions = ReturnType<typeof createChatActions>
