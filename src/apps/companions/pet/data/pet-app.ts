/*
 * Puts the pet app together around one store, which the actions, the command handler and the
 * expiries share. Commands for the store's app id go to handlePetCommand, which also gets the
 * actions, since a line that is shown has to be marked as read.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { getSessionUserId } from '@/core/session/access'
import { armStoreFieldExpiry } from './arm-store-field-expiry'
import { PetActions } from './pet-actions'
import { PetApi } from './pet-api'
import { handlePetCommand } from './pet-commands'
import { PET_INITIAL_STATE } from './pet-state'

export function createPetApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createAppStore('corvanepet', PET_INITIAL_STATE)
  const api = new PetApi(httpBase, getSessionUserId, getAccessToken)
  const actions = new PetActions(signal, store, api)
  commandRouter.register(store.appId, (command) => handlePetCommand(store, actions, command))
  armStoreFieldExpiry(store, 'peek', ({ messageId }) => messageId)
  // Thinking holds nothing but its expiry, so a constant stands where the peek has its message id.
  armStoreFieldExpiry(store, 'thinking', () => true)
  return {
    store,
    actions,
    api,
    // Whether there is a pet at all is the user's own preference, which follows them by itself.
    forgets: {
      persona: () => store.update({ ...PET_INITIAL_STATE, enabled: store.getState().enabled }),
    },
  }
}
