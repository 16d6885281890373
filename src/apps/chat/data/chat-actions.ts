/*
 * Builds the chat controller by binding the action modules to one context. Their functions take
 * that context as the first argument, and callers of the finished controller leave it out. As the
 * modules share the context, what one of them writes to the store is there for the others to read.
 */
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import * as chineseCompanion from './actions/chinese-companion'
import * as confirming from './actions/confirming'
import { createChatContext } from './actions/context'
import * as conversationList from './actions/conversation-list'
import * as deletion from './actions/deletion'
import * as friendGraph from './actions/friend-graph'
import * as friends from './actions/friends'
import * as groups from './actions/groups'
import * as initialPageJobs from './actions/initial-page-jobs'
import * as listSentences from './actions/list-sentences'
import * as messageActions from './actions/message-actions'
import * as messageLoading from './actions/message-loading'
import * as messageSearch from './actions/message-search'
import * as newestPage from './actions/newest-page'
import * as npcImages from './actions/npc-images'
import * as oldPlaces from './actions/old-places'
import * as outbox from './actions/outbox'
import * as owner from './actions/owner'
import * as ownerSwitch from './actions/owner-switch'
import * as reads from './actions/reads'
import * as prewarm from './actions/prewarm'
import * as removedMessages from './actions/removed-messages'
import * as scopedPrefs from './actions/scoped-prefs'
import * as sending from './actions/sending'
import * as unreadOverlay from './actions/unread-overlay'
import * as voiceCalls from './actions/voice-calls'
import * as voiceMedia from './actions/voice-media'
import { bindContext } from './bind-context'
import type { ChatApi } from './chat-api'
import type { ChatStore } from './chat-state'

/** The chat app's controller. Every export of the modules joined here is one of its methods. */
export function createChatActions(signal: SignalSubmitter, store: ChatStore, api: ChatApi) {
  // Made once for each controller; a second context would give some of the methods a state of
  // their own.
  const chat = createChatContext(signal, store, api)
  // The modules end up side by side in one flat object, so an export needs a name that no other
  // module in this list uses. A new module has to be imported and listed here before its functions
  // can be called as methods.
  return bindContext(
    chat,
    owner,
    voiceMedia,
    npcImages,
    newestPage,
    initialPageJobs,
    prewarm,
    messageLoading,
    oldPlaces,
    sending,
    outbox,
    confirming,
    messageActions,
    deletion,
    chineseCompanion,
    conversationList,
    listSentences,
    reads,
    unreadOverlay,
    ownerSwitch,
    removedMessages,
    friendGraph,
    friends,
    groups,
    messageSearch,
    scopedPrefs,
    voiceCalls,
  )
}

/**
 * Taken from the factory's result, so the type follows the list of modules without being kept by
 * hand.
 */
export type ChatActions = ReturnType<typeof createChatActions>
