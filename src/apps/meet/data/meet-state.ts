import {
  NO_MEET_GENERATION,
  type MeetCandidate,
  type MeetGenerationStatus,
  type MeetPendingCreate,
  type MeetSessionSummary,
} from './meet-records'
import type { MeetMessageRow } from './meet-rows'

export interface MeetMessagePage {
  hasMoreOlder: boolean
  /** The oldest server row held: older lines are asked for before it. */
  oldestCursor: string | null
  loadingOlder: boolean
  initialLoaded: boolean
  /** Up to this row no line is missing. */
  contiguousThroughMessageId: string | null
}

export const EMPTY_MEET_MESSAGE_PAGE: MeetMessagePage = {
  hasMoreOlder: false,
  oldestCursor: null,
  loadingOlder: false,
  initialLoaded: false,
  contiguousThroughMessageId: null,
}

/** Three lines that the user may say next. */
export interface MeetInspiration {
  status: 'idle' | 'generating' | 'ready' | 'failed'
  /** All three, or none. */
  lines: string[]
  /** The round that they were made for. */
  round: number | null
  cached: boolean
}

export const EMPTY_MEET_INSPIRATION: MeetInspiration = {
  status: 'idle',
  lines: [],
  round: null,
  cached: false,
}

export type MeetStatus = 'idle' | 'candidates' | 'active' | 'ended' | 'history' | 'loading_history'

export interface MeetState {
  sessionId: string | null
  characterIds: string[]
  currentMaskName: string | null
  currentParticipantNames: string[]
  currentDisplayTitle: string | null
  status: MeetStatus
  items: MeetCandidate[]
  /** In the order in which they were tapped. */
  selectedCharacterIds: string[]
  selectedGroupId: string | null
  selectedGroupName: string | null
  sessions: MeetSessionSummary[]
  messages: MeetMessageRow[]
  messagePage: MeetMessagePage
  /** The characters' answer is still due. */
  waitingForNpc: boolean
  currentGeneration: MeetGenerationStatus
  currentBackgroundUrl: string | null
  currentSceneNameSnapshot: string | null
  currentSceneDescriptionSnapshot: string | null
  currentSceneImageUrl: string | null
  /** Unfinished on the server and not gone on with yet. */
  orphanSession: MeetSessionSummary | null
  pendingCreate: MeetPendingCreate | null
  /** Lines whose voice plays by itself no more. */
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
  currentGeneration: { ...NO_MEET_GENERATION },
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

export const NO_SELECTION = { selectedCharacterIds: [], selectedGroupId: null, selectedGroupName: null }
