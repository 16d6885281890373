/*
 * Hands the phone's audio over between recording and the page's own sounds. Both exported
 * functions take the same path: wait for a recording that is still being closed, call the plugin,
 * and turn its answer or failure into a report.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import { nativeSpeech } from './native-speech-plugin'
import { waitForNativeSpeechStop } from './native-speech-session'
import { isPluginNotImplementedError, speechPluginErrorCode } from './speech-errors'

export interface SpeechPlaybackReport {
  skipped?: 'not_native' | 'native_method_missing'
  /** What the phone answered. */
  native?: unknown
  errorCode?: string
  errorMessage?: string
  elapsedMs: number
  waitedForNativeStopMs?: number
}

/** A phone has one audio session, which recording and playing take in turns. */
async function handOver(
  method: 'releaseWebMediaPlayback' | 'preparePlayback',
): Promise<SpeechPlaybackReport> {
  if (!detectPlatformRuntime().nativeShell) return { skipped: 'not_native', elapsedMs: 0 }
  const startedAt = Date.now()
  // Has to come before the plugin call, or playback would be prepared while the recording is still
  // open. The wait counts in elapsedMs too: 300 ms of waiting and 50 ms of calling give about 350.
  const waitedForNativeStopMs = await waitForNativeSpeechStop()
  const outcome = await nativeSpeech()
    [method]()
    .then((native) => ({ native }), describeFailure)
  return { ...outcome, elapsedMs: Date.now() - startedAt, waitedForNativeStopMs }
}

function describeFailure(error: unknown): Partial<SpeechPlaybackReport> {
  // A phone app without the method is reported as skipped, with no error code.
  if (isPluginNotImplementedError(error)) return { skipped: 'native_method_missing' }
  const errorMessage = error instanceof Error ? error.message : String(error)
  return { errorCode: speechPluginErrorCode(error), errorMessage }
}

/** After the page's sound has ended. */
export function releaseSpeechWebMediaPlayback(): Promise<SpeechPlaybackReport> {
  return handOver('releaseWebMediaPlayback')
}

/** Before the page plays a sound. */
export function prepareSpeechPlayback(): Promise<SpeechPlaybackReport> {
  return handOver('preparePlayback')
}
