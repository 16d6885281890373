/*
 * Takes the result of a finished recording and either sends it or tells the user why not. hear
 * leaves at once for a cancelled result, passes errors to takeEngineError, and asks transcribe for
 * words when a cloud recording on Android came without them. A recording that isn't sent because
 * of an error or missing words has its file discarded.
 */
import type { Ref } from 'vue'
import { speechFailureText } from '@/ui/speech/speech-errors'
import { discardSpeechAudioFile, readSpeechRecordingAudio } from '@/ui/speech/speech-recording'
import type { SpeechInputMode, SpeechInputResult } from '@/ui/speech/speech-types'
import { speechTranscribeErrorText, transcribeSpeechFile } from '@/ui/speech/transcribe-speech-file'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { isAndroidClient } from '../room-platform'
import type { SpokenTo } from '../sending/use-voice-message'

/** What becomes of an utterance: a message, or a word about what went wrong. */
export function useHeardSpeech(
  speechInputMode: Readonly<Ref<SpeechInputMode>>,
  takeEngineError: (error: string) => Promise<boolean>,
  sendSpokenMessage: (spoken: SpeechInputResult, to: SpokenTo) => void,
) {
  /** The recording with the words that the server has heard in it; null when the user was told why not. */
  async function transcribe(spoken: SpeechInputResult): Promise<SpeechInputResult | null> {
    const recording = await readSpeechRecordingAudio(spoken).catch(() => null)
    if (!recording) {
      discardSpeechAudioFile(spoken)
      showCwGlobalToast(speechFailureText(spoken, '录音失败，请重试'))
      return null
    }
    const { blob: audioBlob, mimeType: audioMimeType, filename: audioFilename } = recording
    try {
      const transcript = await transcribeSpeechFile(audioBlob, audioFilename || undefined)
      // The audio travels on as a blob from here, so the file path is taken out.
      return { ...spoken, transcript, audioBlob, audioMimeType, audioFilename, audioFilePath: undefined }
    } catch (error) {
      showCwGlobalToast(speechTranscribeErrorText(error instanceof Error ? error.message : ''))
      return null
    }
  }

  return async function hear(answer: SpeechInputResult, to: SpokenTo): Promise<void> {
    if (answer.cancelled) return
    if (answer.errorCode) {
      discardSpeechAudioFile(answer)
      const isTaken = await takeEngineError(answer.errorCode)
      // Shown only when takeEngineError hasn't already told the user something.
      if (!isTaken) showCwGlobalToast(speechFailureText(answer, '语音识别失败'))
      return
    }
    // Trimmed first, so that a transcript of mere spaces counts as empty.
    let spoken: SpeechInputResult | null = { ...answer, transcript: answer.transcript.trim() }
    // Either mode is enough: the one the recording was made in or the one set now.
    const isCloud = [answer.inputMode, speechInputMode.value].includes('cloud_file')
    if (!spoken.transcript && isCloud && isAndroidClient()) spoken = await transcribe(spoken)
    // Null means that transcribe has already shown its own message.
    if (!spoken) return
    if (spoken.transcript) return sendSpokenMessage(spoken, to)
    discardSpeechAudioFile(spoken)
    showCwGlobalToast(speechFailureText(spoken, '未识别到内容'))
  }
}
