/*
 * Turns one reading of a session into the part of the state that it settles. An ended story is
 * dealt with first, then one without a scene, then one without rounds; otherwise the last round
 * decides whether the user may choose or has to wait.
 */
import { NO_GENERATION, type StorySceneCandidate, type StorySessionDetail } from './story-records'
import { STORY_ROUND_RESET, type StoryState } from './story-state'

/** Where a story stands by the server's record of it. `candidates` are asked for only before the first scene. */
export function storyProgress(
  detail: StorySessionDetail,
  candidates: StorySceneCandidate[],
): Partial<StoryState> {
  const { session, participants, scene, rounds, scrollBody, currentGeneration } = detail
  const isWritten = currentGeneration.status !== 'failed'
  if (session.status === 'ended') {
    return {
      status: 'ended',
      loading: false,
      participants,
      currentOptions: [],
      currentGeneration: NO_GENERATION,
    }
  }
  if (!scene) {
    // Leaves `loading` out, so a silent refresh does not change it.
    if (!candidates.length) return { status: 'waiting_scene', participants, currentGeneration }
    const sceneCandidates = candidates
    return { status: 'scene_selecting', loading: false, sceneCandidates, participants, currentGeneration }
  }
  const last = rounds.at(-1)
  if (!last) {
    return {
      ...STORY_ROUND_RESET,
      status: 'narrating',
      participants,
      currentGeneration,
      loading: isWritten,
    }
  }
  const isChosen = last.selectedOptionKey !== null
  // A round that is written anew still stands there as it was.
  const isAwaited = isWritten && (isChosen || currentGeneration.status === 'running')
  // After a choice whose generation failed, both flags are false: no options and no waiting, and
  // `currentGeneration` tells whether a retry is possible. A failure before any choice leaves the
  // options open.
  const isOpen = !isChosen && !isAwaited
  return {
    status: 'narrating',
    participants,
    currentAssistantBody: scrollBody,
    currentOptions: isOpen ? last.options : [],
    currentRoundCleared: isOpen && !last.assistantBody.trim() && !last.options.length,
    currentRoundIndex: last.roundIndex,
    currentRoundId: last.roundId,
    currentIsEnding: last.isEnding,
    currentGeneration,
    loading: isAwaited,
  }
}
