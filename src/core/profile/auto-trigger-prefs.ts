/*
 * Reads and saves the user's choices about unasked actions. Entries from the server are checked
 * one by one, so a malformed one drops out without spoiling the list.
 */
import { settingsRequest } from './settings-http'

/** Something that a character of the house does unasked, as far as the user lets it. */
export interface AutoTriggerPref {
  systemCharacterId: string
  factVerb: string
  labelForUser: string
  subtitleForUser: string
  enabled: boolean
}

const PATH = '/v1/user/auto-trigger-prefs'

/**
 * Gives a list of one or none, so that `flatMap` can convert and filter in one go. A missing
 * subtitle becomes an empty text, and `enabled` holds only for a literal true.
 */
function normalizePref(value: unknown): AutoTriggerPref[] {
  const raw = (value ?? {}) as Partial<Record<keyof AutoTriggerPref, unknown>>
  const { systemCharacterId, factVerb, labelForUser, subtitleForUser, enabled } = raw
  if (
    typeof systemCharacterId !== 'string' ||
    typeof factVerb !== 'string' ||
    typeof labelForUser !== 'string'
  ) {
    return []
  }
  return [
    {
      systemCharacterId,
      factVerb,
      labelForUser,
      subtitleForUser: typeof subtitleForUser === 'string' ? subtitleForUser : '',
      enabled: enabled === true,
    },
  ]
}

export async function listUserAutoTriggerPrefs(): Promise<AutoTriggerPref[]> {
  const answer = await settingsRequest({ path: PATH, label: '加载主动行为偏好失败', brief: true })
  const { items } = (answer ?? {}) as { items?: unknown }
  // An answer without a list of items counts as no preferences.
  return Array.isArray(items) ? items.flatMap(normalizePref) : []
}

/**
 * Character and verb together name the preference to change; the labels aren't sent.
 */
export async function setUserAutoTriggerPref({
  systemCharacterId,
  factVerb,
  enabled,
}: Pick<AutoTriggerPref, 'systemCharacterId' | 'factVerb' | 'enabled'>): Promise<void> {
  const body = { systemCharacterId, factVerb, enabled: enabled === true }
  await settingsRequest({ path: PATH, method: 'PUT', body, label: '保存失败' })
}
