import type { MiniAppStore } from '@/core/app-store'
import { EMPTY_MEET_INSPIRATION, type MeetState } from './meet-state'

/** Another session starts without the suggestions and the voices of the one before. */
export function createMeetStore(store: MiniAppStore<MeetState>): MiniAppStore<MeetState> {
  return {
    ...store,
    update(partial) {
      const isSameSession = !('sessionId' in partial) || partial.sessionId === store.getState().sessionId
      store.update(
        isSameSession
          ? partial
          : { autoVoiceHandledMessageIds: {}, inspiration: { ...EMPTY_MEET_INSPIRATION }, ...partial },
      )
    },
  }
}
