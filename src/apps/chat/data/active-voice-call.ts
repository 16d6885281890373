import { releaseVoiceCallOpeningHold } from './calls/opening-hold'
import { voiceCallLog } from './calls/voice-call-log'

export interface SpeechOptions {
  ttsScript?: string
  ttsVoiceId?: string
  ttsLanguage?: string
  ttsEmotion?: string
  ttsModel?: string
  ttsSpeed?: number
  ttsVolume?: number
}

/** What the rest of the app asks of a call's voice session. */
export interface LiveVoiceSession {
  readonly sessionId: string | null
  /** The piece of the character's speech that may play now. */
  readonly activeGenerationId: string | null
  submitNpcReply(
    text: string,
    options: SpeechOptions & { turnId: string; generationId: string },
  ): Promise<unknown>
  submitNpcSpeak(
    text: string,
    options: SpeechOptions & { utteranceId: string; generationId: string },
  ): Promise<unknown>
  cancelNpcSpeak(utteranceId: string, generationId: string): Promise<unknown>
  interrupt(reason: string, generationId: string): Promise<unknown>
  suspendAsr(): Promise<unknown>
}

/** A line that the character is about to say. */
export interface NpcUtteranceMeta {
  utteranceUuid: string
  utteranceId: string
  text: string
  languageGateRequired: boolean
}

/** A call as its page or its ringing announces it. */
export interface NewVoiceCall {
  readonly voiceCallId: string
  readonly conversationLocalId: string
  readonly peerCharacterId: string
  /** None while it rings, or while its sound is parked. */
  readonly session: LiveVoiceSession | null
  readonly zhSubtitleEnabled?: boolean
  readonly onNpcUtteranceMeta?: (meta: NpcUtteranceMeta) => void
  readonly onListeningSuspended?: (event: { voiceCallId: string; reason: string }) => void
  readonly onForceHangUp?: (event: { voiceCallId: string; reason: string; source: string }) => void
}

export interface ActiveVoiceCall extends NewVoiceCall {
  session: LiveVoiceSession | null
  zhSubtitleEnabled?: boolean
  activeGenerationId: string | null
  playingUtteranceId: string | null
}

/** There is never more than one. */
let active: ActiveVoiceCall | null = null

export function setActiveVoiceCall(call: NewVoiceCall): void {
  const voiceCallId = call.voiceCallId.trim()
  active = {
    ...call,
    voiceCallId,
    activeGenerationId: call.session?.activeGenerationId ?? null,
    playingUtteranceId: null,
  }
  voiceCallLog('runtime.setActive', { voiceCallId })
}

export function getActiveVoiceCall(): ActiveVoiceCall | null {
  if (active) active.activeGenerationId = active.session?.activeGenerationId ?? null
  return active
}

export function clearActiveVoiceCall(callId = ''): void {
  if (!active || (callId.trim() && callId.trim() !== active.voiceCallId)) return
  const { voiceCallId } = active
  voiceCallLog('runtime.clearActive', { voiceCallId })
  releaseVoiceCallOpeningHold(voiceCallId, 'clear_active')
  active = null
}

/** The call goes on over another session. */
export function replaceActiveVoiceCallSession(session: LiveVoiceSession): boolean {
  if (!active) return false
  active.session = session
  active.activeGenerationId = session.activeGenerationId
  voiceCallLog('runtime.replaceSession', { voiceCallId: active.voiceCallId, sessionId: session.sessionId })
  return true
}

/** The call goes on without sound. */
export function detachActiveVoiceCallSession(callId: string): boolean {
  const voiceCallId = callId.trim()
  if (active?.voiceCallId !== voiceCallId) return false
  Object.assign(active, { session: null, activeGenerationId: null, playingUtteranceId: null })
  voiceCallLog('runtime.detachSession', { voiceCallId })
  return true
}

/** Stops what the character is saying; false when there is nothing to stop. */
export function interruptActiveVoiceCall(reason = 'battery_insufficient'): boolean {
  const call = getActiveVoiceCall()
  if (!call?.session) return false
  const generationId = call.activeGenerationId?.trim()
  if (!generationId) {
    const { voiceCallId } = call
    voiceCallLog('runtime.interrupt.skip', { voiceCallId, reason, skipReason: 'no_active_generation' })
    return false
  }
  call.session.interrupt(reason, generationId).catch((error: unknown) => {
    console.warn('[voice-call] speech not interrupted:', error)
  })
  return true
}
