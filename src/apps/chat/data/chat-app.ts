import type { AppService, AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { archiveOwnerOf } from './archive-owner'
import { bindArchiveWriter, setArchiveOwnerProvider } from './archive/archive-writer'
import { createChatActions, type ChatActions } from './chat-actions'
import { createChatApi, type ChatApi } from './chat-api'
import { CHAT_APP_ID, initialChatState, type ChatState } from './chat-state'
import type { IncomingVoiceCall } from './rules/incoming-voice-call'
import { startTypingSweep } from './typing-sweep'

export interface ChatAppOptions extends AppServiceDeps {
  onIncomingVoiceCall: (call: IncomingVoiceCall) => void
}

/** The chat app's one service; a switch of persona resets its state, not the service. */
export function createChatApp(options: ChatAppOptions): AppService<ChatState, ChatActions, ChatApi> {
  const { signal, httpBase, getAccessToken } = options
  const store = createAppStore(CHAT_APP_ID, initialChatState())
  const api = createChatApi(httpBase, getAccessToken)
  const actions = createChatActions(signal, store, api)
  setArchiveOwnerProvider(() => archiveOwnerOf(signal, store))
  bindArchiveWriter(store)
  startTypingSweep(store)
  return { store, actions, api }
}
