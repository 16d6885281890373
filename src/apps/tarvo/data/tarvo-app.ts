/*
 * Builds the store, the API and the actions, which work on that same store and API, and returns
 * them together. A change of user empties the whole state, a change of persona just the orders and
 * the personal figures.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { TarvoActions } from './tarvo-actions'
import { TarvoApi } from './tarvo-api'
import { TARVO_APP_ID } from './tarvo-keys'
import { initialTarvoState } from './tarvo-state'

export function createTarvoApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createAppStore(TARVO_APP_ID, initialTarvoState())
  const api = new TarvoApi(httpBase, getAccessToken)
  // Nothing that the server sends changes the shop; the router still has to confirm it.
  commandRouter.register(TARVO_APP_ID, () => undefined)
  const actions = new TarvoActions(signal, store, api)
  const forgets = { user: () => actions.clearSession(), persona: () => actions.clearMaskScoped() }
  return { store, actions, api, forgets }
}
