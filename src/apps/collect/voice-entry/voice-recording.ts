export interface VoiceRecording {
  blob: Blob
  mimeType: string
  durationMs: number
  previewUrl: string
  /** For whoever keeps it, once: when it was thrown away or has been uploaded. */
  cleanup(): void
}

export interface VoiceRecorderHandle {
  supportsPause: boolean
  pause(): Promise<void>
  resume(): Promise<void>
  /** How loud it is, from 0 to 1. Returns the function that stops telling. */
  onLevel(listener: (level: number) => void): () => void
  stop(): Promise<VoiceRecording>
  /** Throws away what was recorded. */
  abort(): Promise<void>
}
