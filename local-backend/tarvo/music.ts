import { wavFile } from '../art/wav'

const SAMPLE_RATE = 16_000
const BARS = 8
/** Semitones above the ground note: no two of these sound wrong together. */
const PENTATONIC = [0, 2, 4, 7, 9, 12, 14, 16]

interface Tune {
  beat: number
  ground: number
  /** A step of the scale for each half beat; a dot rests. */
  melody: string
  hasPad: boolean
}

const TUNES: Readonly<Record<string, Tune>> = {
  'day-1': { beat: 60 / 92, ground: 261.6, melody: '0.2.4.2.5.4.2.1.0.2.4.5.7.5.4.2.', hasPad: false },
  'day-2': { beat: 60 / 92, ground: 293.7, melody: '4.5.7..54.2.0.1.2.4..52.1.0...2.', hasPad: false },
  'night-1': { beat: 60 / 68, ground: 220, melody: '0...4...2...1...0...5...4...2...', hasPad: true },
  'night-2': { beat: 60 / 68, ground: 196, melody: '4...2...5...4...1...2...0.......', hasPad: true },
}

const made = new Map<string, Uint8Array<ArrayBuffer>>()

/** Softly plucked strings that go round, at night over a low hum; null for a name without a tune. */
export function playTune(name: string): Uint8Array<ArrayBuffer> | null {
  const tune = TUNES[name]
  if (!tune) return null
  if (!made.has(name)) made.set(name, render(tune))
  return made.get(name)!
}

function render({ beat, ground, melody, hasPad }: Tune): Uint8Array<ArrayBuffer> {
  const half = beat / 2
  const length = half * melody.length * (BARS / 4)
  const notes = [...melody.repeat(BARS / 4)].flatMap((step, at) =>
    step === '.' ? [] : [{ from: at * half, pitch: ground * 2 ** (PENTATONIC[Number(step)]! / 12) }],
  )
  return wavFile(length, SAMPLE_RATE, (time) => {
    let value = 0
    for (const { from, pitch } of notes) {
      // What still sounds at the end goes on at the beginning, so that the round has no seam.
      const age = (time - from + length) % length
      if (age > 3) continue
      const wave = Math.sin(2 * Math.PI * pitch * age) + 0.3 * Math.sin(4 * Math.PI * pitch * age)
      value += wave * Math.exp(-age * 2.6) * Math.min(1, age * 200) * 0.24
    }
    if (hasPad) value += Math.sin(((2 * Math.PI * Math.round((ground / 2) * length)) / length) * time) * 0.07
    return value
  })
}
