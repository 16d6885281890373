/*
 * Wires the chat service together: a store, the api, and the actions that work on both. Commands
 * from the router go through a handler that writes to the store and calls back into the actions
 * where more has to be loaded. The archive, the remembered list, the typing sweep and the outbox
 * are attached to the same store or actions.
 */
import type { AppService, AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { archiveOwnerOf } from './archive-owner'
import { bindArchiveWriter, setArchiveOwnerProvider } from './archive/archive-writer'
import { createChatActions, type ChatActions } from './chat-actions'
import { createChatApi, type ChatApi } from './chat-api'
import { handleChatCommand } from './chat-commands'
import { CHAT_APP_ID, initialChatState, type ChatState } from './chat-state'
import { rememberConversationList } from './remember-conversation-list'
import type { IncomingVoiceCall } from './rules/incoming-voice-call'
import { startTypingSweep } from './typing-sweep'

export interface ChatAppOptions extends AppServiceDeps {
  onIncomingVoiceCall: (call: IncomingVoiceCall) => void
}

/** The chat app's one service; a switch of persona resets its state, not the service. */
export function createChatApp(options: ChatAppOptions): AppService<ChatState, ChatActions, ChatApi> {
  const { signal, commandRouter, httpBase, getAccessToken, onIncomingVoiceCall } = options
  const store = createAppStore(CHAT_APP_ID, initialChatState())
  const api = createChatApi(httpBase, getAccessToken)
  const actions = createChatActions(signal, store, api)
  // Given as functions here and below, since the user and the owner can change while the service
  // lives on.
  setArchiveOwnerProvider(() => archiveOwnerOf(signal, store))
  bindArchiveWriter(store)
  rememberConversationList(store, () => signal.userId)
  commandRouter.register(
    CHAT_APP_ID,
    handleChatCommand(store, {
      // A reload that fails leaves what is shown; the next one makes up for it.
      loadFriendGraph() {
        // Read when the command comes, not when the service is built; without an account there is
        // nothing to load.
        const account = store.getState().friendsContextVirtualAccountId
        if (account) actions.loadFriendGraph(account).catch(() => undefined)
      },
      // The rejection has to be caught here, because nobody waits for this promise.
      loadConversations: () => void actions.loadConversations().catch(() => undefined),
      onIncomingVoiceCall,
      catchUpConversationSentence: actions.catchUpConversationSentence,
      noteNpcImageGenerating: actions.noteNpcImageGenerating,
      dropRemovedMessages: actions.dropRemovedMessages,
    }),
  )
  startTypingSweep(store)
  actions.startOutbox()
  /** Whose chats follow is told by `activateVirtualAccount`. */
  function forgetUser(): void {
    // Null leaves no account active.
    actions.activateVirtualAccount(null)
    store.update({ hangFx: null, selfAvatarOverrideByConv: {} })
  }
  // The store, actions and api are the same objects that the handler above uses, so callers and
  // commands work on one state.
  return { store, actions, api, forgets: { user: forgetUser } }
}
