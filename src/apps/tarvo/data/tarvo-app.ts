import { createAppStore } from '@/core/app-store'
import { initialTarvoState } from './tarvo-state'

export function createTarvoApp() {
  const store = createAppStore('tarvo', initialTarvoState())
  const actions = {
    clearSession: () => store.update(initialTarvoState()),
    /** Another persona has another cart and other orders. */
    clearMaskScoped: () => store.update(initialTarvoState()),
    clearOrderList: () => store.update({ orders: null }),
  }
  return { store, actions, api: {} }
}
