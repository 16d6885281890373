import {
  NO_GENERATION,
  type StoryCharacterRow,
  type StoryGenerationStatus,
  type StoryGenreTag,
  type StoryOption,
  type StoryParticipant,
  type StorySceneCandidate,
} from './story-records'

/** The step that the app is in; each has its page. */
export type StoryStatus =
  'loading_history' | 'picking' | 'waiting_scene' | 'scene_selecting' | 'narrating' | 'ending' | 'ended'

export interface StoryState {
  storySessionId: string | null
  status: StoryStatus
  /** Both in the order of picking. */
  selectedCharacterIds: string[]
  selectedTags: string[]
  availableTags: StoryGenreTag[]
  characters: StoryCharacterRow[]
  sceneCandidates: StorySceneCandidate[]
  currentRoundIndex: number
  currentRoundId: string
  /** The whole story so far, with what the user chose set off by tags. */
  currentAssistantBody: string
  currentOptions: StoryOption[]
  /** The round shown was deleted, and nothing has taken its place. */
  currentRoundCleared: boolean
  /** The story may close here. */
  currentIsEnding: boolean
  currentGeneration: StoryGenerationStatus
  participants: StoryParticipant[]
  alreadyEnded: boolean
  /** While narrating: the next round is awaited. */
  loading: boolean
  lastError: string | null
}

export const STORY_ROUND_RESET = {
  currentAssistantBody: '',
  currentOptions: [],
  currentRoundCleared: false,
  currentGeneration: NO_GENERATION,
  currentRoundIndex: 0,
  currentRoundId: '',
  currentIsEnding: false,
} satisfies Partial<StoryState>

export const STORY_INITIAL_STATE: StoryState = {
  ...STORY_ROUND_RESET,
  storySessionId: null,
  status: 'loading_history',
  selectedCharacterIds: [],
  selectedTags: [],
  availableTags: [],
  characters: [],
  sceneCandidates: [],
  participants: [],
  alreadyEnded: false,
  loading: false,
  lastError: null,
}
