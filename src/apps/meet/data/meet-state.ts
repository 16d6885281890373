export interface MeetMessagePage {
  hasMoreOlder: boolean
  oldestCursor: string | null
  loadingOlder: boolean
  initialLoaded: boolean
  contiguousThroughMessageId: string | null
}

export const EMPTY_MEET_MESSAGE_PAGE: MeetMessagePage = {
  hasMoreOlder: false,
  oldestCursor: null,
  loadingOlder: false,
  initialLoaded: false,
  contiguousThroughMessageId: null,
}

export interface MeetInspiration {
  status: string
  lines: string[]
  round: number | null
  cached: boolean
}

export const EMPTY_MEET_INSPIRATION: MeetInspiration = {
  status: 'idle',
  lines: [],
  round: null,
  cached: false,
}

export interface MeetState {
  sessionId: string | null
  characterIds: string[]
  currentMaskName: string | null
  currentParticipantNames: string[]
  currentDisplayTitle: string | null
  status: 'idle' | 'candidates' | 'active' | 'ended' | 'history' | 'loading_history'
  items: unknown[]
  selectedCharacterIds: string[]
  selectedGroupId: string | null
  selectedGroupName: string | null
  sessions: unknown[]
  messages: unknown[]
  messagePage: MeetMessagePage
  waitingForNpc: boolean
  currentGeneration: {
    status: string | null
    retryable: boolean
    generationId: string | null
    preview: unknown
  }
  currentBackgroundUrl: string | null
  currentSceneNameSnapshot: string | null
  currentSceneDescriptionSnapshot: string | null
  currentSceneImageUrl: string | null
  orphanSession: unknown
  pendingCreate: unknown
  autoVoiceHandledMessageIds: Record<string, true>
  inspiration: MeetInspiration
  loading: boolean
  lastError: string | null
}

export const MEET_INITIAL_STATE: MeetState = {
  sessionId: null,
  characterIds: [],
  currentMaskName: null,
  currentParticipantNames: [],
  currentDisplayTitle: null,
  status: 'idle',
  items: [],
  selectedCharacterIds: [],
  selectedGroupId: null,
  selectedGroupName: null,
  sessions: [],
  messages: [],
  messagePage: { ...EMPTY_MEET_MESSAGE_PAGE },
  waitingForNpc: false,
  currentGeneration: { status: null, retryable: false, generationId: null, preview: null },
  currentBackgroundUrl: null,
  currentSceneNameSnapshot: null,
  currentSceneDescriptionSnapshot: null,
  currentSceneImageUrl: null,
  orphanSession: null,
  pendingCreate: null,
  autoVoiceHandledMessageIds: {},
  inspiration: { ...EMPTY_MEET_INSPIRATION },
  loading: false,
  lastError: null,
}
