import { shallowReactive } from 'vue'
import type { Character } from '@/characters/data/character'
import {
  getUserProactiveMessageCharacterSetting,
  type ContactPreference,
  type ProactiveMessageCharacterSetting,
  type ProactiveOption,
} from '@/core/profile/proactive-settings'
import { useCharacterMomentApi } from '@/core/root/use-character-moment-api'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { trimmedText } from '@/platform/read-values'

/** What a character may do or not. */
export interface CharacterChatSwitches {
  proactiveEnabled: boolean
  momentAutoRefreshEnabled: boolean
  friendcircleAutoPostEnabled: boolean
  stickerEnabled: boolean
  patEnabled: boolean
  walletEnabled: boolean
  wechatVoiceEnabled: boolean
  wechatImageEnabled: boolean
  voiceCallEnabled: boolean
  letterEnabled: boolean
  jianmianEnabled: boolean
  autoMemoryEnabled: boolean
}

/** How a character behaves in the chat and around it. A text is empty where there is none. */
export interface CharacterChatSettings extends CharacterChatSwitches {
  gender: string
  ttsVoiceId: string | null
  commonLanguage: string
  /** How often the character comes by itself, from 1 to 5; null follows the default. */
  frequencyTier: number | null
  contactPreference: ContactPreference | null
  preferenceOptions: readonly ProactiveOption[]
  frequencyOptions: readonly ProactiveOption[]
}

/** What holds for a character of whom nothing is known yet. */
export const DEFAULT_CHARACTER_CHAT_SETTINGS: Readonly<CharacterChatSettings> = {
  proactiveEnabled: true,
  momentAutoRefreshEnabled: true,
  friendcircleAutoPostEnabled: false,
  stickerEnabled: true,
  patEnabled: true,
  walletEnabled: false,
  wechatVoiceEnabled: true,
  wechatImageEnabled: true,
  voiceCallEnabled: false,
  letterEnabled: false,
  jianmianEnabled: true,
  autoMemoryEnabled: true,
  gender: '',
  ttsVoiceId: null,
  commonLanguage: '',
  frequencyTier: null,
  contactPreference: null,
  preferenceOptions: [],
  frequencyOptions: [],
}

// All by user and character.
const loaded = shallowReactive(new Map<string, Readonly<CharacterChatSettings>>())
const loads = new Map<string, Promise<Readonly<CharacterChatSettings>>>()
const localWrites = new Map<string, number>()

const keyOf = (userId: string, characterId: string): string => `${userId}:${characterId}`

/** Reactive; undefined until everything has been loaded once. */
export function cachedCharacterChatSettings(
  userId: string,
  characterId: string,
): Readonly<CharacterChatSettings> | undefined {
  return loaded.get(keyOf(userId, characterId))
}

/** Changes what was loaded. False when there is nothing yet: a single switch says nothing of the others. */
export function patchCachedCharacterChatSettings(
  userId: string,
  characterId: string,
  patch: Partial<CharacterChatSettings>,
): boolean {
  const key = keyOf(userId, characterId)
  const known = loaded.get(key)
  if (known) store(key, { ...known, ...patch })
  return known !== undefined
}

/** What the character editor has saved. */
export function updateCachedCharacterVoicePrefs(
  userId: string,
  characterId: string,
  ttsVoiceId: string | null,
  commonLanguage?: string | null,
): void {
  patchCachedCharacterChatSettings(userId.trim(), characterId.trim(), {
    ttsVoiceId,
    ...(commonLanguage !== undefined && { commonLanguage: trimmedText(commonLanguage) }),
  })
}

/**
 * To be called before and after every save, so that no load brings back what held before it.
 * Returns how often that was.
 */
export function markCharacterPrefsStale(userId: string, characterId: string): number {
  const key = keyOf(userId, characterId)
  const count = (localWrites.get(key) ?? 0) + 1
  localWrites.set(key, count)
  return count
}

