/*
 * Starts and stops the ringing of an outgoing call and keeps the token of the call's current
 * owner. The token made for the ringback becomes the owner token that later steps pass along.
 * Forgetting that owner also stops the phone's diagnostics, which starting had turned on.
 */
import { codedError } from '@/core/gateway/coded-error'
import { newClientId } from '@/platform/client-ids'
import { trimmedText } from '@/platform/read-values'
import { readAudioRoute, type AudioRoute } from './audio-route'
import { listenForNativeDiagnostics, stopNativeDiagnostics } from './native-steps'
import { callNativeVoice, requireNativeVoice, tryNativeVoice } from './native-voice'

const microseconds = () => Date.now() * 1000

let epoch = microseconds()
let callOwnerToken: string | null = null

export interface StartedRingback {
  ringbackToken: string
  /** Names the phone's side of the call from now until its end. */
  callOwnerToken: string
  route: AudioRoute
}

/** The phone takes the microphone and lets the caller hear that it rings. */
export async function startRealtimeVoiceRingback(): Promise<StartedRingback> {
  requireNativeVoice()
  await listenForNativeDiagnostics()
  // Keeps epochs rising even when the clock stands still or goes back: after 5000, a clock reading
  // of 4000 gives 5001.
  epoch = Math.max(epoch + 1, microseconds())
  const ringbackToken = `${epoch}:${newClientId()}`
  const answer = await callNativeVoice('startRingback', { ringbackEpoch: epoch, ringbackToken })
  // The phone must echo the very token it was sent. On a mismatch the owner kept here stays as it
  // was.
  if (trimmedText(answer.ringbackToken) !== ringbackToken) throw codedError('ringback_owner_mismatch')
  callOwnerToken = ringbackToken
  return { ringbackToken, callOwnerToken, route: readAudioRoute(answer) }
}

/**
 * A blank token is ignored, and a failing phone does not make this reject, so it can be called
 * during cleanup.
 */
export async function stopRealtimeVoiceRingback(
  token: string,
  { preserveCapture }: { preserveCapture?: boolean } = {},
): Promise<void> {
  const ringbackToken = token.trim()
  if (!ringbackToken) return
  await tryNativeVoice('stopRingback', { ringbackToken, preserveCapture: preserveCapture === true })
}

export async function forgetCallOwner(token: string): Promise<void> {
  // A late goodbye from an earlier call must not stop the diagnostics of the one that followed it.
  if (callOwnerToken !== token) return
  callOwnerToken = null
  await stopNativeDiagnostics()
}
