import {
  disconnectRealtimeVoiceSession,
  parkRealtimeVoiceSession,
  sendRealtimeVoiceJson,
  setRealtimeVoiceGeneration,
  stopRealtimeVoiceTts,
} from '../bridge/voice-connection'
import type { VoiceNativeAdapter } from './session-types'

/** Has a session speak through the phone in the name of the call's owner. */
export function phoneVoiceAdapter(callOwnerToken: string): VoiceNativeAdapter {
  return {
    sendVoiceJson: sendRealtimeVoiceJson,
    setVoiceGeneration: setRealtimeVoiceGeneration,
    stopTts: stopRealtimeVoiceTts,
    disconnect: () => disconnectRealtimeVoiceSession(callOwnerToken),
    park: () => parkRealtimeVoiceSession(callOwnerToken),
  }
}
