import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { createChatContext } from './actions/context'
import * as initialPageJobs from './actions/initial-page-jobs'
import * as newestPage from './actions/newest-page'
import * as npcImages from './actions/npc-images'
import * as owner from './actions/owner'
import * as sending from './actions/sending'
import * as voiceMedia from './actions/voice-media'
import { bindContext } from './bind-context'
import type { ChatApi } from './chat-api'
import type { ChatStore } from './chat-state'

/** The chat app's controller. Every export of the modules joined here is one of its methods. */
export function createChatActions(signal: SignalSubmitter, store: ChatStore, api: ChatApi) {
  const chat = createChatContext(signal, store, api)
  return {
    ...bindContext(chat, owner),
    ...bindContext(chat, voiceMedia),
    ...bindContext(chat, npcImages),
    ...bindContext(chat, newestPage),
    ...bindContext(chat, initialPageJobs),
    ...bindContext(chat, sending),
  }
}

export type ChatActions = ReturnType<typeof createChatActions>
