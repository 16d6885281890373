/*
 * Turns taps into phone commands that run one after another. A tap changes the reactive
 * `recording` flags at once while its command joins a promise chain, so the button can be ahead of
 * the phone. `started` turns true when the phone has confirmed the start, and the notice about a
 * pause waits for that. `finalise` closes recording for good and settles whether the file is kept;
 * the stop then runs in the same chain, or at the end of a start that is still pending.
 */
import { shallowReactive } from 'vue'
import {
  discardCallRecording,
  markCallRecordingEndedKeep,
  markCallRecordingPending,
  shouldKeepStartedRecording,
  VOICE_CALL_RECORDING_PAUSED_NOTICE,
} from '../data/call-recordings'
import { deleteVoiceCallRecording } from '../data/delete-voice-call-recording'
import { announceCallRecordingNotice, showCallRecordingNotice } from '../data/recording-notice'
import {
  pauseVoiceCallRecording,
  resumeVoiceCallRecording,
  startVoiceCallRecording,
  stopVoiceCallRecording,
} from './bridge/call-recorder'
import { isRealtimeVoiceCallRecordingV1, prefetchRealtimeVoiceCapabilities } from './bridge/capabilities'
import type { VoiceCallState } from './voice-call-state'

const HEADPHONES = '为提升录音质量，请使用耳机'
const ID_CHECK_MS = 100

interface RecordedCall {
  state: VoiceCallState
  /** Shows a passing hint, unless the line is taken by one that stays. */
  hint(text: string): void
}

/** Recording a call at its user's wish, from the first tap to what becomes of the file. */
export function createRecordingControl({ state, hint }: RecordedCall) {
  const recording = shallowReactive({
    /** The button shows that the call is being recorded. */
    on: false,
    started: false,
    starting: false,
    paused: false,
  })
  let isFinal = false
  let isKept = false
  let isChecking = false
  let isNoticeDue = false
  let isHintPending = false

  /** The phone hears what was tapped in the order of the taps. */
  let lastStep: Promise<unknown> = Promise.resolve()
  // `work` is given for both outcomes, so a command still runs when the one before it was
  // rejected.
  const inTurn = (work: () => Promise<unknown>) => (lastStep = lastStep.then(work, work))

  const isLive = () => state.phase === 'live'
  const mayRecord = () =>
    !state.hangingUp && !isFinal && state.phase !== 'ended' && !state.togetherOn && !isWaitingForAnswer()
  const isWaitingForAnswer = () => state.incoming && !state.incomingAccepted

  /** The id comes with the server's first answer. */
  async function isReady(): Promise<boolean> {
    if (!isRealtimeVoiceCallRecordingV1()) await prefetchRealtimeVoiceCapabilities()
    if (!isRealtimeVoiceCallRecordingV1()) return false
    // Looks for the id every 100 ms. The second condition ends the loop when the call is hung up
    // or recording is otherwise ruled out, so the tap isn't left waiting.
    while (!state.voiceCallId && mayRecord()) {
      await new Promise((resolve) => setTimeout(resolve, ID_CHECK_MS))
    }
    return mayRecord()
  }

  function suggestHeadphones(): void {
    // Before the call is live the hint is just noted for `wentLive`; a pause in between withdraws
    // it.
    isHintPending = !isLive()
    if (isLive() && state.route.mode !== 'device') hint(HEADPHONES)
  }

  function pause(): void {
    isHintPending = false
    // The phone hasn't confirmed the start yet, so the notice is left to `start`, which shows it
    // after a yes.
    isNoticeDue = isLive() && !recording.started
    Object.assign(recording, { on: false, paused: true })
    void inTurn(pauseVoiceCallRecording)
    if (isLive() && recording.started) showCallRecordingNotice(VOICE_CALL_RECORDING_PAUSED_NOTICE)
  }

  function resume(): void {
    isNoticeDue = false
    Object.assign(recording, { on: true, paused: false })
    suggestHeadphones()
    void inTurn(resumeVoiceCallRecording)
  }

  function start(): void {
    Object.assign(recording, { on: true, starting: true })
    suggestHeadphones()
    // Read at the tap, so that starting and ending use the same id.
    const { voiceCallId } = state
    void inTurn(async () => {
      const started = await startVoiceCallRecording(voiceCallId)
      const isPauseTold = isNoticeDue && isLive() && !isFinal
      isNoticeDue = false
      // A refusal resets the flags, so the next tap starts afresh instead of resuming.
      Object.assign(recording, { started, starting: false, ...(!started && { on: false, paused: false }) })
      if (!started) return
      // The call was finalised during the start, when `finalise` could not queue the stop itself.
      // `end` is called directly because this is already its turn; queued and awaited here, it
      // would wait for itself.
      if (isFinal) await end(voiceCallId)
      else if (isPauseTold) showCallRecordingNotice(VOICE_CALL_RECORDING_PAUSED_NOTICE)
    })
  }

  // Marks the recording before stopping the phone. A file that isn't kept is deleted after the
  // stop, and no notice is announced for it.
  async function end(voiceCallId: string): Promise<void> {
    markCallRecordingPending(voiceCallId)
    if (!isKept) discardCallRecording(voiceCallId)
    await stopVoiceCallRecording()
    if (!isKept) return deleteVoiceCallRecording(voiceCallId)
    markCallRecordingEndedKeep(voiceCallId)
    announceCallRecordingNotice(voiceCallId)
  }

  return {
    recording,

    async toggle(): Promise<void> {
      if (!mayRecord() || isChecking) return
      if (!isRealtimeVoiceCallRecordingV1() || !state.voiceCallId) {
        // Taps during the wait are dropped; otherwise they would all act once the id arrives.
        isChecking = true
        const ready = await isReady().finally(() => (isChecking = false))
        if (!ready) return
      }
      if (recording.on) pause()
      else if (recording.started || recording.starting) resume()
      else start()
    },

    /** The call is live: a hint that had to wait for that is given now. */
    wentLive(): void {
      if (isHintPending && recording.on) suggestHeadphones()
      isHintPending = false
    },

    /** Still counts as on: it goes on with the conversation. */
    async pauseForTogether(): Promise<void> {
      if (!recording.on) return
      recording.paused = true
      await inTurn(pauseVoiceCallRecording)
    },

    resumeAfterRebuild(): void {
      // `pauseForTogether` left `on` true, which tells its pause from one by the user; the latter
      // has `on` false and stays paused.
      if (!recording.on || isFinal) return
      recording.paused = false
      void inTurn(resumeVoiceCallRecording)
    },

    /** Decides once what becomes of the file; `connected`: the call was ever live. */
    finalise(connected: boolean): void {
      const { started, starting } = recording
      const { voiceCallId } = state
      // Without a recording or an id nothing is decided, and `isFinal` stays false.
      if (isFinal || !(started || starting) || !voiceCallId) return
      isFinal = true
      isKept = shouldKeepStartedRecording({ recording: true, connected })
      recording.on = false
      if (started) void inTurn(() => end(voiceCallId))
    },
  }
}

export type RecordingControl = ReturnType<typeof createRecordingControl>
