/*
 * Synthesises a wordless voice. `speakLine` cuts the text into letters and pauses, gives each its
 * own stretch of samples and joins them into 16-bit sound; `sing` shapes each letter from
 * harmonics of the voice's pitch, so the same text and voice give the same sound.
 */
import { pitchOf } from '../people/voices'

const SYLLABLE_S = 0.21
const PAUSE_S = 0.26
const PAUSES = /[\s，。！？、；：…,.!?;:~—-]/
const SILENT = /[^\p{L}\p{N}]/u
/** The two strongest tones of a, o, e, i, u. */
const VOWELS = [
  [780, 1250],
  [520, 920],
  [480, 1750],
  [310, 2250],
  [340, 780],
] as const

/** Speaks a line without its words: one syllable for each letter, with the melody of talk. */
export function speakLine(
  voice: string,
  text: string,
  sampleRate: number,
  { speed = 1, volume = 1 }: { speed?: number; volume?: number } = {},
): Int16Array {
  const pitch = pitchOf(voice)
  // Symbols that are neither letters, digits nor pauses take no time at all, and 160 entries cap
  // the length.
  const letters = [...text].filter((letter) => PAUSES.test(letter) || !SILENT.test(letter)).slice(0, 160)
  const isLatin = /^[\p{ASCII}\s]+$/u.test(text)
  // Latin words have many letters to a syllable, so each lasts about 0.08 s instead of 0.21.
  const pace = Math.min(2, Math.max(0.5, speed)) * (isLatin ? 2.6 : 1)
  const parts = letters.map((letter, at) => {
    const isPause = PAUSES.test(letter)
    const samples = new Float32Array(Math.round(((isPause ? PAUSE_S : SYLLABLE_S) / pace) * sampleRate))
    return isPause ? samples : sing(samples, letter, pitch * (1.12 - 0.2 * (at / letters.length)), sampleRate)
  })
  const line = new Int16Array(parts.reduce((sum, part) => sum + part.length, 0))
  let at = 0
  const level = Math.min(1.5, Math.max(0, volume)) * 32_767
  for (const part of parts) for (const value of part) line[at++] = value * level
  return line
}

function sing(samples: Float32Array, letter: string, pitch: number, sampleRate: number): Float32Array {
  const code = sumOf(letter)
  const formants = VOWELS[code % VOWELS.length] as readonly [number, number]
  const tone = ((code >> 3) % 4) - 1.5
  const harmonics = Array.from({ length: Math.floor(3200 / pitch) }, (_, index) => {
    const frequency = (index + 1) * pitch
    const nearness = formants.reduce(
      (sum, formant) => sum + Math.exp(-(((frequency - formant) / 160) ** 2)),
      0.04,
    )
    return nearness / Math.sqrt(index + 1)
  })
  // The strengths then add up to at most 0.5, so even at the highest volume of 1.5 a sample stays
  // within 16 bits.
  const loudness = 0.5 / harmonics.reduce((sum, strength) => sum + strength, 0)
  let phase = 0
  return samples.map((_, index) => {
    const place = index / samples.length
    // Adding up the phase lets the pitch glide without jumps in the wave.
    phase += (2 * Math.PI * pitch * (1 + 0.07 * tone * (place - 0.5))) / sampleRate
    const value = harmonics.reduce((sum, strength, at) => sum + strength * Math.sin(phase * (at + 1)), 0)
    return value * loudness * Math.sin(Math.PI * place) ** 0.6
  })
}

const sumOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter.codePointAt(0) ?? 0), 0)
