/*
 * Quiets or discards a call's session. Parking leaves the owner free to connect another one, and a
 * session that came too late is either parked or ended, as the call stands.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import { errorText } from '../bridge/native-steps'
import { logCallStep } from '../call-steps'
import { phoneVoiceAdapter } from '../session/phone-adapter'
import type { VoiceCallSession } from '../session/voice-call-session'
import type { VoiceCallState } from '../voice-call-state'

/**
 * Passed only on Android; other platforms get an empty options object and thus no limit from here.
 */
const SLOW_PARK = { timeoutMs: 4000 }

/** Has a session go quiet; its owner may connect another. */
export async function parkCallSession(session: VoiceCallSession, callOwnerToken: string): Promise<void> {
  // Bound before parking, so that the session parks through the adapter made for this owner token.
  session.bindNativeAdapter(phoneVoiceAdapter(callOwnerToken))
  await parkInTime(session)
}

const parkInTime = (session: VoiceCallSession) =>
  session.parkForTogether(detectPlatformRuntime().platform === 'android' ? SLOW_PARK : {})

/** Gets rid of a session that came too late. */
export async function dropCallSession(
  state: VoiceCallState,
  session: VoiceCallSession,
  reason: string,
): Promise<void> {
  try {
    // A call that is ending will not connect again, so its session is ended for good; otherwise
    // parking keeps the owner. A failure is logged and not thrown, since the caller is already
    // cleaning up.
    await (state.hangingUp || state.phase === 'ended' ? session.end() : parkInTime(session))
  } catch (error) {
    logCallStep('together.media.cleanup_fail', { reason, err: errorText(error) }, 'warn')
  }
}
