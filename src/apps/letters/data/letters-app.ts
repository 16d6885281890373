import { createAppStore } from '@/core/app-store'
import { LETTER_INITIAL_STATE } from './letters-state'

export function createLetterApp() {
  const store = createAppStore('corvaneletter', LETTER_INITIAL_STATE)
  const actions = {
    /** Letters may have come while there was no connection. */
    invalidate: () => store.update({ readingStale: true, threadStale: true }),
    /** Another identity writes and receives other letters. */
    resetScope: () => store.update(LETTER_INITIAL_STATE),
  }
  return { store, actions, api: {} }
}
