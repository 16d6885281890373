/*
 * Puts together the assistant's store, HTTP calls and actions, and lets incoming commands write to
 * the same store.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { AssistantActions } from './assistant-actions'
import { AssistantApi } from './assistant-api'
import { handleAssistantCommand } from './assistant-commands'
import { ASSISTANT_INITIAL_STATE } from './assistant-state'

export function createAssistantApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createAppStore('zovadudureveviv', ASSISTANT_INITIAL_STATE)
  const api = new AssistantApi(httpBase, getAccessToken)
  commandRouter.register(store.appId, (command) => handleAssistantCommand(store, command))
  // The persona reset sets conversationLocalId to null as well, so setConversation reads again
  // even for the same identity, and writes for the old conversation are dropped meanwhile.
  return {
    store,
    actions: new AssistantActions(signal, store, api),
    api,
    // The next one's talk is read as soon as their account is known.
    forgets: { persona: () => store.update(ASSISTANT_INITIAL_STATE) },
  }
}
