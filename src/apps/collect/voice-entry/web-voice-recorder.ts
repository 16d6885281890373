import { encodeWav, WAV_TYPE } from './encode-wav'
import { ALREADY_ENDED_TEXT, LevelListeners } from './level-listeners'
import { captureMicrophone } from './microphone-capture'
import type { VoiceRecorderHandle } from './voice-recording'

const SAMPLE_RATE = 16_000
/** Ordinary speech fills about a fifth of what a microphone can tell. */
const GAIN = 5

export async function startWebVoiceRecorder(
  maxDurationMs: number,
  capture = captureMicrophone,
): Promise<VoiceRecorderHandle> {
  const levels = new LevelListeners()
  const samples: number[] = []
  let startedAt = Date.now()
  let pausedMs = 0
  let pausedAt: number | null = null
  let hasEnded = false

  const endCapture = await capture((block, sampleRate) => {
    if (hasEnded || pausedAt !== null) return
    levels.tell(takeSamples(samples, block, sampleRate))
  })
  startedAt = Date.now()

  function resume(): void {
    if (pausedAt !== null) pausedMs += Date.now() - pausedAt
    pausedAt = null
  }
  function end(): void {
    hasEnded = true
    endCapture()
    levels.clear()
  }

  return {
    supportsPause: true,
    onLevel: levels.add,
    async pause() {
      pausedAt ??= Date.now()
    },
    async resume() {
      resume()
    },
    async stop() {
      if (hasEnded) throw new Error(ALREADY_ENDED_TEXT)
      resume()
      const durationMs = Math.round(Math.min(maxDurationMs, Date.now() - startedAt - pausedMs))
      end()
      const blob = encodeWav(samples, SAMPLE_RATE)
      const previewUrl = URL.createObjectURL(blob)
      return {
        blob,
        mimeType: WAV_TYPE,
        durationMs,
        previewUrl,
        cleanup: () => URL.revokeObjectURL(previewUrl),
      }
    },
    async abort() {
      if (!hasEnded) end()
    },
  }
}

/** Appends the block at the recording's own rate, and tells how loud it was. */
export function takeSamples(samples: number[], block: Float32Array, sampleRate: number): number {
  const step = sampleRate / SAMPLE_RATE
  let power = 0
  for (let at = 0; at < block.length; at += step) {
    const sample = block[Math.min(block.length - 1, Math.floor(at))] ?? 0
    samples.push(sample)
    power += sample * sample
  }
  return Math.min(1, GAIN * Math.sqrt(power / Math.max(1, block.length)))
}
