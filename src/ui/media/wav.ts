/**
 * Turns numeric samples into a WAV blob: encodeWav clamps and converts them, then puts the 44-byte
 * header from wavHeader in front. All numbers are little-endian, as the format demands.
 */
const BYTES_PER_SAMPLE = 2

export const WAV_TYPE = 'audio/wav'

/** What stands before the samples of a file with one channel of 16 bits. */
export function wavHeader(dataBytes: number, sampleRate: number): ArrayBuffer {
  const view = new DataView(new ArrayBuffer(44))
  const write = (at: number, word: string) =>
    [...word].forEach((letter, index) => view.setUint8(at + index, letter.charCodeAt(0)))
  write(0, 'RIFF')
  // Counts what follows these first 8 bytes: 36 of header plus the data.
  view.setUint32(4, 36 + dataBytes, true)
  write(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, sampleRate, true)
  view.setUint32(28, sampleRate * BYTES_PER_SAMPLE, true)
  view.setUint16(32, BYTES_PER_SAMPLE, true)
  view.setUint16(34, 8 * BYTES_PER_SAMPLE, true)
  write(36, 'data')
  view.setUint32(40, dataBytes, true)
  return view.buffer
}

/** Samples from -1 to 1, in one channel of 16 bits. */
export function encodeWav(samples: ArrayLike<number>, sampleRate = 16_000): Blob {
  const data = new DataView(new ArrayBuffer(samples.length * BYTES_PER_SAMPLE))
  for (let index = 0; index < samples.length; index++) {
    const sample = Math.min(1, Math.max(-1, samples[index] ?? 0))
    // The 16-bit range is lopsided: -1 becomes -32768, but 1 times 32768 would wrap round to
    // -32768, so positive samples use 32767.
    data.setInt16(index * BYTES_PER_SAMPLE, sample * (sample < 0 ? 32_768 : 32_767), true)
  }
  return new Blob([wavHeader(data.byteLength, sampleRate), data], { type: WAV_TYPE })
}
