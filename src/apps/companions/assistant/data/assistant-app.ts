import { createAppStore } from '@/core/app-store'
import { ASSISTANT_INITIAL_STATE } from './assistant-state'

export function createAssistantApp() {
  return { store: createAppStore('zovadudureveviv', ASSISTANT_INITIAL_STATE), actions: {}, api: {} }
}
