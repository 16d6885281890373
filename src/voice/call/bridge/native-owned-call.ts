/*
 * Hands a whole call over to the phone's plugin. Each step of the call, from its beginning to the
 * hang-up, is one plugin call, and the phone's own news comes back through a single event.
 * Beginning checks the phone's abilities and gives up a relay still held by the page before the
 * phone takes over. Answers are narrowed on the way back, so callers meet an empty ack or false
 * where the phone sent something odd.
 */
import { isDictionary, trimmedText, type Dictionary } from '@/platform/read-values'
import { trackVoiceAppPhase } from './app-phase'
import { assertRealtimeVoiceNativeV2 } from './capabilities'
import { listenForNativeDiagnostics } from './native-steps'
import { callNativeVoice, onNativeVoice } from './native-voice'
import type { VoiceMedia } from './voice-connection'
import type { ListenerHandle } from './voice-session-events'
import { replaceVoiceRelay } from './voice-relay'

/** What a phone needs to hold the whole call by itself. */
export interface NativeOwnedVoiceCall extends VoiceMedia {
  conversationLocalId: string
  /** Signs the signals that the phone submits. */
  envelopeBase: object
  dmContext: object
  micMuted: boolean
}

export async function beginNativeOwnedVoiceCall(call: NativeOwnedVoiceCall): Promise<void> {
  await assertRealtimeVoiceNativeV2()
  // Not awaited, so slow diagnostics do not delay the call; a failed registration is caught and
  // reported inside.
  void listenForNativeDiagnostics()
  await trackVoiceAppPhase()
  // A relay left from an earlier call would keep its listeners and the shared stream, so it goes
  // before the phone begins.
  replaceVoiceRelay()
  await callNativeVoice('beginNativeVoiceCall', call)
}

export async function markNativeVoiceCallConnected(
  durationDeadlineAt: string | null | undefined,
  openingHold: boolean,
  connectedAtMs: number,
): Promise<void> {
  // Zero, negative, NaN and infinite times reach the phone as an empty string, while 1712.6
  // arrives as '1713'.
  const isTime = connectedAtMs > 0 && Number.isFinite(connectedAtMs)
  await callNativeVoice('markNativeVoiceCallConnected', {
    durationDeadlineAt: durationDeadlineAt?.trim() ?? '',
    openingHold,
    connectedAtMs: isTime ? String(Math.round(connectedAtMs)) : '',
  })
}

const ackOf = ({ ack }: Dictionary): Dictionary => (isDictionary(ack) ? ack : {})

export async function enterNativeVoiceCallTogether(): Promise<Dictionary> {
  return ackOf(await callNativeVoice('enterNativeVoiceCallTogether'))
}

export async function exitNativeVoiceCallTogether(reason: string): Promise<{ ok: boolean; ack: Dictionary }> {
  const answer = await callNativeVoice('exitNativeVoiceCallTogether', { reason })
  return { ok: answer.ok === true, ack: ackOf(answer) }
}

/** True when the phone has told the server of the end itself. */
export async function hangUpNativeVoiceCall(reason: string, source: string): Promise<boolean> {
  // Only a literal true counts. A rejected plugin call is passed on to the caller, not turned into
  // false.
  return (await callNativeVoice('hangUpNativeVoiceCall', { reason, source })).submitted === true
}

export async function setNativeVoiceCallMuted(muted: boolean): Promise<void> {
  await callNativeVoice('setNativeVoiceCallMuted', { muted })
}

export async function listenNativeVoiceCall(
  tell: (event: string, data: Dictionary) => void,
): Promise<ListenerHandle> {
  const stop = await onNativeVoice('nativeVoiceCall', ({ event, data }) => {
    const name = trimmedText(event)
    if (name) tell(name, isDictionary(data) ? data : {})
  })
  return { remove: async () => stop() }
}
