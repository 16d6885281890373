/*
 * Puts the story app together around a single store, which the user's actions and the server's
 * commands both write to, and says what to clear when the user or the persona changes.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { STORY_APP_ID, StoryActions } from './story-actions'
import { StoryApi } from './story-api'
import { handleStoryCommand } from './story-commands'
import { STORY_INITIAL_STATE } from './story-state'

export function createStoryApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createAppStore(STORY_APP_ID, STORY_INITIAL_STATE)
  const api = new StoryApi(httpBase, getAccessToken)
  commandRouter.register(store.appId, (command) => handleStoryCommand(store, command))
  return {
    store,
    actions: new StoryActions(signal, store, api),
    api,
    forgets: {
      // Another user starts from nothing: open story, picks and loaded lists all go.
      user: () => store.update(STORY_INITIAL_STATE),
      // A story goes on whoever acts, but each persona has other friends to pick from.
      persona: () => store.update({ characters: [], selectedCharacterIds: [] }),
    },
  }
}
