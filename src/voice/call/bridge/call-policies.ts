/** The phases of the call's page. */
export type VoiceCallPhase = 'starting' | 'ringing' | 'live' | 'ended'

interface Context {
  /** Both only keep each other company. */
  together: boolean
  /** The app is away and the call only plays on. */
  backgroundPlaybackOnly: boolean
}

interface BackgroundContext {
  together: boolean
  callPhase: VoiceCallPhase
  appPhase: string
}

export const shouldHangUpOnLifecyclePause = (given: {
  pauseReason: string
  backgroundVoiceV1: boolean
}): boolean => given.pauseReason !== 'offline' && !given.backgroundVoiceV1

/** The user goes away before the character has answered. */
export const shouldEndCallOnAppPhase = (
  given: BackgroundContext & { backgroundVoiceV1: boolean; incoming: boolean },
): boolean =>
  given.backgroundVoiceV1 &&
  given.appPhase === 'background' &&
  !given.together &&
  !given.incoming &&
  (given.callPhase === 'starting' || given.callPhase === 'ringing')

/** A lost connection is mended later instead of ending the call. */
export const isDropRebuildContext = (given: Context & { backgroundVoiceV1: boolean }): boolean =>
  given.together || (given.backgroundVoiceV1 && given.backgroundPlaybackOnly)

export const shouldRunIdleWatchdog = (given: Context): boolean =>
  !given.together && !given.backgroundPlaybackOnly

export const shouldFreezeDurationInBackground = (given: BackgroundContext): boolean =>
  !given.together && given.callPhase === 'live' && given.appPhase === 'background'

export const shouldStopAsrInBackground = shouldFreezeDurationInBackground

export function isDurationDeadlineReached(
  given: Context & { deadlineAtMs: number | null; nowMs?: number },
): boolean {
  const { deadlineAtMs, nowMs = Date.now() } = given
  if (!shouldRunIdleWatchdog(given)) return false
  return deadlineAtMs !== null && Number.isFinite(deadlineAtMs) && nowMs >= deadlineAtMs
}

/** What an answer says of the call's last moment; those that were overtaken say nothing. */
export function resolveDurationDeadline(given: {
  seq: number
  latestSeq: number
  frozen: boolean
  currentDeadlineAtMs: number | null
  ackDeadlineAt?: string | null
}): { deadlineAtMs: number | null; ignored: boolean } {
  const current = given.currentDeadlineAtMs
  if (given.seq !== given.latestSeq) return { deadlineAtMs: current, ignored: true }
  if (given.frozen) return { deadlineAtMs: null, ignored: false }
  const stated = given.ackDeadlineAt?.trim()
  if (!stated) return { deadlineAtMs: current, ignored: false }
  const parsed = Date.parse(stated)
  return { deadlineAtMs: Number.isNaN(parsed) ? null : parsed, ignored: false }
}

const FINAL_REASONS = new Set([
  'hang_up',
  'idle_no_asr_tts',
  'ringback_start_fail',
  'session_connect_fail',
  'connect_timeout',
  'connect_fail',
])

/** A lost connection; anything else that ends a session ends the call. */
export function isRecoverableSessionEndReason(reason: string): boolean {
  const given = reason.trim()
  if (!given || FINAL_REASONS.has(given) || given.startsWith('lifecycle:')) return false
  return /^(voice_session_ended$|session_error$|session_error:|voice_ws_)|ws_drop|pcm_ws/.test(given)
}
