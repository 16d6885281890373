/*
 * Connects, parks and ends the phone's audio session for a call. The usual connect opens the relay
 * to the server first and then asks the phone for its session; a phone that owns the call skips
 * the relay. Both ways share one native connect, which accepts only verified duplex and undoes its
 * work otherwise. The owner token ties phone, relay and diagnostics together: parking keeps the
 * owner for a later connect, disconnecting forgets it.
 */
import { codedError } from '@/core/gateway/coded-error'
import { getGatewayStreamClient } from '@/core/gateway/stream-mux'
import { detectPlatformRuntime } from '@/platform/bridge'
import { getOrCreateDeviceId } from '@/platform/client-ids'
import { trimmedText, type Dictionary } from '@/platform/read-values'
import { trackVoiceAppPhase } from './app-phase'
import { assertRealtimeVoiceNativeV2 } from './capabilities'
import { errorText, listenForNativeDiagnostics, reportNativeStep } from './native-steps'
import { callNativeVoice, requireNativeVoice, tryNativeVoice } from './native-voice'
import { forgetCallOwner } from './outgoing-ringback'
import { openVoiceRelay, releaseVoiceRelay, VOICE_STREAM_ID } from './voice-relay'

const DUPLEX = 'aec_duplex'
const DEFAULT_SAMPLE_RATE = 16_000

export interface VoiceMedia {
  callOwnerToken: string
  voiceCallId: string
  ttsVoiceId: string
  displayName?: string
  sampleRate?: number
  generationId?: string
}

export interface ConnectedVoiceMedia {
  duplexVerified: true
  aecVerified: boolean
}

/** Opens the way between phone and server, then the phone's session. */
export async function connectRealtimeVoiceSession(media: VoiceMedia): Promise<ConnectedVoiceMedia> {
  await assertRealtimeVoiceNativeV2()
  void listenForNativeDiagnostics()
  await trackVoiceAppPhase()
  // The relay comes first, so that sound and messages the phone sends right after connecting find
  // a listener. If it cannot be opened, the phone is not asked for a session.
  await openVoiceRelay(media.callOwnerToken, { ...media, sampleRate: sampleRateOf(media) })
  return connectNativeSession(media)
}

/** The same without a way of its own: the phone speaks to the server itself. */
export async function connectNativeOwnedVoiceMedia(media: VoiceMedia): Promise<ConnectedVoiceMedia> {
  requireNativeVoice()
  return connectNativeSession(media)
}

/**
 * A missing, zero, negative, NaN or infinite rate becomes 16000; 24000 stays as it is. The relay
 * and the phone both get their rate from here, so the two agree.
 */
const sampleRateOf = ({ sampleRate = 0 }: VoiceMedia): number =>
  sampleRate > 0 && Number.isFinite(sampleRate) ? sampleRate : DEFAULT_SAMPLE_RATE

async function connectNativeSession(media: VoiceMedia): Promise<ConnectedVoiceMedia> {
  const { callOwnerToken, voiceCallId, ttsVoiceId, displayName = '', generationId } = media
  let answer: Dictionary
  try {
    answer = await callNativeVoice('connectVoiceSession', {
      sharedTransport: true,
      sampleRate: sampleRateOf(media),
      playbackListenMode: DUPLEX,
      ...(generationId && { generationId }),
      callOwnerToken,
      deviceId: getOrCreateDeviceId(),
      streamId: VOICE_STREAM_ID,
      voiceCallId,
      ttsVoiceId,
      displayName,
    })
  } catch (error) {
    if (detectPlatformRuntime().platform === 'android') reportFailedConnect(error, voiceCallId)
    // Has no effect when the phone owns the call and no relay was opened, or when the relay
    // belongs to another owner by now.
    releaseVoiceRelay(callOwnerToken, 'native_connect_failed')
    throw error
  }
  // A resolved call is not enough: the phone must name the duplex mode and confirm it with a
  // literal true. It may already hold a session at this point, so that is ended before the relay
  // is released and the error thrown.
  if (answer.playbackListenMode !== DUPLEX || answer.duplexVerified !== true) {
    await tryNativeVoice('disconnectVoiceSession', { callOwnerToken })
    releaseVoiceRelay(callOwnerToken, 'voice_duplex_not_verified')
    throw codedError('voice_duplex_not_verified')
  }
  // Echo cancellation is only passed on to the caller; a connect without it still succeeds.
  return { duplexVerified: true, aecVerified: answer.aecVerified === true }
}

