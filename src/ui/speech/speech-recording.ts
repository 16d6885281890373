/*
 * Turns the recording named in a speech result into a Blob, and deletes the phone's file. Reading
 * uses the file up, so a caller either reads it once or discards it.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import { filledText, isNativeSpeechPluginAvailable, nativeSpeech } from './native-speech-plugin'
import type { SpeechInputResult } from './speech-types'

export interface SpeechRecording {
  blob: Blob
  mimeType: string
  filename?: string
}

const DEFAULT_TYPE = 'audio/mp4'

export function base64ToBlob(base64: string, type: string): Blob {
  // atob yields one character per byte, with codes from 0 to 255, so each code is the byte itself.
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))
  return new Blob([bytes], { type })
}

/** The phone gives its recording away once; the file is gone then. */
export async function readSpeechRecordingAudio(spoken: SpeechInputResult): Promise<SpeechRecording | null> {
  const { audioBlob, audioFilePath: path, audioMimeType, audioFilename: filename } = spoken
  // A recording already in memory wins; the phone is not asked, and a file is not deleted here.
  if (audioBlob) {
    return { blob: audioBlob, mimeType: audioMimeType || audioBlob.type || DEFAULT_TYPE, filename }
  }
  if (!detectPlatformRuntime().nativeShell || !path) return null
  try {
    const answer = await nativeSpeech().readAudioFile({ path })
    const mimeType = filledText(answer?.mimeType) ?? (audioMimeType || DEFAULT_TYPE)
    const base64 = filledText(answer?.base64)
    return base64 ? { blob: base64ToBlob(base64, mimeType), mimeType, filename } : null
  } finally {
    // Runs as well when reading throws or brings no data, so a failed read can't be repeated.
    // Nobody waits for the deletion.
    discardSpeechAudioFile(spoken)
  }
}

export function discardSpeechAudioFile({ audioFilePath: path }: SpeechInputResult): void {
  if (!path || !isNativeSpeechPluginAvailable()) return
  nativeSpeech()
    .deleteAudioFile({ path })
    .catch(() => undefined) // the phone clears its temporary files by itself, only later
}
