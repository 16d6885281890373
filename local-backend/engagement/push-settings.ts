/*
 * Keeps each user's push preferences in the `pushSettings` slice of the backend state and derives
 * the iOS sound name from them. The first read stores the defaults, and changes are written into
 * that same stored object, so a later read finds them without any copying back.
 */
import type { Backend } from '../context'
import { text } from '../http'

interface PushSettings {
  showNativePushDetail: boolean
  iosPushSoundEnabled: boolean
  iosPushSoundId: string
  updatedAt: string | null
}

/**
 * Every id but `default` ends up in a file name through `pushSoundOf`: `jimu` becomes
 * `push_jimu.caf`.
 */
const SOUND_IDS = ['default', 'jimu', 'keai', 'qingcui', 'linggan', 'lailuo']

export function pushSettingsOf(backend: Backend, userId: string): PushSettings {
  return (backend.state.slice<Record<string, PushSettings>>('pushSettings', () => ({}))[userId] ??= {
    showNativePushDetail: true,
    iosPushSoundEnabled: true,
    iosPushSoundId: 'default',
    updatedAt: null,
  })
}

/** Takes the fields given that make sense and leaves the others as they are. */
export function changePushSettings(
  backend: Backend,
  userId: string,
  changes: Record<string, unknown>,
): PushSettings {
  const settings = pushSettingsOf(backend, userId)
  const { showNativePushDetail, iosPushSoundEnabled } = changes
  if (typeof showNativePushDetail === 'boolean') settings.showNativePushDetail = showNativePushDetail
  if (typeof iosPushSoundEnabled === 'boolean') settings.iosPushSoundEnabled = iosPushSoundEnabled
  // `text` turns anything but a string into an empty one, which isn't in the list, so a missing or
  // unknown id keeps the sound chosen before.
  if (SOUND_IDS.includes(text(changes.iosPushSoundId))) settings.iosPushSoundId = text(changes.iosPushSoundId)
  settings.updatedAt = new Date().toISOString()
  backend.state.changed()
  return settings
}

/** The sound file that an iPhone plays; none when the user wants silence. */
export function pushSoundOf({ iosPushSoundEnabled, iosPushSoundId }: PushSettings): string | undefined {
  if (!iosPushSoundEnabled) return undefined
  return iosPushSoundId === 'default' ? 'default' : `push_${iosPushSoundId}.caf`
}
