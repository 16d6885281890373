/** A mono file of 16-bit samples, each given by its time in seconds as a value from -1 to 1. */
export function wavFile(
  seconds: number,
  sampleRate: number,
  sampleAt: (time: number) => number,
): Uint8Array<ArrayBuffer> {
  const samples = Math.round(seconds * sampleRate)
  const bytes = new Uint8Array(44 + samples * 2)
  const view = new DataView(bytes.buffer)
  const write = (at: number, word: string) => bytes.set(new TextEncoder().encode(word), at)
  write(0, 'RIFF')
  view.setUint32(4, 36 + samples * 2, true)
  write(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, sampleRate, true)
  view.setUint32(28, sampleRate * 2, true)
  view.setUint16(32, 2, true)
  view.setUint16(34, 16, true)
  write(36, 'data')
  view.setUint32(40, samples * 2, true)
  for (let i = 0; i < samples; i++) {
    const value = Math.max(-1, Math.min(1, sampleAt(i / sampleRate)))
    view.setInt16(44 + i * 2, value * 32_767, true)
  }
  return bytes
}
