/*
 * Rebuilds the audio session of a live call and tells the user how it goes. `mend` shows a tip,
 * runs `rebuild` and hands the result to `applyResult`, which clears the tip or offers a retry. A
 * phone that owns the call just reconnects; otherwise rebuildSession gets a probe, which
 * acknowledgements and PCM statistics settle from outside. The call's state is shared and changes
 * during waits, so it is checked again after them, and a flag in it admits one rebuild at a time.
 */
import type { Dictionary } from '@/platform/read-values'
import { errorText } from '../bridge/native-steps'
import { connectNativeOwnedVoiceMedia, setRealtimeVoiceMicMuted } from '../bridge/voice-connection'
import { resolveProductRealtimeVoiceBase } from '../bridge/voice-address'
import { rebuildSession, type RebuildResult } from './rebuild-session'
import type { RecoverableCall } from './recoverable-call'
import { UnheardWatch } from './unheard-watch'
import { UplinkProbe } from './uplink-probe'

const RECONNECTING = '正在重新连接…'
const RETRY = '连接失败，点击重试'

/** Mends the sound of a live call instead of ending it. */
export function createMediaRecovery(call: RecoverableCall) {
  const { state, tip, logTogether } = call
  const probe = new UplinkProbe()

  /** Only then may anything new be put in place. */
  const isPublishable = () => !state.hangingUp && state.phase === 'live' && !state.togetherOn

  const unheard = new UnheardWatch((why) => {
    // During a rebuild its own result decides what is shown, so the watch keeps quiet.
    if (!isPublishable() || state.mediaEnsureInFlight) return
    state.mediaNeedsEnsure = true
    logTogether('together.exit.downlink_unheard', { why }, 'warn')
    tip.showSticky(RETRY, true)
  })

  async function rebuild(reason: string): Promise<RebuildResult> {
    // Stands before the `try`, so a caller turned away as 'busy' does not run the `finally` and
    // clear the flag of the rebuild still going on.
    if (state.mediaEnsureInFlight) return 'busy'
    if (!isPublishable()) return 'aborted'
    state.mediaEnsureInFlight = true
    try {
      logTogether('together.exit.ensure.begin', {
        reason,
        path: 'rebuild_only',
        mediaNeedsEnsure: state.mediaNeedsEnsure,
        mediaUsable: state.session?.isMediaUsable() ?? false,
      })
      const missing = missingOf()
      // An incomplete call is a failure, not an exception: an empty ttsVoiceId gives 'fail' and
      // logs hasTts as false.
      if (missing) return reportFailure(reason, 'rebuild', { err: 'missing_ctx', ...missing })
      // The await matters: without it the `finally` would clear the in-flight flag while the phone
      // is still connecting.
      if (state.nativeOwned) return await reconnectPhone(reason)
      state.voiceBase ||= resolveProductRealtimeVoiceBase()
      const result = await rebuildSession(call, probe, isPublishable, reason)
      // Only this way arms the watch; a reconnect by a phone that owns the call returns above.
      if (result === 'ok') unheard.arm()
      return result
    } finally {
      state.mediaEnsureInFlight = false
    }
  }

  function missingOf(): Dictionary | null {
    const [hasCall, hasOwner, hasTts] = [state.voiceCallId, state.callOwnerToken, state.ttsVoiceId].map(
      Boolean,
    )
    return hasCall && hasOwner && hasTts ? null : { hasCall, hasOwner, hasTts }
  }

  function reportFailure(reason: string, path: string, detail: Dictionary): RebuildResult {
    logTogether('together.exit.ensure.fail', { reason, path, ...detail }, 'error')
    return 'fail'
  }

  async function reconnectPhone(reason: string): Promise<RebuildResult> {
    const { sampleRate, callOwnerToken, voiceCallId, ttsVoiceId, peerName: displayName } = state
    const path = 'native_media'
    try {
      await connectNativeOwnedVoiceMedia({ sampleRate, callOwnerToken, voiceCallId, ttsVoiceId, displayName })
    } catch (error) {
      return reportFailure(reason, path, { err: errorText(error) })
    }
    // The phone did connect, but the call has moved on, so mediaNeedsEnsure stays as it was and no
    // success is logged.
    if (!isPublishable()) return 'aborted'
    state.mediaNeedsEnsure = false
    logTogether('together.exit.ensure.ok', { reason, path })
    return 'ok'
  }

  async function applyResult(result: RebuildResult): Promise<void> {
    // Looks at the call once more, so that an ended call does not invite the user to retry.
    if (result === 'aborted' || state.phase !== 'live' || state.togetherOn) return tip.clear()
    // 'busy' matches neither branch, which leaves the tip to the rebuild already running.
    if (result === 'fail') {
      unheard.disarm()
      tip.showSticky(RETRY, true)
    } else if (result === 'ok') {
      tip.clear()
      // Brings the new session in line with the page: micOn false sends muted true. A failure is
      // swallowed so that the recording still resumes.
      if (!state.nativeOwned) await setRealtimeVoiceMicMuted(!state.micOn).catch(() => undefined)
      call.resumeRecording()
    }
  }

  return {
    rebuild,
    applyResult,
    /** Rebuilds, says so meanwhile, and shows how it went. */
    async mend(reason: string): Promise<RebuildResult> {
      tip.showSticky(RECONNECTING)
      const result = await rebuild(reason)
      await applyResult(result)
      return result
    },
    /** For the session's `onPcmUplinkAck`, and the same message as the phone passes it on. */
    noteUplinkAck(): void {
      probe.noteAck()
      // The acknowledgement is noted in any phase, but it settles the probe only while the call is
      // live and outside together mode.
      if (state.phase === 'live' && !state.togetherOn) probe.settle(true)
    },
    notePcmStats({ uplink, chunk }: Dictionary): void {
      // A missing chunk becomes NaN and fails the comparison. Uplink true with chunk 3 counts as
      // heard, with chunk 0 it does not.
      const isHeard = uplink === true && Number(chunk) > 0
      if (isHeard && state.phase === 'live' && !state.togetherOn) probe.settle(true)
    },
    /** When the call ends nothing is waited for any more. */
    failUplinkProbe: () => probe.settle(false),
    unheard,
  }
}

export type MediaRecovery = ReturnType<typeof createMediaRecovery>
