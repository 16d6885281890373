import { createAppStore } from '@/core/app-store'
import { STORY_INITIAL_STATE } from './story-state'

export function createStoryApp() {
  return { store: createAppStore('dovuvarozire', STORY_INITIAL_STATE), actions: {}, api: {} }
}
