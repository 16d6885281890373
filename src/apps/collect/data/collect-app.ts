/*
 * Puts the notebook app together around one store, which the actions, the command handler and the
 * thinking sweeper share. The API client is handed to the actions, and a change of persona clears
 * local state through them.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { CollectActions } from './collect-actions'
import { CollectApi } from './collect-api'
import { handleCollectCommand } from './collect-commands'
import { COLLECT_APP_ID } from './collect-records'
import { COLLECT_INITIAL_STATE } from './collect-state'
import { sweepThinkingOf } from './thinking-sweeper'

export function createCollectApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createAppStore(COLLECT_APP_ID, COLLECT_INITIAL_STATE)
  const api = new CollectApi(httpBase, getAccessToken)
  const actions = new CollectActions(signal, store, api)
  // Handed on as a bare function, so it would lose its `this` without the binding.
  const refreshItem = actions.refreshItemIntoLoadedPrefix.bind(actions)
  commandRouter.register(COLLECT_APP_ID, (command) => handleCollectCommand(store, refreshItem, command))
  sweepThinkingOf(store)
  return { store, actions, api, forgets: { persona: () => actions.resetLocal() } }
}
