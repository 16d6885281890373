/*
 * Records the microphone in memory and turns the sound into a WAV blob when stopped. Captured
 * blocks are resampled, kept and measured for loudness, unless pausedAt or hasEnded says that they
 * don't count. A recording ends once: after that stop throws and abort does nothing.
 */
import { encodeWav, WAV_TYPE } from '@/ui/media/wav'
import { ALREADY_ENDED_TEXT, LevelListeners } from './level-listeners'
import { captureMicrophone, SAMPLE_RATE } from './microphone-capture'
import type { VoiceRecorderHandle } from './voice-recording'

/** Ordinary speech fills about a fifth of what a microphone can tell. */
const GAIN = 5

export async function startWebVoiceRecorder(
  maxDurationMs: number,
  capture = captureMicrophone,
): Promise<VoiceRecorderHandle> {
  const levels = new LevelListeners()
  const blocks: Float32Array[] = []
  const resample = createResampler()
  let startedAt = Date.now()
  let pausedMs = 0
  let pausedAt: number | null = null
  let hasEnded = false

  const endCapture = await capture((block, sampleRate) => {
    // Dropped before the resampler sees them, so its position stays right for the next block that
    // is kept.
    if (hasEnded || pausedAt !== null) return
    const taken = resample(block, sampleRate)
    blocks.push(taken)
    levels.tell(levelOf(taken, block.length))
  })
  // Set again because getting the microphone may take a while, which isn't part of the recording.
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
      // A second pause keeps the first moment, or the time between would count as recorded.
      pausedAt ??= Date.now()
    },
    async resume() {
      resume()
    },
    async stop() {
      if (hasEnded) throw new Error(ALREADY_ENDED_TEXT)
      // Closes a pause that is still open, so its time is taken off the length below.
      resume()
      const durationMs = Math.round(Math.min(maxDurationMs, Date.now() - startedAt - pausedMs))
      end()
      const blob = encodeWav(joined(blocks), SAMPLE_RATE)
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

/** Brings blocks to the recording's own rate, each going on where the one before ended. */
export function createResampler(): (block: Float32Array, sampleRate: number) => Float32Array {
  // Where in the coming block the next sample is due. It can lie beyond that block's end, and then
  // the block gives nothing.
  let next = 0
  return (block, sampleRate) => {
    const step = sampleRate / SAMPLE_RATE
    const start = next
    const taken = new Float32Array(Math.max(0, Math.ceil((block.length - start) / step)))
    // Five samples at step 3 give those at 0 and 3; the next is due at 6, which is 1 in the
    // following block.
    next += taken.length * step - block.length
    return taken.map((_, index) => block[Math.min(block.length - 1, Math.floor(start + index * step))] ?? 0)
  }
}

function levelOf(taken: Float32Array, blockLength: number): number {
  const power = taken.reduce((sum, sample) => sum + sample * sample, 0)
  return Math.min(1, GAIN * Math.sqrt(power / Math.max(1, blockLength)))
}

function joined(blocks: readonly Float32Array[]): Float32Array {
  const samples = new Float32Array(blocks.reduce((sum, { length }) => sum + length, 0))
  let at = 0
  for (const block of blocks) {
    samples.set(block, at)
    at += block.length
  }
  return samples
}
