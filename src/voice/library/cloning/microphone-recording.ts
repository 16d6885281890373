/*
 * Records a microphone stream as mono blocks of samples and joins them into one WAV. `chunks` is
 * live: it grows until `stop()`, after which it goes with `sampleRate` to `encodeMonoWav`.
 */
import { encodeWav } from '@/ui/media/wav'

const BLOCK_SAMPLES = 4096
const LEVEL_GAIN = 12

export interface MicrophoneRecording {
  chunks: Float32Array[]
  sampleRate: number
  stop(): void
}

type AudioWindow = Window & { webkitAudioContext?: typeof AudioContext }

/** Keeps what the microphone hears, and tells of each block how loud it was. */
export function recordMicrophone(
  stream: MediaStream,
  onLoudness: (loudness: number) => void,
): MicrophoneRecording {
  const Context = window.AudioContext ?? (window as AudioWindow).webkitAudioContext
  if (!Context) throw new Error('当前设备不支持录音')
  const context = new Context()
  const chunks: Float32Array[] = []
  const source = context.createMediaStreamSource(stream)
  const processor = context.createScriptProcessor(BLOCK_SAMPLES, 1, 1)
  processor.onaudioprocess = ({ inputBuffer, outputBuffer }) => {
    // Copied, because the browser may reuse the buffer once the handler returns.
    const block = inputBuffer.getChannelData(0).slice()
    chunks.push(block)
    const power = block.reduce((sum, sample) => sum + sample * sample, 0) / block.length
    // Root mean square, amplified and capped: a steady 0.05 gives 0.05 × 12 = 0.6, and from about
    // 0.084 on it is 1.
    onLoudness(Math.min(1, Math.sqrt(power) * LEVEL_GAIN))
    outputBuffer.getChannelData(0).fill(0)
  }
  // Some browsers call the handler only while the processor leads to the destination; the zeroed
  // output keeps the microphone from being heard.
  source.connect(processor).connect(context.destination)
  return {
    chunks,
    sampleRate: context.sampleRate,
    stop() {
      // The stream's own tracks are not stopped here.
      processor.onaudioprocess = null
      source.disconnect()
      processor.disconnect()
      context.close().catch(() => undefined)
    },
  }
}

export function encodeMonoWav(chunks: readonly Float32Array[], sampleRate: number): Blob {
  const samples = new Float32Array(chunks.reduce((sum, { length }) => sum + length, 0))
  let at = 0
  for (const chunk of chunks) {
    samples.set(chunk, at)
    at += chunk.length
  }
  return encodeWav(samples, sampleRate)
}
