/** Hold a button and talk; the same with a recording that the server reads; the phone's own screen. */
export type SpeechInputMode = 'hold' | 'cloud_file' | 'system_activity'

/** What the user has said. Without a word in it the transcript is empty. */
export interface SpeechInputResult {
  transcript: string
  cancelled?: boolean
  errorCode?: string
  errorMessage?: string
  /** The phone's recording. It belongs to whoever got this result, who reads or discards it. */
  audioFilePath?: string
  audioMimeType?: string
  audioFilename?: string
  /** Put here by a caller that already holds the recording. */
  audioBlob?: Blob
  durationMs?: number
  inputMode?: SpeechInputMode
}

/** One utterance. */
export interface SpeechInputSession {
  start(): Promise<void>
  finish(): Promise<SpeechInputResult>
  abort(): Promise<SpeechInputResult>
}

export const DEFAULT_SPEECH_LANGUAGE = 'zh-CN'

export const cancelledSpeech = (): SpeechInputResult => ({ transcript: '', cancelled: true })
