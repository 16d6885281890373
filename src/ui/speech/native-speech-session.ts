/*
 * Runs one recording on the phone's speech plugin: `start` listens for loudness and opens the
 * microphone, then `finish` returns the checked answer or `abort` discards it. Both ends remove
 * the loudness listener. The stop in progress is kept at module level, so that code outside the
 * session can wait until the phone has closed the recording.
 */
import { addPluginListener } from '@/platform/bridge'
import { trimmedText } from '@/platform/read-values'
import { filledText, NATIVE_SPEECH_PLUGIN, nativeSpeech } from './native-speech-plugin'
import {
  cancelledSpeech,
  type SpeechInputMode,
  type SpeechInputResult,
  type SpeechInputSession,
} from './speech-types'

export interface SpeechInputOptions {
  /** How loud the user speaks, from 0 to 1. */
  onLevel?: (level: number) => void
  inputMode?: SpeechInputMode
}

const MODES: readonly SpeechInputMode[] = ['hold', 'cloud_file', 'system_activity']
const DEFAULT_AUDIO_TYPE = 'audio/mp4'

/** A recording that is still being closed holds the phone's audio. */
let stopInFlight: Promise<unknown> | null = null

/** Resolves with the milliseconds that it took. */
export async function waitForNativeSpeechStop(): Promise<number> {
  if (!stopInFlight) return 0
  const startedAt = Date.now()
  // Only the end matters here; a failed stop is reported to the caller of `finish`.
  await stopInFlight.catch(() => undefined)
  return Date.now() - startedAt
}

export function clampSpeechLevel(level: unknown): number | null {
  // A loudness of 1.4 becomes 1 and -0.2 becomes 0; NaN or a string gives null, which `start`
  // ignores.
  return typeof level === 'number' && Number.isFinite(level) ? Math.min(1, Math.max(0, level)) : null
}

export class NativeSpeechSession implements SpeechInputSession {
  private started = false
  private aborted = false
  private stopLevels = (): void => undefined

  constructor(
    private readonly language: string,
    private readonly options: SpeechInputOptions,
  ) {}

  async start(): Promise<void> {
    // Reset before the first await, so an `abort` during any of the waits below is still seen once
    // the phone has started.
    this.aborted = false
    const { onLevel, inputMode } = this.options
    if ((await nativeSpeech().isAvailable())?.available !== true) {
      throw new Error('speech_recognition_unsupported')
    }
    // Registered before the recording starts, so that its first levels aren't missed.
    this.stopLevels = await addPluginListener<{ level?: unknown }>(
      NATIVE_SPEECH_PLUGIN,
      'speechInputLevel',
      (event) => {
        const level = clampSpeechLevel(event?.level)
        if (level !== null) onLevel?.(level)
      },
    )
    try {
      await nativeSpeech().start({ lang: this.language, ...(inputMode && { inputMode }) })
    } catch (error) {
      // No `finish` will follow a failed start, so the listener has to go here.
      this.endLevels()
      throw error
    }
    // Let go before the phone was ready: its microphone must not stay open.
    if (this.aborted) await this.abort()
    else this.started = true
  }

  async finish(): Promise<SpeechInputResult> {
    // After a first `finish` has cleared `started`, a second one gets an empty transcript and
    // doesn't stop the phone again.
    if (!this.started || this.aborted) return { transcript: '', cancelled: this.aborted }
    this.started = false
    const stop = nativeSpeech().stop()
    const settled = () => {
      // A later recording may have stored its own stop by now, which must stay.
      if (stopInFlight === stop) stopInFlight = null
    }
    stopInFlight = stop
    // Passing `settled` for both outcomes also handles a rejection on this branch; the `await`
    // below still throws it to the caller.
    stop.then(settled, settled)
    try {
      return readSpeechAnswer((await stop) ?? {})
    } finally {
      this.endLevels()
    }
  }

  async abort(): Promise<SpeechInputResult> {
    // Set before the await, so that a `start` still under way notices it.
    this.aborted = true
    this.started = false
    try {
      await nativeSpeech().abort()
      return cancelledSpeech()
    } finally {
      this.endLevels()
    }
  }

  private endLevels(): void {
    this.stopLevels()
    // With an empty function in place, a later call doesn't remove the same listener twice.
    this.stopLevels = () => undefined
  }
}

function readSpeechAnswer(answer: Record<string, unknown>): SpeechInputResult {
  if (answer.cancelled === true) return cancelledSpeech()
  return {
    transcript: trimmedText(answer.transcript),
    errorCode: filledText(answer.errorCode),
    errorMessage: filledText(answer.errorMessage),
    audioFilePath: filledText(answer.audioFilePath),
    audioMimeType: filledText(answer.audioMimeType) ?? DEFAULT_AUDIO_TYPE,
    audioFilename: filledText(answer.audioFilename),
    durationMs: typeof answer.durationMs === 'number' ? answer.durationMs : undefined,
    inputMode: MODES.find((mode) => mode === answer.inputMode),
  }
}