/** An empty list of options says nothing new. */
function store(key: string, settings: CharacterChatSettings): Readonly<CharacterChatSettings> {
  const { preferenceOptions = [], frequencyOptions = [] } = loaded.get(key) ?? {}
  const stored = {
    ...settings,
    preferenceOptions: settings.preferenceOptions.length ? settings.preferenceOptions : preferenceOptions,
    frequencyOptions: settings.frequencyOptions.length ? settings.frequencyOptions : frequencyOptions,
  }
  loaded.set(key, stored)
  return stored
}

/** One load at a time for a character; whoever asks meanwhile shares it. */
export function loadCharacterChatSettings(
  userId: string,
  characterId: string,
): Promise<Readonly<CharacterChatSettings>> {
  const key = keyOf(userId, characterId)
  const running = loads.get(key)
  if (running) return running
  const load = fetchUndisturbed(key, characterId).finally(() => loads.delete(key))
  loads.set(key, load)
  return load
}

/** Ahead of a page that will show the settings. */
export function prewarmCharacterChatSettings(userId: string, characterId: string): void {
  loadCharacterChatSettings(userId, characterId).catch(() => undefined)
}

async function fetchUndisturbed(key: string, characterId: string): Promise<Readonly<CharacterChatSettings>> {
  for (;;) {
    const writes = localWrites.get(key)
    const settings = await fetchSettings(characterId)
    if (localWrites.get(key) === writes) return store(key, settings)
  }
}

async function fetchSettings(characterId: string): Promise<CharacterChatSettings> {
  const moments = useCharacterMomentApi()
  const [proactive, moment, friendcircle, character] = await Promise.all([
    getUserProactiveMessageCharacterSetting(characterId),
    moments.fetchAutoRefreshPref(characterId),
    moments.fetchFriendcircleAutoPostPref(characterId),
    useCharactersRest().getCharacter(characterId),
  ])
  return {
    ...proactiveFields(proactive),
    ...characterFields(character),
    ...voiceFields(character),
    gender: trimmedText(character.structuredProfile.gender),
    momentAutoRefreshEnabled: moment.enabled !== false,
    friendcircleAutoPostEnabled: friendcircle.enabled === true,
  }
}

export function proactiveFields(setting: ProactiveMessageCharacterSetting) {
  const { jianmianEnabled, autoMemoryEnabled, frequencyTier, contactPreference } = setting
  return {
    proactiveEnabled: setting.enabled,
    voiceCallEnabled: setting.voiceCallEnabled === true,
    letterEnabled: setting.letterEnabled === true,
    jianmianEnabled,
    autoMemoryEnabled,
    frequencyTier,
    contactPreference,
    preferenceOptions: setting.preferenceOptions,
    frequencyOptions: setting.frequencyOptions,
  }
}

export function voiceFields({ ttsVoiceId, structuredProfile }: Character) {
  return {
    ttsVoiceId: ttsVoiceId ?? null,
    commonLanguage: trimmedText(structuredProfile?.common_language),
  }
}

export function characterFields(character: Character) {
  return {
    stickerEnabled: character.wechatStickerEnabled !== false,
    patEnabled: character.wechatPatEnabled !== false,
    walletEnabled: character.wechatWalletEnabled === true,
    wechatVoiceEnabled: character.wechatVoiceEnabled !== false,
    wechatImageEnabled: character.wechatImageEnabled !== false,
  }
}

/** In how many of its ways a character comes to the user unasked. */
export function proactiveChannelsSummaryLabel(settings: Readonly<CharacterChatSwitches>): string {
  const channels = [
    settings.proactiveEnabled,
    settings.friendcircleAutoPostEnabled,
    settings.voiceCallEnabled,
    settings.letterEnabled,
    settings.jianmianEnabled,
  ]
  if (channels.every(Boolean)) return '全部开启'
  return channels.some(Boolean) ? '部分开启' : '已关闭'
}

/** Why somebody can't be asked for money; null when they can. `send_failed` while their switch isn't known. */
export function walletSendBlockCode(
  peerCharacterId: string | null | undefined,
  walletEnabled: boolean | undefined,
): string | null {
  if (!peerCharacterId?.trim()) return 'wechat_peer_not_friend'
  if (walletEnabled === undefined) return 'send_failed'
  return walletEnabled ? null : 'wechat_wallet_disabled_for_character'
}
