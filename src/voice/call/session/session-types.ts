import type { Dictionary } from '@/platform/read-values'

/** What a voice session asks of the phone and the voice stream. */
export interface VoiceNativeAdapter {
  sendVoiceJson(message: VoiceControlMessage): Promise<unknown>
  /** '' for none. */
  setVoiceGeneration(id: string): Promise<unknown>
  stopTts(): Promise<unknown>
  disconnect(): Promise<unknown>
  /** Silences the session under the same owner; phones without it have no quiet company. */
  park?(): Promise<unknown>
}

export type VoiceControlMessage = { type: string } & Dictionary

export type PlaybackOutcome = 'completed' | 'aborted' | 'failed'

export interface VoiceTurn {
  turnId: string
  text: string
  generationId: string
}

export interface PlaybackEnd {
  turnId: string
  generationId?: string
  reason?: string
  outcome?: PlaybackOutcome
  source: 'realtime' | 'native'
}

/** What the call's page hears of its session. */
export interface VoiceSessionHandlers {
  onSessionReady?(message: VoiceControlMessage): void
  onPcmUplinkAck?(ack: { bytes?: number }): void
  onState?(state: string): void
  onPartial?(text: string): void
  onFinal?(turn: VoiceTurn): void
  onAwaitingReply?(turn: { turnId: string; userText: string; generationId: string }): void
  onNpcText?(turn: VoiceTurn): void
  onPlaybackStart?(playback: { turnId: string; generationId?: string }): void
  onPlaybackEnd?(end: PlaybackEnd): void
  onInterrupt?(interrupt: { reason: string; state: string; generationId: string }): void
  onError?(error: { code: string; message: string; fatal: boolean }): void
  onControl?(message: VoiceControlMessage): void
}

export interface VoiceSessionDescriptor {
  sessionId: string
  wsPath: string
  media: { sampleRate: number }
  sampleRate: number
  reconnectGraceMs: number
}
