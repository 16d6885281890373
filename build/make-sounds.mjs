// Writes the app's few sounds. Run by hand after a change: node build/make-sounds.mjs
import { writeFileSync } from 'node:fs'

const RATE = 11_025

/** 8-bit mono, small and good enough for signals. */
function wav(seconds, sampleAt) {
  const length = Math.round(seconds * RATE)
  const file = Buffer.alloc(44 + length)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + length, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE, 28)
  file.writeUInt16LE(1, 32)
  file.writeUInt16LE(8, 34)
  file.write('data', 36)
  file.writeUInt32LE(length, 40)
  for (let n = 0; n < length; n++) {
    file[44 + n] = Math.round(128 + 120 * Math.max(-1, Math.min(1, sampleAt(n / RATE))))
  }
  return file
}

const tone = (frequency, t) => Math.sin(2 * Math.PI * frequency * t)
/** Rises fast and dies away, like something struck. */
const struck = (t, from, decay) =>
  t < from ? 0 : Math.min(1, (t - from) * 200) * Math.exp(-(t - from) / decay)

const sounds = {
  'src/voice/data/voice-call-ringback.wav': wav(
    4,
    (t) =>
      0.28 *
      (tone(523.25, t) * struck(t, 0, 0.5) +
        tone(659.25, t) * struck(t, 0.32, 0.5) +
        tone(784, t) * struck(t, 0.64, 0.7)),
  ),
}

for (const [path, data] of Object.entries(sounds)) writeFileSync(new URL(`../${path}`, import.meta.url), data)
