/*
 * Moves a call's control messages and PCM sound between the phone's plugin and one gateway stream.
 * Plugin events go out through the stream, and what the stream receives goes back as plugin calls,
 * with sound as base64 on the phone's side. A single module-level relay names the current owner,
 * and opening another one releases it first. A closed stream is told to the phone as an ended
 * session, while a dropped transport goes to the listeners that may rebuild.
 */
import { decodeBase64Bytes, encodeBase64Bytes } from '@/core/gateway/base64-bytes'
import { codedError } from '@/core/gateway/coded-error'
import { getGatewayStreamClient } from '@/core/gateway/stream-mux'
import { isDictionary, type Dictionary } from '@/platform/read-values'
import { isRealtimeVoiceStreamAutoReopenAllowed } from './app-phase'
import { reportNativeStep } from './native-steps'
import { onNativeVoice, tryNativeVoice } from './native-voice'

/** There is one call, so there is one stream. */
export const VOICE_STREAM_ID = 1

interface Relay {
  owner: string
  stops: (() => void)[]
}

let relay: Relay | null = null
const rebuildListeners = new Set<(reason: string) => void>()

export function onVoiceStreamDropped(listener: (reason: string) => void): () => void {
  rebuildListeners.add(listener)
  return () => rebuildListeners.delete(listener)
}

export interface VoiceStreamSubject {
  voiceCallId: string
  ttsVoiceId: string
  displayName?: string
  sampleRate: number
}

/** Carries sound and control messages between the phone and the server for one owner of the call. */
export async function openVoiceRelay(owner: string, subject: VoiceStreamSubject): Promise<void> {
  const streams = getGatewayStreamClient()
  if (relay) releaseVoiceRelay(relay.owner, 'voice_replaced')
  const own: Relay = { owner, stops: [] }
  // Set before the first await, so that a release or a second open during the wait can be noticed.
  // The object is compared, not the owner, which tells apart even two opens by the same owner.
  relay = own
  try {
    own.stops = await Promise.all([
      onNativeVoice('voiceControl', ({ payload }) => {
        if (isDictionary(payload)) streams.sendControl(VOICE_STREAM_ID, payload)
      }),
      onNativeVoice('voicePcm', ({ base64 }) => {
        if (typeof base64 === 'string') streams.sendPcm(VOICE_STREAM_ID, decodeBase64Bytes(base64))
      }),
    ])
    // A release during the registration found `stops` still empty. Going on would open a stream
    // that no relay owns.
    if (relay !== own) throw codedError('gateway_stream_open_cancelled')
    await openStream(subject)
  } catch (error) {
    // If this relay is no longer the current one, only its own listeners are removed. The stream
    // has one fixed id and may already serve the successor, so it is left alone.
    if (relay === own) releaseVoiceRelay(owner, 'voice_open_failed')
    else own.stops.forEach((stop) => stop())
    throw error
  }
}

function openStream({ voiceCallId, ttsVoiceId, displayName = '', sampleRate }: VoiceStreamSubject) {
  // The result can be dropped because tryNativeVoice turns failures into null; a message the phone
  // cannot take does not disturb the stream.
  const toPhone = (payload: Dictionary) => void tryNativeVoice('receiveVoiceJson', { payload })
  return getGatewayStreamClient().open(
    {
      streamId: VOICE_STREAM_ID,
      streamType: 'realtime.voice',
      subjectId: voiceCallId,
      shouldAutoReopen: isRealtimeVoiceStreamAutoReopenAllowed,
      metadata: { voiceCallId, ttsVoiceId, displayName, codec: 'pcm_s16le', sampleRate, channels: 1 },
    },
    {
      onControl: toPhone,
      onBinary: (bytes) => void tryNativeVoice('receiveVoiceBinary', { base64: encodeBase64Bytes(bytes) }),
      onClosed(reason) {
        reportNativeStep('voice_stream.closed', { reason }, 'warn')
        toPhone({ type: 'session_ended', reason })
      },
      onReopened: () => reportNativeStep('voice_stream.reopened', { voiceCallId }, 'warn'),
      onTransportDropped(reason) {
        reportNativeStep('voice_stream.transport_dropped', { reason }, 'warn')
        // The phone is not told from here; whoever registered through onVoiceStreamDropped decides
        // whether to rebuild.
        for (const tell of rebuildListeners) tell(reason)
      },
    },
  )
}

/** Only for the owner that opened it. */
export function releaseVoiceRelay(owner: string, reason: string): void {
  // A late release by a former owner would otherwise close the stream of the current call.
  if (relay?.owner !== owner) return
  const { stops } = relay
  // Cleared before the stops and the close, so a second release set off by them finds nothing left
  // to do.
  relay = null
  stops.forEach((stop) => stop())
  getGatewayStreamClient().close(VOICE_STREAM_ID, reason)
}

export function replaceVoiceRelay(): void {
  if (relay) releaseVoiceRelay(relay.owner, 'voice_replaced')
}
