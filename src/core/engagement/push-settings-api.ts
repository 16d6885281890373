import { engagementRequest } from './engagement-request'
import { DEFAULT_PUSH_SOUND, isValidPushSoundId } from './push-sounds'

export interface PushSettings {
  /** Show who writes, and what, in the phone's notifications. */
  showNativePushDetail: boolean
  iosPushSoundEnabled: boolean
  iosPushSoundId: string
  updatedAt: string | null
}

/** What the settings page shows until the server has answered. */
export const defaultPushSettingsClient: PushSettings = {
  showNativePushDetail: true,
  iosPushSoundEnabled: true,
  iosPushSoundId: DEFAULT_PUSH_SOUND,
  updatedAt: null,
}

/** A field that the server doesn't send is off. */
export function normalizePushSettings(settings: unknown): PushSettings {
  const raw = Object(settings) as Record<string, unknown>
  const { showNativePushDetail, iosPushSoundId, updatedAt } = raw
  const sound = typeof iosPushSoundId === 'string' ? iosPushSoundId.trim() : ''
  return {
    // Servers that know only iPhones have the older field.
    showNativePushDetail:
      typeof showNativePushDetail === 'boolean' ? showNativePushDetail : raw.showIosPushDetail === true,
    iosPushSoundEnabled: raw.iosPushSoundEnabled === true,
    iosPushSoundId: isValidPushSoundId(sound) ? sound : DEFAULT_PUSH_SOUND,
    updatedAt: typeof updatedAt === 'string' ? updatedAt : null,
  }
}

type Answer = { settings?: unknown }

export async function fetchPushSettings(): Promise<PushSettings> {
  return normalizePushSettings((await engagementRequest<Answer>('GET', 'push-settings')).settings)
}

export async function updatePushSettings(changes: Partial<PushSettings>): Promise<PushSettings> {
  return normalizePushSettings((await engagementRequest<Answer>('PATCH', 'push-settings', changes)).settings)
}
