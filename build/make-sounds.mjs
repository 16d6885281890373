// Writes the app's few sounds. Run by hand after a change: node build/make-sounds.mjs
import { writeFileSync } from 'node:fs'

const SIGNAL = { rate: 11_025, bytes: 1 }
const EFFECT = { rate: 22_050, bytes: 2 }

/** Mono, and no finer than its use asks for: signals repeat, effects have quiet tails. */
function wav(seconds, sampleAt, { rate, bytes } = SIGNAL) {
  const length = Math.round(seconds * rate)
  const file = Buffer.alloc(44 + length * bytes)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + length * bytes, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate * bytes, 28)
  file.writeUInt16LE(bytes, 32)
  file.writeUInt16LE(8 * bytes, 34)
  file.write('data', 36)
  file.writeUInt32LE(length * bytes, 40)
  for (let n = 0; n < length; n++) {
    const value = Math.max(-1, Math.min(1, sampleAt(n / rate)))
    if (bytes === 1) file[44 + n] = Math.round(128 + 120 * value)
    else file.writeInt16LE(Math.round(32_000 * value), 44 + 2 * n)
  }
  return file
}

const tone = (frequency, t) => Math.sin(2 * Math.PI * frequency * t)
/** Rises fast and dies away, like something struck. */
const struck = (t, from, decay) =>
  t < from ? 0 : Math.min(1, (t - from) * 200) * Math.exp(-(t - from) / decay)

/** Swells and ebbs away between two moments. */
const swell = (t, from, to) => (t < from || t > to ? 0 : Math.sin((Math.PI * (t - from)) / (to - from)) ** 2)

/** Paper and air: noise around a frequency that may move. The same each time, so that files don't change. */
function rustle(frequencyAt, sharpness = 0.5) {
  let seed = 1
  let low = 0
  let band = 0
  return (t) => {
    seed = (seed * 48_271) % 2_147_483_647
    const noise = seed / 1_073_741_824 - 1
    const step = 2 * Math.sin((Math.PI * Math.min(frequencyAt(t), 3_600)) / EFFECT.rate)
    low += step * band
    band += step * (noise - low - sharpness * band)
    return band
  }
}

const glide = rustle((t) => 700 + 5_200 * t)
const unfold = rustle((t) => 2_400 + 700 * Math.sin(60 * t), 0.9)
const slide = rustle((t) => 1_300 + 4_400 * t, 0.7)

/** A coin's own overtones; each bounce is weaker and shorter. */
const coin = (t, from, strength) =>
  strength *
  [2_093, 3_322, 5_274, 7_040].reduce(
    (sum, frequency, n) =>
      sum + (tone(frequency, t - from) * struck(t, from, 0.16 / (1 + n * 0.7))) / (1.4 + n),
    0,
  )

const sounds = {
  'src/voice/data/voice-call-ringback.wav': wav(
    4,
    (t) =>
      0.28 *
      (tone(523.25, t) * struck(t, 0, 0.5) +
        tone(659.25, t) * struck(t, 0.32, 0.5) +
        tone(784, t) * struck(t, 0.64, 0.7)),
  ),
  'src/core/sounds/letter-send.wav': wav(
    0.75,
    (t) =>
      0.55 * glide(t) * swell(t, 0, 0.5) +
      0.2 * tone(1_046.5, t) * struck(t, 0.34, 0.09) +
      0.2 * tone(1_568, t) * struck(t, 0.42, 0.11),
    EFFECT,
  ),
  'src/core/sounds/coin-drop.wav': wav(
    0.8,
    (t) => 0.5 * (coin(t, 0, 1) + coin(t, 0.13, 0.6) + coin(t, 0.22, 0.36) + coin(t, 0.28, 0.2)),
    EFFECT,
  ),
  'src/core/sounds/letter-open.wav': wav(
    0.5,
    (t) => 0.6 * unfold(t) * (swell(t, 0, 0.14) + 0.5 * swell(t, 0.12, 0.24) + 0.9 * swell(t, 0.22, 0.5)),
    EFFECT,
  ),
  'src/core/sounds/letter-extract.wav': wav(
    0.45,
    (t) => 0.5 * slide(t) * swell(t, 0, 0.45) * (0.8 + 0.2 * tone(38, t)),
    EFFECT,
  ),
}

for (const [path, data] of Object.entries(sounds)) writeFileSync(new URL(`../${path}`, import.meta.url), data)
