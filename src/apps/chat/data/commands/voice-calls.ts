/*
 * Carries out the server's call control: ringing, suspended listening, hang-up and silence.
 * Ringing goes straight to a callback, while the other commands first make sure that they mean the
 * running call. Stopping playback works on a generation, which it marks before anything else so
 * that a line still to come is held back too. Session work runs in the background, with its
 * failures logged or swallowed.
 */
import { oneOf, trimmedText, type Dictionary } from '@/platform/read-values'
import type { ActiveVoiceCall } from '../active-voice-call'
import { clearPlayingUtterance, markGenerationStopped, releasePlayingUtterance } from '../calls/generations'
import { resolveVoiceCallGenerationId, type DeliveryMode } from '../calls/voice-call-ids'
import { voiceCallLog } from '../calls/voice-call-log'
import type { RunChatCommand } from './command-context'
import { failureOf, liveCallOf } from './live-call'

export const ringIncomingCall: RunChatCommand = ({ onIncomingVoiceCall }, payload) => {
  const voiceCallId = trimmedText(payload.voiceCallId)
  const conversationLocalId = trimmedText(payload.conversationLocalId)
  const peerCharacterId = trimmedText(payload.peerCharacterId)
  const peerDisplayName = trimmedText(payload.peerDisplayName)
  // The call can't be shown without these three ids; the display name is optional and left out
  // when empty.
  if (!voiceCallId || !conversationLocalId || !peerCharacterId) return
  onIncomingVoiceCall?.({
    voiceCallId,
    conversationLocalId,
    peerCharacterId,
    ...(peerDisplayName && { peerDisplayName }),
  })
}

/** The server doesn't listen any more, for want of battery as a rule. */
export const suspendListening: RunChatCommand = (_context, payload) => {
  const call = liveCallOf(payload, 'listening_suspend')
  if (!call) return
  const { voiceCallId } = call
  const reason = trimmedText(payload.reason) || 'minute_battery_insufficient'
  voiceCallLog('cmd.listening_suspend', { voiceCallId, reason })
  // `attempt` doesn't pass on a rejection, so the call is told even if the session fails to
  // suspend or there is no session.
  void attempt('listening_suspend.fail', voiceCallId, call.session?.suspendAsr()).then(() =>
    call.onListeningSuspended?.({ voiceCallId, reason }),
  )
}

export const forceHangUp: RunChatCommand = (_context, payload) => {
  const call = liveCallOf(payload, 'force_hangup')
  if (!call) return
  const { voiceCallId } = call
  // Only two reasons reach the call; whatever isn't `cancelled` counts as `completed`.
  const reason = trimmedText(payload.reason) === 'cancelled' ? 'cancelled' : 'completed'
  const source = trimmedText(payload.source) || 'duration_deadline'
  voiceCallLog('cmd.force_hangup', { voiceCallId, source })
  call.onForceHangUp?.({ voiceCallId, reason, source })
}

/** The character is to fall silent, or not to begin. */
export const stopPlayback: RunChatCommand = (_context, payload) => {
  // The default stands in only for a reason that isn't text; a blank one stays blank.
  const reason = typeof payload.reason === 'string' ? payload.reason.trim() : 'playback_stop'
  const call = liveCallOf(payload, 'playback_stop', { reason })
  if (!call) return
  const { voiceCallId } = call
  const utteranceId = trimmedText(payload.utteranceId)
  const deliveryMode = stoppedMode(payload)
  try {
    // This is the call that the catch is for: it throws when the ids don't yield a generation, and
    // then neither the stop nor the toast happens.
    const generationId = stoppedGeneration(payload, deliveryMode, utteranceId)
    // The toast follows each way `stop` can return, including the one where another line goes on
    // playing.
    void stop(call, { reason, utteranceId, deliveryMode, generationId }).then(() =>
      showToast(trimmedText(payload.toast)),
    )
  } catch (error) {
    const detail = { stopUtteranceId: utteranceId || null, stopDeliveryMode: deliveryMode }
    const skipped = { voiceCallId, reason: failureOf(error).code, ...detail }
    voiceCallLog('cmd.playback_stop.skip', skipped, 'warn')
  }
}

