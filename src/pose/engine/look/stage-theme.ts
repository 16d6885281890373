/*
 * Settles which look the stage has and keeps the dezaz night, both in memory and in storage.
 * `STAGE_THEME` is fixed when the module loads, so window flags must be set before that. The state
 * in memory and the stored preference don't update each other; a caller has to set both.
 */
import { type KeyValueStorage, LocalStorageAdapter } from '@/platform/storage'

export type StageTheme = 'legacy' | 'film' | 'dezaz'

interface ThemeFlags {
  readonly __LEGACY_THEME__?: unknown
  readonly __FILM_THEME__?: unknown
}

/** A page of its own chooses another look by window flags; the app never does. */
export function resolveStageTheme(
  flags: ThemeFlags | undefined = typeof window === 'undefined' ? undefined : (window as ThemeFlags),
): StageTheme {
  if (flags?.__LEGACY_THEME__ === true) return 'legacy'
  return flags?.__FILM_THEME__ === true ? 'film' : 'dezaz'
}

export const STAGE_THEME = resolveStageTheme()

let night = false

/** Whether the dezaz stage shows its night. */
export const isDezazNight = (): boolean => night

export function setDezazNightState(value: boolean): void {
  night = value
}

const SKY_KEY = 'couple-selfie-dezaz-sky'

export function readDezazNightPreference(
  theme: StageTheme = STAGE_THEME,
  storage: KeyValueStorage = new LocalStorageAdapter(),
): boolean {
  if (theme !== 'dezaz' || typeof window === 'undefined') return false
  try {
    // A missing or unknown entry counts as day.
    return storage.getItem(SKY_KEY) === 'night'
  } catch {
    return false
  }
}

export function writeDezazNightPreference(
  isNight: boolean,
  storage: KeyValueStorage = new LocalStorageAdapter(),
): void {
  if (typeof window === 'undefined') return
  try {
    storage.setItem(SKY_KEY, isNight ? 'night' : 'day')
  } catch (error) {
    // A failed write costs only the memory of the choice, so it is logged and goes no further.
    console.info('[pose] the sky is not remembered', error)
  }
}
