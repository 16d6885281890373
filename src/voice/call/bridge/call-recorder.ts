/*
 * Asks the phone to record calls and follows the files it writes, whose events may arrive after
 * the call is over. Starting a recording sets up the listeners first; each finished file is then
 * reported, settled, and either deleted or kept and announced. Compression is only reported.
 */
import { trimmedText, type Dictionary } from '@/platform/read-values'
import {
  consumeDiscardedCallRecording,
  noteCallRecordingSaveResult,
  rememberKeptCallRecording,
  settleCallRecording,
} from '../../data/call-recordings'
import { flushVoiceCallTelemetryNow, reportVoiceCallStep } from '../../data/call-telemetry'
import { deleteVoiceCallRecording } from '../../data/delete-voice-call-recording'
import { announceCallRecordingNotice } from '../../data/recording-notice'
import { isRealtimeVoiceCallRecordingV1 } from './capabilities'
import { onNativeVoice, tryNativeVoice } from './native-voice'

let listening: Promise<unknown> | null = null

/** True once the phone records the call. */
export async function startVoiceCallRecording(voiceCallId: string): Promise<boolean> {
  if (!isRealtimeVoiceCallRecordingV1()) return false
  // Listening comes before recording, so that even a very short recording can't finish unheard.
  await listenForFiles()
  return (await tryNativeVoice('startCallRecording', { voiceCallId }))?.ok === true
}

export async function pauseVoiceCallRecording(): Promise<void> {
  if (isRealtimeVoiceCallRecordingV1()) await tryNativeVoice('pauseCallRecording')
}

export async function resumeVoiceCallRecording(): Promise<void> {
  if (isRealtimeVoiceCallRecordingV1()) await tryNativeVoice('resumeCallRecording')
}

export async function stopVoiceCallRecording(): Promise<void> {
  await tryNativeVoice('stopCallRecording')
}

let lastListening: Promise<unknown> = Promise.resolve()

/** Whether a page plays the recording, which the phone then leaves where it is. One after another. */
export function setVoiceCallRecordingListening(voiceCallId: string, isListening: boolean): Promise<void> {
  // Each message waits until the one before is answered. Otherwise a quick true and false for the
  // same call could overtake each other and leave the phone with the wrong state.
  const told = lastListening.then(async () => {
    await tryNativeVoice('setCallRecordingListening', { voiceCallId, listening: isListening })
  })
  lastListening = told
  return told
}

/** A recording outlives its call by the time that its file takes. */
async function listenForFiles(): Promise<void> {
  // The promise is stored before anything is awaited, so two starts at once share one pair of
  // listeners. A failure is only logged and clears it again: this recording still starts, and the
  // next start tries anew.
  listening ??= Promise.all([
    onNativeVoice('callRecordingFinished', finish),
    onNativeVoice('callRecordingCompressed', ({ voiceCallId, ok, ...detail }) => {
      const samples = typeof detail.samples === 'number' ? detail.samples : null
      const wavDeleted = detail.wavDeleted === true
      const { reason = null, container = null } = detail
      reportFile('compress', ok === true, { voiceCallId, reason, samples, container, wavDeleted })
    }),
  ]).catch((error: unknown) => {
    listening = null
    console.warn('[voice-call] recordings are not followed:', error)
  })
  await listening
}

function finish({ voiceCallId, ok, reason }: Dictionary): void {
  const id = trimmedText(voiceCallId)
  if (!id) return
  reportFile('wav', ok === true, { voiceCallId: id, reason: trimmedText(reason) || null })
  settleCallRecording(id)
  // Whoever discarded the recording did so before its file was complete, so it is deleted here and
  // neither kept nor announced. A failed file goes on below, with ok false noted as its result.
  if (consumeDiscardedCallRecording(id)) {
    void deleteVoiceCallRecording(id)
    return
  }
  rememberKeptCallRecording(id)
  noteCallRecordingSaveResult(id, ok === true, reason)
  announceCallRecordingNotice(id)
}

/**
 * Builds names such as 'recording.wav.failed', sent as a warning, and flushes at once instead of
 * waiting for later steps.
 */
function reportFile(kind: 'wav' | 'compress', ok: boolean, detail: Dictionary): void {
  reportVoiceCallStep(`recording.${kind}.${ok ? 'ok' : 'failed'}`, detail, ok ? 'info' : 'warn')
  flushVoiceCallTelemetryNow()
}