function reportFailedConnect(error: unknown, voiceCallId: string): void {
  // An error without a code reports its message as rawCode: new Error('timeout') gives rawCode
  // 'timeout' and code null.
  const code = (error instanceof Error && 'code' in error && trimmedText(error.code)) || null
  const message = errorText(error)
  const detail = { rawCode: code ?? message, message, code, voiceCallId, source: 'client_catch' }
  reportNativeStep('connect_shared.error', detail, 'error')
}

export async function disconnectRealtimeVoiceSession(token: string): Promise<void> {
  const callOwnerToken = token.trim()
  if (!callOwnerToken) return
  // A failing phone must not keep the relay and the owner alive, so its error is swallowed here.
  // The owner is forgotten last because that stops the diagnostics, which can thus still report
  // the disconnect.
  await tryNativeVoice('disconnectVoiceSession', { callOwnerToken })
  releaseVoiceRelay(callOwnerToken, 'voice_disconnected')
  await forgetCallOwner(callOwnerToken)
}

/** The call goes on without sound; its owner may connect again later. */
export async function parkRealtimeVoiceSession(token: string): Promise<void> {
  await assertRealtimeVoiceNativeV2()
  await listenForNativeDiagnostics()
  const callOwnerToken = token.trim()
  if (!callOwnerToken) throw codedError('voice_call_owner_required')
  // Unlike a disconnect, a failed park throws, and the relay then stays open for the session that
  // may still be running.
  const answer = await callNativeVoice('parkVoiceSession', { callOwnerToken })
  releaseVoiceRelay(callOwnerToken, 'voice_parked')
  // Comes after the release, so the relay is gone even when the owner turns out to be stale. Only
  // a literal false is refused; an answer without ownerKept passes.
  if (answer.ownerKept === false) throw codedError('voice_call_owner_stale')
  reportNativeStep('voice_session.park', { ownerKept: true, stopped: answer.stopped ?? null })
}

export async function sendRealtimeVoiceJson(message: object): Promise<void> {
  // Goes straight into the page's stream without passing through the phone, so it needs an open
  // relay and throws when the stream does not take the message.
  const isSent = getGatewayStreamClient().sendControl(VOICE_STREAM_ID, message)
  if (!isSent) throw codedError('voice_stream_not_connected')
}

/** Which piece of the character's speech may be heard; '' for none. */
export async function setRealtimeVoiceGeneration(id: string): Promise<void> {
  await callNativeVoice('setVoiceGeneration', { generationId: id.trim() })
}

export async function stopRealtimeVoiceTts(): Promise<void> {
  await tryNativeVoice('stopTts')
}

export async function setRealtimeVoiceMicMuted(muted: boolean): Promise<void> {
  // A mute that did not happen must be noticed, so a missing phone or a failed call throws here,
  // in contrast to stopping speech above.
  requireNativeVoice()
  await callNativeVoice('setMicMuted', { muted })
}

export async function setRealtimeVoiceUplinkEnabled(uplink: {
  enabled: boolean
  callOwnerToken: string
}): Promise<void> {
  const callOwnerToken = uplink.callOwnerToken.trim()
  // Without an owner there is no session to address, so a blank token ends this quietly.
  if (!callOwnerToken) return
  await tryNativeVoice('setVoiceUplinkEnabled', { enabled: uplink.enabled === true, callOwnerToken })
}
