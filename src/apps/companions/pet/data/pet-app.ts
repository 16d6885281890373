import { createAppStore } from '@/core/app-store'
import { PET_INITIAL_STATE } from './pet-state'

export function createPetApp() {
  return { store: createAppStore('corvanepet', PET_INITIAL_STATE), actions: {}, api: {} }
}
