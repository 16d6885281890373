/*
 * Makes a loopable-length background sound from random noise, one setting for each scene, and
 * picks a scene by the minute.
 */
import { wavFile } from '../art/wav'

const SECONDS = 20
const SAMPLE_RATE = 16_000

/** What is to be heard while two keep each other company: noise, smoothed and swelling. */
const SCENES = {
  rain: { smoothness: 0.35, swell: 0.15, period: 5 },
  waves: { smoothness: 0.06, swell: 0.85, period: 10 },
} as const

export type AmbientScene = keyof typeof SCENES
const names = Object.keys(SCENES) as AmbientScene[]

/**
 * Each scene holds for two minutes: 0 and 1 give rain, 2 and 3 waves, 4 rain again.
 */
export function sceneAt(minute: number): AmbientScene {
  return names[Math.floor(minute / 2) % names.length] as AmbientScene
}

export function ambientSound(name: string): Uint8Array<ArrayBuffer> | null {
  const scene = names.find((each) => each === name)
  if (!scene) return null
  const { smoothness, swell, period } = SCENES[scene]
  let level = 0
  return wavFile(SECONDS, SAMPLE_RATE, (time) => {
    // `level` carries over between samples, so a smaller smoothness follows the noise more slowly
    // and sounds duller.
    level += (Math.random() * 2 - 1 - level) * smoothness
    const wave = 1 - swell * (0.5 + 0.5 * Math.cos((2 * Math.PI * time) / period))
    const edge = Math.min(1, time, SECONDS - time)
    return (level / Math.sqrt(smoothness)) * wave * edge * 0.5
  })
}
