/*
 * Reads and changes the settings for messages that characters send unasked, both for the whole
 * account and for a single character. Requests go through `settingsRequest`, and apart from the
 * raw fetch and the prompt marks, the answers pass through a normalizer that returns a complete
 * record whatever the server left out. A patch also resolves to the record read from the server's
 * answer, so callers can replace what they hold with it.
 */
import { deviceTimeZone } from './device-time-zone'
import { settingsRequest } from './settings-http'

type Raw = Record<string, unknown>

export interface QuietHours {
  start: string
  end: string
}

export interface ProactiveOption {
  key: string
  title: string
  subtitle: string
  isDefault: boolean
}

export interface ProactiveMessageSettings {
  globalEnabled: boolean
  friendcircleGlobalEnabled: boolean
  voiceGlobalEnabled: boolean
  letterGlobalEnabled: boolean
  jianmianGlobalEnabled: boolean
  enabledCount: number
  totalCount: number
  quietHoursEnabled: boolean
  /**
   * Null unless both start and end are given.
   */
  quietHours: QuietHours | null
  quietHoursTimezone: string | null
  quietHoursUserConfigured: boolean
  autoMemoryEnabled: boolean
  momentAutoRefreshEnabled: boolean
  /**
   * Null when the server names no tier from 1 to 5.
   */
  defaultFrequencyTier: number | null
  /**
   * Has a value even when the server suggests nothing, so it can be offered without a check.
   */
  suggestedQuietHours: QuietHours
  updatedAt: string | null
}

const CONTACT_PREFERENCES = ['natural', 'wechat', 'friendcircle', 'voice', 'letter'] as const
/** How a character likes to reach the user. */
export type ContactPreference = (typeof CONTACT_PREFERENCES)[number]

export interface ProactiveMessageCharacterSetting {
  characterId: string
  enabled: boolean
  effectiveEnabled: boolean
  globalEnabled: boolean
  promptedAt: string | null
  promptDismissedAt: string | null
  /** Null while the user hasn't chosen. */
  voiceCallEnabled: boolean | null
  letterEnabled: boolean | null
  jianmianEnabled: boolean
  autoMemoryEnabled: boolean
  /** Null follows the default. */
  frequencyTier: number | null
  contactPreference: ContactPreference | null
  preferenceOptions: ProactiveOption[]
  frequencyOptions: ProactiveOption[]
  updatedAt: string | null
}

/**
 * Anything that isn't an object reads as an empty record, so the normalizers can take fields from
 * it without failing on null.
 */
const rawOf = (value: unknown): Raw => (typeof value === 'object' && value !== null ? (value as Raw) : {})
/**
 * An empty text counts as absent.
 */
const textOrNull = (value: unknown): string | null => (typeof value === 'string' && value ? value : null)
/**
 * Accepts numeric texts: '4' gives 4, while null and 'abc' give 0.
 */
const countOf = (value: unknown): number => Number(value ?? 0) || 0
/**
 * Keeps three states apart: null or undefined is no choice yet, true is yes, and any other value
 * is no.
 */
const choiceOf = (value: unknown): boolean | null => (value == null ? null : value === true)

/**
 * A period needs both ends. The texts are passed on as they are, with no check of their format.
 */
export function normalizeQuietHours(value: unknown): QuietHours | null {
  const { start, end } = rawOf(value)
  return typeof start === 'string' && start && typeof end === 'string' && end ? { start, end } : null
}

/**
 * Only a text is converted; `Number(true)` would be 1 and make a tier out of a boolean. An empty
 * text becomes 0, which is no tier either, so the result is null.
 */
export function normalizeFrequencyTier(value: unknown): number | null {
  const tier = typeof value === 'string' ? Number(value) : value
  return [1, 2, 3, 4, 5].find((each) => each === tier) ?? null
}

/**
 * Compares exactly, so an unknown or differently cased preference gives null.
 */
