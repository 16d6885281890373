/*
 * Writes what the server pushes, scene candidates or a narrated round, into the store. A command
 * counts only in the steps listed for it in `AWAITED`, so one that comes after the user has gone
 * back to history or is ending the story is dropped.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { FrontendCommand } from '@/core/gateway/command-router'
import { textOf } from '@/platform/read-values'
import { NO_GENERATION, readOptions, readSceneCandidates } from './story-records'
import type { StoryState, StoryStatus } from './story-state'

const AWAITED: Record<string, StoryStatus[]> = {
  'dovuvarozire.show_scene_candidates': ['waiting_scene', 'scene_selecting'],
  'dovuvarozire.show_narrative_round': ['waiting_scene', 'scene_selecting', 'narrating'],
}

/** What the server has written; it is shown only to a user who still waits for it. */
export function handleStoryCommand(
  store: MiniAppStore<StoryState>,
  { commandType, payload = {} }: FrontendCommand,
): void {
  const { status, storySessionId } = store.getState()
  const of = textOf(payload.storySessionId)
  // An unknown command has no list and is dropped too. Ids are compared only if both sides have
  // one, since a story being created may not know its own yet.
  if (!AWAITED[commandType]?.includes(status) || (of && storySessionId && of !== storySessionId)) return
  if (commandType === 'dovuvarozire.show_scene_candidates') {
    const sceneCandidates = readSceneCandidates(payload.candidates)
    // With nothing to choose from, the app goes on waiting.
    if (!sceneCandidates.length) return
    store.update({
      sceneCandidates,
      status: 'scene_selecting',
      loading: false,
      ...(of && { storySessionId: of }),
    })
    return
  }
  store.update({
    currentRoundIndex: typeof payload.roundIndex === 'number' ? payload.roundIndex : 0,
    currentRoundId: textOf(payload.roundId),
    currentAssistantBody: textOf(payload.assistantBody),
    currentOptions: readOptions(payload.options),
    currentRoundCleared: false,
    currentIsEnding: payload.isEnding === true,
    currentGeneration: NO_GENERATION,
    status: 'narrating',
    loading: false,
  })
}
