/*
 * Saves a single character setting and translates the answer back into fields of
 * CharacterChatSettings. The field picks a saver from one table; the savers write to the proactive
 * settings, the character record or the moments preferences. No failure is caught here, so a
 * rejected request reaches the caller, who has to undo what it already shows.
 */
import { patchUserProactiveMessageCharacterSetting } from '@/core/profile/proactive-settings'
import { useCharacterMomentApi } from '@/core/root/use-character-moment-api'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import {
  characterFields,
  proactiveFields,
  type CharacterChatSettings,
  type CharacterChatSwitches,
} from './character-chat-settings'

/** The settings that are saved one by one. */
export type SingleSetting = keyof CharacterChatSwitches | 'frequencyTier' | 'contactPreference'

/**
 * Mapping over SingleSetting demands a saver for each field and ties its value to that field's
 * type, so a setting added without one doesn't compile.
 */
type Saves = {
  [Field in SingleSetting]: (
    characterId: string,
    value: CharacterChatSettings[Field],
  ) => Promise<Partial<CharacterChatSettings>>
}

const patchProactive = async (
  id: string,
  change: Parameters<typeof patchUserProactiveMessageCharacterSetting>[1],
) => proactiveFields(await patchUserProactiveMessageCharacterSetting(id, change))
/**
 * These are the functions themselves, not their results: they are called inside a saver, at the
 * time of a save, and not while the module loads.
 */
const characters = useCharactersRest
const moments = useCharacterMomentApi

const SAVES: Saves = {
  // Here the names differ: proactiveEnabled goes out as `enabled`. The other proactive settings
  // are sent under their own names.
  proactiveEnabled: (id, enabled) => patchProactive(id, { enabled }),
  voiceCallEnabled: (id, voiceCallEnabled) => patchProactive(id, { voiceCallEnabled }),
  letterEnabled: (id, letterEnabled) => patchProactive(id, { letterEnabled }),
  jianmianEnabled: (id, jianmianEnabled) => patchProactive(id, { jianmianEnabled }),
  autoMemoryEnabled: (id, autoMemoryEnabled) => patchProactive(id, { autoMemoryEnabled }),
  frequencyTier: (id, frequencyTier) => patchProactive(id, { frequencyTier }),
  contactPreference: (id, contactPreference) => patchProactive(id, { contactPreference }),
  // An answer without `enabled` counts as on.
  momentAutoRefreshEnabled: async (id, on) => ({
    momentAutoRefreshEnabled: (await moments().setAutoRefreshPref(id, on)).enabled !== false,
  }),
  // Unlike the preference above, an answer without `enabled` counts as off.
  friendcircleAutoPostEnabled: async (id, on) => ({
    friendcircleAutoPostEnabled: (await moments().setFriendcircleAutoPostPref(id, on)).enabled === true,
  }),
  stickerEnabled: async (id, on) =>
    characterFields(await characters().updateCharacterWechatStickerEnabled(id, on)),
  patEnabled: async (id, on) => characterFields(await characters().updateCharacterWechatPatEnabled(id, on)),
  walletEnabled: async (id, on) =>
    characterFields(await characters().updateCharacterWechatWalletEnabled(id, on)),
  wechatVoiceEnabled: async (id, on) =>
    characterFields(await characters().updateCharacterWechatVoiceEnabled(id, on)),
  wechatImageEnabled: async (id, on) =>
    characterFields(await characters().updateCharacterWechatImageEnabled(id, on)),
}

/** Resolves with what the server says of this setting, and of those that it keeps with it. */
export function saveCharacterSetting<Field extends SingleSetting>(
  field: Field,
  characterId: string,
  value: CharacterChatSettings[Field],
): Promise<Partial<CharacterChatSettings>> {
  return SAVES[field](characterId, value)
}