export function normalizeContactPreference(value: unknown): ContactPreference | null {
  return CONTACT_PREFERENCES.find((each) => each === value) ?? null
}

/**
 * Options keep the server's order, and repeated keys are not merged. One without a usable key is
 * left out, since nothing could refer to it; missing titles become empty texts.
 */
export function normalizeProactiveOptionList(value: unknown): ProactiveOption[] {
  if (!Array.isArray(value)) return []
  return value.map(rawOf).flatMap(({ key, title, subtitle, isDefault }) => {
    if (typeof key !== 'string' || !key.trim()) return []
    return [
      {
        key: key.trim(),
        title: textOrNull(title) ?? '',
        subtitle: textOrNull(subtitle) ?? '',
        isDefault: isDefault === true,
      },
    ]
  })
}

/**
 * The comparison sets each switch's default: `=== true` leaves a switch off when the server is
 * silent, `!== false` leaves it on. For null, `globalEnabled` is therefore false and
 * `autoMemoryEnabled` true. Swapping one form for the other changes what users with no stored
 * value get.
 */
export function normalizeProactiveMessageSettings(value: unknown): ProactiveMessageSettings {
  const raw = rawOf(value)
  return {
    globalEnabled: raw.globalEnabled === true,
    friendcircleGlobalEnabled: raw.friendcircleGlobalEnabled === true,
    voiceGlobalEnabled: raw.voiceGlobalEnabled === true,
    letterGlobalEnabled: raw.letterGlobalEnabled === true,
    jianmianGlobalEnabled: raw.jianmianGlobalEnabled !== false,
    enabledCount: countOf(raw.enabledCount),
    totalCount: countOf(raw.totalCount),
    quietHoursEnabled: raw.quietHoursEnabled === true,
    quietHours: normalizeQuietHours(raw.quietHours),
    quietHoursTimezone: textOrNull(raw.quietHoursTimezone),
    quietHoursUserConfigured: raw.quietHoursUserConfigured === true,
    autoMemoryEnabled: raw.autoMemoryEnabled !== false,
    momentAutoRefreshEnabled: raw.momentAutoRefreshEnabled !== false,
    defaultFrequencyTier: normalizeFrequencyTier(raw.defaultFrequencyTier),
    suggestedQuietHours: normalizeQuietHours(raw.suggestedQuietHours) ?? { start: '23:00', end: '06:00' },
    updatedAt: textOrNull(raw.updatedAt),
  }
}

/**
 * The id passed in fills the gap when the answer has none, so the record can be assigned to its
 * character in any case. Switches follow the same two forms of default as the account settings,
 * but voice calls and letters keep null for a choice not made.
 */
export function normalizeProactiveMessageCharacterSetting(
  value: unknown,
  characterId: string,
): ProactiveMessageCharacterSetting {
  const raw = rawOf(value)
  return {
    characterId: textOrNull(raw.characterId) ?? characterId,
    enabled: raw.enabled === true,
    effectiveEnabled: raw.effectiveEnabled === true,
    globalEnabled: raw.globalEnabled === true,
    promptedAt: textOrNull(raw.promptedAt),
    promptDismissedAt: textOrNull(raw.promptDismissedAt),
    voiceCallEnabled: choiceOf(raw.voiceCallEnabled),
    letterEnabled: choiceOf(raw.letterEnabled),
    jianmianEnabled: raw.jianmianEnabled !== false,
    autoMemoryEnabled: raw.autoMemoryEnabled !== false,
    frequencyTier: normalizeFrequencyTier(raw.frequencyTier),
    contactPreference: normalizeContactPreference(raw.contactPreference),
    preferenceOptions: normalizeProactiveOptionList(raw.preferenceOptions),
    frequencyOptions: normalizeProactiveOptionList(raw.frequencyOptions),
    updatedAt: textOrNull(raw.updatedAt),
  }
}

