import { createAppStore } from '@/core/app-store'
import { ASSISTANT_INITIAL_STATE } from './assistant-state'

export function createAssistantApp() {
  const store = createAppStore('zovadudureveviv', ASSISTANT_INITIAL_STATE)
  const actions = {
    setConversation: (conversationLocalId: string | null) => store.update({ conversationLocalId }),
  }
  return { store, actions, api: {} }
}
