import { wavHeader } from '../../src/ui/media/wav'

/** A mono file of 16-bit samples, each given by its time in seconds as a value from -1 to 1. */
export function wavFile(
  seconds: number,
  sampleRate: number,
  sampleAt: (time: number) => number,
): Uint8Array<ArrayBuffer> {
  const samples = Math.round(seconds * sampleRate)
  const bytes = new Uint8Array(44 + samples * 2)
  bytes.set(new Uint8Array(wavHeader(samples * 2, sampleRate)))
  const view = new DataView(bytes.buffer)
  for (let i = 0; i < samples; i++) {
    const value = Math.max(-1, Math.min(1, sampleAt(i / sampleRate)))
    view.setInt16(44 + i * 2, value * 32_767, true)
  }
  return bytes
}
