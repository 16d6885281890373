import { createAppStore } from '@/core/app-store'
import { MEET_INITIAL_STATE } from './meet-state'

export function createMeetApp() {
  return { store: createAppStore('jianmian', MEET_INITIAL_STATE), actions: {}, api: {} }
}
