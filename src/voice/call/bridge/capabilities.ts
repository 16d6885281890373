import { codedError } from '@/core/gateway/coded-error'
import type { Dictionary } from '@/platform/read-values'
import { trackVoiceAppPhase } from './app-phase'
import { callNativeVoice, requireNativeVoice, tryNativeVoice } from './native-voice'

export interface RealtimeVoiceCapabilities {
  /** Calls go on while the app is away. */
  backgroundVoiceV1: boolean
  callRecordingV1: boolean
  /** The phone owns the whole call, with its own call screen. */
  systemCallUiV1: boolean
}

let capabilities: RealtimeVoiceCapabilities = readCapabilities({})
let prefetch: Promise<void> | null = null

function readCapabilities(answer: Dictionary): RealtimeVoiceCapabilities {
  return {
    backgroundVoiceV1: answer.backgroundVoiceV1 === true,
    callRecordingV1: answer.callRecordingV1 === true,
    systemCallUiV1: answer.systemCallUiV1 === true,
  }
}

/** Asks once in the app's life; whoever comes later shares the answer. */
export function prefetchRealtimeVoiceCapabilities(): Promise<void> {
  prefetch ??= tryNativeVoice('isAvailable').then(async (answer) => {
    capabilities = readCapabilities(answer ?? {})
    await trackVoiceAppPhase()
  })
  return prefetch
}

/** Refuses phones that can't hold a call in both directions at once. */
export async function assertRealtimeVoiceNativeV2(): Promise<void> {
  requireNativeVoice()
  const answer = await callNativeVoice('isAvailable')
  capabilities = readCapabilities(answer)
  if (answer.available !== true || answer.voiceV2 !== true) throw codedError('realtime_voice_v2_required')
}

export const isRealtimeVoiceBackgroundV1 = (): boolean => capabilities.backgroundVoiceV1
export const isRealtimeVoiceCallRecordingV1 = (): boolean => capabilities.callRecordingV1
export const isRealtimeVoiceSystemCallUiV1 = (): boolean => capabilities.systemCallUiV1
