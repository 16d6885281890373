import { createAppStore } from '@/core/app-store'
import { MEET_INITIAL_STATE } from './meet-state'

export function createMeetApp() {
  const store = createAppStore('jianmian', MEET_INITIAL_STATE)
  const actions = {
    /** The server ends a session together with the character who took part in it. */
    syncOpenSessionAfterCharacterDelete(characterId: string): void {
      const { status, characterIds } = store.getState()
      if (status !== 'active' || !characterIds.includes(characterId.trim())) return
      const { currentGeneration } = MEET_INITIAL_STATE
      store.update({ status: 'ended', loading: false, waitingForNpc: false, currentGeneration })
    },
  }
  return { store, actions, api: {} }
}
