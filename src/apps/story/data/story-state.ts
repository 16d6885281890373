export type StoryStatus =
  'loading_history' | 'picking' | 'waiting_scene' | 'scene_selecting' | 'narrating' | 'ending' | 'ended'

export interface StoryState {
  storySessionId: string | null
  status: StoryStatus
  selectedCharacterIds: string[]
  selectedTags: string[]
  availableTags: unknown[]
  characters: unknown[]
  sceneCandidates: unknown[]
  currentRoundIndex: number
  currentRoundId: string
  currentAssistantBody: string
  currentOptions: unknown[]
  currentRoundCleared: boolean
  currentIsEnding: boolean
  currentGeneration: { status: 'running' | 'failed' | null; retryable: boolean }
  participants: unknown[]
  alreadyEnded: boolean
  loading: boolean
  lastError: string | null
}

export const STORY_INITIAL_STATE: StoryState = {
  storySessionId: null,
  status: 'loading_history',
  selectedCharacterIds: [],
  selectedTags: [],
  availableTags: [],
  characters: [],
  sceneCandidates: [],
  currentRoundIndex: 0,
  currentRoundId: '',
  currentAssistantBody: '',
  currentOptions: [],
  currentRoundCleared: false,
  currentIsEnding: false,
  currentGeneration: { status: null, retryable: false },
  participants: [],
  alreadyEnded: false,
  loading: false,
  lastError: null,
}
