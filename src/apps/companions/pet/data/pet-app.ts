import { createAppStore } from '@/core/app-store'
import { PET_INITIAL_STATE } from './pet-state'

export function createPetApp() {
  const store = createAppStore('corvanepet', PET_INITIAL_STATE)
  const actions = {
    setMask: (maskCharacterId: string | null) => store.update({ maskCharacterId }),
    setEnabled: (enabled: boolean) => store.update({ enabled }),
  }
  return { store, actions, api: {} }
}