/**
 * A valid explicit mode wins. Otherwise a `reactive:` prefix or a turn id points to an answer, and
 * anything else is taken as proactive.
 */
function stoppedMode(payload: Dictionary): DeliveryMode {
  const isReactive =
    trimmedText(payload.generationId).startsWith('reactive:') || trimmedText(payload.sessionTurnId) !== ''
  return oneOf(['reactive', 'proactive'], payload.deliveryMode) ?? (isReactive ? 'reactive' : 'proactive')
}

function stoppedGeneration(payload: Dictionary, deliveryMode: DeliveryMode, utteranceId: string): string {
  const generationId = trimmedText(payload.generationId)
  // `reactive:t1` without a separate turn id still yields the turn `t1`, so the generation id
  // alone is enough to stop an answer.
  const sessionTurnId = trimmedText(payload.sessionTurnId) || generationId.replace(/^reactive:/, '')
  return resolveVoiceCallGenerationId(generationId, { deliveryMode, sessionTurnId, utteranceId })
}

interface Stop {
  reason: string
  utteranceId: string
  deliveryMode: DeliveryMode
  generationId: string
}

async function stop(call: ActiveVoiceCall, { reason, utteranceId, deliveryMode, generationId }: Stop) {
  const { voiceCallId, session, playingUtteranceId: playingId } = call
  // Must come before the early returns: a stop that finds no session or another line playing still
  // has to keep its own line from starting.
  markGenerationStopped(generationId)
  if (!session) {
    const detail = { voiceCallId, reason: 'media_parked', stopGenerationId: generationId }
    return voiceCallLog('cmd.playback_stop.skip', detail)
  }
  const isProactive = deliveryMode === 'proactive'
  // Ends here if a different line is known to be playing. With none noted, the cancel still goes
  // out, since `speak` notes a line only after the session has accepted it.
  if (isProactive && playingId && playingId !== utteranceId) {
    const detail = { reason, stopUtteranceId: utteranceId, playingId, stopGenerationId: generationId }
    return voiceCallLog('cmd.playback_stop.stale_utterance', { voiceCallId, ...detail }, 'warn')
  }
  // Read before the cancel is awaited, because the active generation may change in the meantime.
  const isCurrentGeneration = session.activeGenerationId === generationId
  if (isProactive) {
    await attempt('playback_stop.cancel_fail', voiceCallId, session.cancelNpcSpeak(utteranceId, generationId))
  }
  voiceCallLog('cmd.playback_stop', {
    voiceCallId,
    reason,
    utteranceId: utteranceId || null,
    deliveryMode,
    generationId,
    isCurrentGeneration,
  })
  // For an answer this is where a stop for another turn ends, without touching what plays now.
  if (!isCurrentGeneration) return
  // A proactive line was already cancelled above, so only its playing mark is left to release.
  if (isProactive) return releasePlayingUtterance(utteranceId)
  // An answer may have no utterance id to release by, so the mark is cleared whatever it holds.
  clearPlayingUtterance()
  // It fails only where nothing can play.
  await session.interrupt(reason, generationId).catch(() => undefined)
}

/** Waits for what the session does; a failure is only logged. */
async function attempt(step: string, voiceCallId: string, work: Promise<unknown> | undefined): Promise<void> {
  try {
    // Without a session `work` is undefined, and awaiting that simply continues.
    await work
  } catch (error) {
    voiceCallLog(`cmd.${step}`, { voiceCallId, ...failureOf(error) }, 'warn')
  }
}

/**
 * Does nothing for empty text or where the page offers no toast function.
 */
function showToast(text: string): void {
  if (text) window.__cw_toast?.(text)
}
