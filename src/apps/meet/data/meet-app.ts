/*
 * Builds the meeting feature from its parts. One store, one API client and one delete tracker are
 * created here and shared by the user's actions and the handler of pushed commands. The hooks join
 * the two sides, so that an answer arriving as a command can end a wait that an action began.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { createMeetActions } from './meet-actions'
import { MeetApi } from './meet-api'
import { handleMeetCommand } from './meet-commands'
import { MEET_APP_ID } from './meet-context'
import { MeetDeleteTracker } from './meet-delete-tracker'
import { MEET_INITIAL_STATE } from './meet-state'
import { createMeetStore } from './meet-store'

export function createMeetApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createMeetStore(createAppStore(MEET_APP_ID, MEET_INITIAL_STATE))
  const api = new MeetApi(httpBase, getAccessToken)
  const deletes = new MeetDeleteTracker()
  const actions = createMeetActions({ signal, store, api, deletes })
  const takeCommand = handleMeetCommand(store, deletes, {
    shouldAcceptSceneResponse: actions.shouldAcceptSceneResponse,
    shouldRecheckIgnoredSceneResponse: actions.shouldRecheckRejectedSceneResponse,
    onIgnoredSceneResponse: actions.scheduleGenerationRecheckAfterNpc,
    onAfterSceneResponse(sessionId, round, { hasCharacter }) {
      // The verdict is taken before the recheck is scheduled, and it goes back to the command
      // handler, which ends the wait by it.
      const settles = actions.settlePendingGenerationFromWs(sessionId, round, hasCharacter)
      actions.scheduleGenerationRecheckAfterNpc(sessionId)
      return settles
    },
    onAfterMessageDeleted: actions.settleWaitingAfterServerMessageDeleted,
  })
  commandRouter.register(store.appId, takeCommand)
  /** Each persona has meetings of its own. */
  function forget(): void {
    actions.forgetGenerations()
    // Delete marks live in the tracker, outside the store, so resetting the state alone would
    // leave them behind.
    deletes.clear()
    store.update(MEET_INITIAL_STATE)
  }
  return { store, actions, api, forgets: { persona: forget } }
}
