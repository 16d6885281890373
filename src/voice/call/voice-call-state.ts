import { shallowReactive } from 'vue'
import type { AudioRoute } from './bridge/audio-route'
import type { VoiceCallPhase } from './bridge/call-policies'
import type { VoiceCallSession } from './session/voice-call-session'

/** What all parts of one call's page know of it. */
export interface VoiceCallState {
  phase: VoiceCallPhase
  /** As the server or the phone last told it: `listening`, `thinking`, `speaking` ... */
  sessionState: string
  readonly conversationLocalId: string
  readonly peerCharacterId: string
  /** The character placed the call. */
  readonly incoming: boolean
  incomingAccepted: boolean
  voiceCallId: string
  /** The phone holds the whole call; the page only shows it. */
  nativeOwned: boolean
  /** Once true, nothing brings the call back. */
  hangingUp: boolean
  endedMainChain: boolean
  /** Steps of an earlier start stop when it has moved on. */
  bootstrapEpoch: number
  connectInFlight: boolean
  ringbackToken: string
  callOwnerToken: string
  ringStartedAtMs: number
  ttsVoiceId: string
  sampleRate: number
  voiceBase: string
  session: VoiceCallSession | null
  specialOpeningEnabled: boolean
  openingHoldActive: boolean
  micOn: boolean
  route: AudioRoute
  peerName: string
  peerAvatarUrl: string
  avatarFailed: boolean
  translationAvailable: boolean
  errorText: string
  userText: string
  partialText: string
  npcText: string
  /** Chinese subtitles are wanted. */
  zhSubtitleOn: boolean
  /** The character was asked to speak and hasn't begun. */
  specialTicketPending: boolean
  /** Both only keep each other company; busy while that begins or ends. */
  togetherOn: boolean
  togetherBusy: boolean
  togetherImmersed: boolean
  /** Epoch milliseconds; 0 outside of it. */
  togetherEnteredAt: number
  billingHalt: boolean
  /** The app is away and a live call plays on. */
  backgroundPlaybackOnly: boolean
  /** The sound must be rebuilt before it can be trusted. */
  mediaNeedsEnsure: boolean
  mediaEnsureInFlight: boolean
}

export interface VoiceCallOpening {
  conversationLocalId: string
  peerCharacterId: string
  peerDisplayName?: string
  peerAvatarUrl?: string
  voiceCallId?: string
  incoming?: boolean
  incomingAccepted?: boolean
  specialOpeningEnabled?: boolean
}

const SPEAKER: AudioRoute = {
  mode: 'speaker',
  kind: 'speaker',
  label: '扬声器',
  deviceName: null,
  hasDevice: false,
  hasExternalRoutes: false,
  id: 'speaker',
}

/** Shallow, so that the session stays the object that it is. */
export function createVoiceCallState(opening: VoiceCallOpening): VoiceCallState {
  return shallowReactive({
    phase: 'starting',
    sessionState: 'connecting',
    conversationLocalId: opening.conversationLocalId.trim(),
    peerCharacterId: opening.peerCharacterId.trim(),
    incoming: opening.incoming === true,
    incomingAccepted: opening.incomingAccepted === true,
    voiceCallId: opening.voiceCallId?.trim() ?? '',
    nativeOwned: false,
    hangingUp: false,
    endedMainChain: false,
    bootstrapEpoch: 0,
    connectInFlight: false,
    ringbackToken: '',
    callOwnerToken: '',
    ringStartedAtMs: 0,
    ttsVoiceId: '',
    sampleRate: 16_000,
    voiceBase: '',
    session: null,
    specialOpeningEnabled: opening.specialOpeningEnabled !== false,
    openingHoldActive: false,
    micOn: true,
    route: SPEAKER,
    peerName: opening.peerDisplayName?.trim() || '对方',
    peerAvatarUrl: opening.peerAvatarUrl?.trim() ?? '',
    avatarFailed: false,
    translationAvailable: false,
    errorText: '',
    userText: '',
    partialText: '',
    npcText: '',
    zhSubtitleOn: false,
    specialTicketPending: false,
    togetherOn: false,
    togetherBusy: false,
    togetherImmersed: false,
    togetherEnteredAt: 0,
    billingHalt: false,
    backgroundPlaybackOnly: false,
    mediaNeedsEnsure: false,
    mediaEnsureInFlight: false,
  })
}
