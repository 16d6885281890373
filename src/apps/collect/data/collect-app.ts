import { createAppStore } from '@/core/app-store'
import { COLLECT_INITIAL_STATE } from './collect-state'

export function createCollectApp() {
  return { store: createAppStore('radezazeravavu', COLLECT_INITIAL_STATE), actions: {}, api: {} }
}
