/**
 * Writes samples between -1 and 1 as uncompressed 16-bit mono sound behind a 44-byte WAV header,
 * with every number little-endian.
 */
const HEADER_BYTES = 44
const BYTES_PER_SAMPLE = 2

export const WAV_TYPE = 'audio/wav'

/** One channel of 16 bits. */
export function encodeWav(samples: ArrayLike<number>, sampleRate = 16_000): Blob {
  const dataBytes = samples.length * BYTES_PER_SAMPLE
  const view = new DataView(new ArrayBuffer(HEADER_BYTES + dataBytes))
  const write = (at: number, text: string) => {
    for (let index = 0; index < text.length; index++) view.setUint8(at + index, text.charCodeAt(index))
  }
  write(0, 'RIFF')
  // The RIFF size leaves out its own first 8 bytes: 44 - 8 = 36, plus the data.
  view.setUint32(4, 36 + dataBytes, true)
  write(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, sampleRate, true)
  view.setUint32(28, sampleRate * BYTES_PER_SAMPLE, true)
  view.setUint16(32, BYTES_PER_SAMPLE, true)
  view.setUint16(34, 16, true)
  write(36, 'data')
  view.setUint32(40, dataBytes, true)
  for (let index = 0; index < samples.length; index++) {
    // Louder samples are clipped, since setInt16 would wrap them round to the opposite sign.
    const sample = Math.min(1, Math.max(-1, samples[index] ?? 0))
    // The 16-bit range is uneven: -1 becomes -32768, but 1 becomes 32767.
    view.setInt16(HEADER_BYTES + index * BYTES_PER_SAMPLE, sample * (sample < 0 ? 32_768 : 32_767), true)
  }
  return new Blob([view.buffer], { type: WAV_TYPE })
}
