import { shallowReactive } from 'vue'
import type { Character } from '@/characters/data/character'
import {
  getUserProactiveMessageCharacterSetting,
  type ProactiveMessageCharacterSetting,
} from '@/core/profile/proactive-settings'
import { useCharacterMomentApi } from '@/core/root/use-character-moment-api'
import { useCharactersRest } from '@/core/root/use-characters-rest'

/** How a character behaves in the chat and around it. */
export interface CharacterChatSettings {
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
  if (known) loaded.set(key, { ...known, ...patch })
  return known !== undefined
}

/** To be called before and after every save, so that no load brings back what held before it. */
export function markCharacterPrefsStale(userId: string, characterId: string): void {
  const key = keyOf(userId, characterId)
  localWrites.set(key, (localWrites.get(key) ?? 0) + 1)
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
    if (localWrites.get(key) !== writes) continue
    loaded.set(key, settings)
    return settings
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
    momentAutoRefreshEnabled: moment.enabled !== false,
    friendcircleAutoPostEnabled: friendcircle.enabled === true,
  }
}

function proactiveFields(setting: ProactiveMessageCharacterSetting) {
  const { enabled, voiceCallEnabled, letterEnabled, jianmianEnabled, autoMemoryEnabled } = setting
  return { proactiveEnabled: enabled, voiceCallEnabled, letterEnabled, jianmianEnabled, autoMemoryEnabled }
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
export function proactiveChannelsSummaryLabel(settings: Readonly<CharacterChatSettings>): string {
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
