/**
 * Builds a WAV file in memory: a 44-byte header, then samples that stay at the zeros a new buffer
 * is filled with.
 */
const SAMPLE_RATE = 48_000
const BYTES_PER_SAMPLE = 2
const HEADER_BYTES = 44

/** Silence of this length, in one channel of 16 bits. */
export function silentWav(ms: number): Blob {
  // 10 ms gives 480 samples and 960 data bytes; 0 ms still gives one sample, so the data is never
  // empty.
  const samples = Math.max(1, Math.round((SAMPLE_RATE * ms) / 1000))
  const dataBytes = samples * BYTES_PER_SAMPLE
  const view = new DataView(new ArrayBuffer(HEADER_BYTES + dataBytes))
  const write = (offset: number, tag: string) =>
    [...tag].forEach((letter, index) => view.setUint8(offset + index, letter.charCodeAt(0)))
  write(0, 'RIFF')
  // The RIFF size leaves out its own first 8 bytes: 44 - 8 = 36.
  view.setUint32(4, 36 + dataBytes, true)
  write(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, SAMPLE_RATE, true)
  view.setUint32(28, SAMPLE_RATE * BYTES_PER_SAMPLE, true)
  view.setUint16(32, BYTES_PER_SAMPLE, true)
  view.setUint16(34, 8 * BYTES_PER_SAMPLE, true)
  write(36, 'data')
  view.setUint32(40, dataBytes, true)
  return new Blob([view.buffer], { type: 'audio/wav' })
}