const SETTINGS_PATH = '/v1/user/proactive-message/settings'
/**
 * Encoded so that an id with special characters stays one segment, also when `markPrompt` adds
 * another behind it.
 */
const characterPath = (characterId: string) =>
  `/v1/user/proactive-message/characters/${encodeURIComponent(characterId)}`

export async function getUserProactiveMessageSettings(): Promise<ProactiveMessageSettings> {
  return normalizeProactiveMessageSettings(
    await settingsRequest({ path: SETTINGS_PATH, label: '加载角色主动消息设置失败' }),
  )
}

export async function patchUserProactiveMessageSettings(
  changes: Partial<ProactiveMessageSettings>,
): Promise<ProactiveMessageSettings> {
  // Quiet hours are clock times and mean little without a zone, so turning them on without one
  // adds the device's. This goes into a copy and leaves the caller's object alone. A change of the
  // hours that doesn't also set `quietHoursEnabled` is sent without a zone.
  const body =
    changes.quietHoursEnabled && !changes.quietHoursTimezone
      ? { ...changes, quietHoursTimezone: deviceTimeZone() }
      : changes
  return normalizeProactiveMessageSettings(
    await settingsRequest({ path: SETTINGS_PATH, method: 'PATCH', body, label: '保存角色主动消息设置失败' }),
  )
}

/**
 * Only a literal true turns messages on; a text such as 'true' sends false.
 */
export function setUserProactiveMessageGlobalEnabled(enabled: unknown): Promise<ProactiveMessageSettings> {
  return patchUserProactiveMessageSettings({ globalEnabled: enabled === true })
}

/**
 * Hands over the answer unread, for callers that normalize it themselves or need to abort the
 * request through `signal`.
 */
export function fetchUserProactiveMessageCharacterSettingRaw(
  characterId: string,
  signal?: AbortSignal,
): Promise<unknown> {
  return settingsRequest({ path: characterPath(characterId), signal, label: '加载角色主动消息开关失败' })
}

export async function getUserProactiveMessageCharacterSetting(
  characterId: string,
): Promise<ProactiveMessageCharacterSetting> {
  return normalizeProactiveMessageCharacterSetting(
    await fetchUserProactiveMessageCharacterSettingRaw(characterId),
    characterId,
  )
}

/**
 * The body goes out as given, so only the fields named in it reach the server. The result comes
 * from the answer and not from the body.
 */
export async function patchUserProactiveMessageCharacterSetting(
  characterId: string,
  body: Partial<ProactiveMessageCharacterSetting>,
): Promise<ProactiveMessageCharacterSetting> {
  const answer = await settingsRequest({
    path: characterPath(characterId),
    method: 'PATCH',
    body,
    label: '保存角色主动行为设置失败',
  })
  return normalizeProactiveMessageCharacterSetting(answer, characterId)
}

/**
 * Sets the character's own switch; `effectiveEnabled` is a separate field, read from the answer.
 */
export function setUserProactiveMessageCharacterEnabled(
  characterId: string,
  enabled: boolean,
): Promise<ProactiveMessageCharacterSetting> {
  return patchUserProactiveMessageCharacterSetting(characterId, { enabled })
}

/**
 * The two marks differ only in the last path segment. The answer is dropped, so a record the
 * caller holds keeps its old `promptedAt` and `promptDismissedAt` until it is fetched again.
 */
async function markPrompt(characterId: string, mark: 'prompt-shown' | 'prompt-dismiss'): Promise<void> {
  await settingsRequest({
    path: `${characterPath(characterId)}/${mark}`,
    method: 'POST',
    label: '保存主动消息引导状态失败',
  })
}

export function markUserProactiveMessagePromptShown(characterId: string): Promise<void> {
  return markPrompt(characterId, 'prompt-shown')
}

export function dismissUserProactiveMessagePrompt(characterId: string): Promise<void> {
  return markPrompt(characterId, 'prompt-dismiss')
}
