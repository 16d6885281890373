/*
 * Gives the rest of the bridge one typed way to the voice plugin. Callers choose how a failure
 * behaves: callNativeVoice lets it through, while tryNativeVoice turns it into null. Plugin
 * answers and event data are both reduced to dictionaries, so readers can take fields from them
 * without checking the shape first.
 */
import { codedError } from '@/core/gateway/coded-error'
import { addPluginListener, detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import { isDictionary, type Dictionary } from '@/platform/read-values'

const PLUGIN = 'RealtimeVoice'

export type NativeVoiceMethod =
  | 'isAvailable'
  | 'startRingback'
  | 'stopRingback'
  | 'connectVoiceSession'
  | 'disconnectVoiceSession'
  | 'parkVoiceSession'
  | 'receiveVoiceJson'
  | 'receiveVoiceBinary'
  | 'setVoiceGeneration'
  | 'stopTts'
  | 'setMicMuted'
  | 'setVoiceUplinkEnabled'
  | 'beginNativeVoiceCall'
  | 'markNativeVoiceCallConnected'
  | 'enterNativeVoiceCallTogether'
  | 'exitNativeVoiceCallTogether'
  | 'hangUpNativeVoiceCall'
  | 'setNativeVoiceCallMuted'
  | 'getAudioRoute'
  | 'setAudioRoute'
  | 'openAudioRoutePicker'
  | 'playCallSfx'
  | 'startCallRecording'
  | 'pauseCallRecording'
  | 'resumeCallRecording'
  | 'stopCallRecording'
  | 'setCallRecordingListening'

type NativeVoicePlugin = Record<NativeVoiceMethod, (options?: object) => Promise<unknown>>

/** Whether this phone can hold calls at all. */
export function isRealtimeVoiceNativeAvailable(): boolean {
  // Looking up the runtime may itself throw; that counts as having no phone, so callers get a
  // plain false.
  try {
    return detectPlatformRuntime().nativeShell && isPluginAvailable(PLUGIN)
  } catch {
    return false
  }
}

/**
 * Called ahead of a plugin call, this gives a missing phone its own error code instead of whatever
 * the plugin lookup would throw.
 */
export function requireNativeVoice(): void {
  if (!isRealtimeVoiceNativeAvailable()) throw codedError('realtime_voice_native_unavailable')
}

export async function callNativeVoice(method: NativeVoiceMethod, options?: object): Promise<Dictionary> {
  const answer = await getPlugin<NativeVoicePlugin>(PLUGIN)[method](options)
  // A method that answers with nothing gives {}, so a check such as `answer.ok === true` is simply
  // false.
  return isDictionary(answer) ? answer : {}
}

/** For what must never stop a call: null without the phone and when it fails. */
export async function tryNativeVoice(
  method: NativeVoiceMethod,
  options?: object,
): Promise<Dictionary | null> {
  // Without the phone this returns before the log line, so null alone does not tell absence from
  // failure.
  if (!isRealtimeVoiceNativeAvailable()) return null
  try {
    return await callNativeVoice(method, options)
  } catch (error) {
    console.debug('[voice-call]', method, 'failed:', error)
    return null
  }
}

/** Resolves with the function that stops listening. */
export function onNativeVoice(event: string, handler: (data: Dictionary) => void): Promise<() => void> {
  // An event without usable data still reaches the handler, with {} in its place.
  return addPluginListener(PLUGIN, event, (data) => handler(isDictionary(data) ? data : {}))
}
