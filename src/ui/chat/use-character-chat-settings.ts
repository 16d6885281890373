import { computed, reactive, readonly, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { patchUserProactiveMessageCharacterSetting as patchProactive } from '@/core/profile/proactive-settings'
import { useCharacterMomentApi } from '@/core/root/use-character-moment-api'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { sessionUserId } from '@/core/session/access'
import {
  cachedCharacterChatSettings,
  characterFields,
  DEFAULT_CHARACTER_CHAT_SETTINGS,
  loadCharacterChatSettings,
  markCharacterPrefsStale,
  patchCachedCharacterChatSettings,
  type CharacterChatSettings,
} from './character-chat-settings'

type Field = keyof CharacterChatSettings

export interface CharacterChatSettingsOptions {
  /** None where there is no character whose settings could be shown. */
  characterId: MaybeRefOrGetter<string | null | undefined>
  /** Tells the user that a switch went back. */
  onFailure: (error: unknown) => unknown
}

/** One character's switches for a page. They change at the tap, and back when they can't be saved. */
export function useCharacterChatSettings({ characterId, onFailure }: CharacterChatSettingsOptions) {
  const characters = useCharactersRest()
  const moments = useCharacterMomentApi()

  const targetId = computed(() => (sessionUserId.value && toValue(characterId)?.trim()) || '')
  const known = computed(() => cachedCharacterChatSettings(sessionUserId.value, targetId.value))
  /** On their way to the server. */
  const changing = ref<Partial<CharacterChatSettings>>({})
  const settings = computed(() => ({
    ...(known.value ?? DEFAULT_CHARACTER_CHAT_SETTINGS),
    ...changing.value,
  }))
  const settingsLoading = ref(false)
  const settingsHydrated = computed(() => !settingsLoading.value && known.value !== undefined)
  const busy = reactive(new Set<Field>())

  watch(
    targetId,
    async (id, _before, onCleanup) => {
      let isCurrent = true
      onCleanup(() => (isCurrent = false))
      changing.value = {}
      settingsLoading.value = id !== ''
      if (!id) return
      // Without an answer the page shows what it knew, or the defaults.
      await loadCharacterChatSettings(sessionUserId.value, id).catch(() => undefined)
      if (isCurrent) settingsLoading.value = false
    },
    { immediate: true },
  )

  /** Each answers with what the server now says. */
  const saves: Record<Field, (id: string, on: boolean) => Promise<boolean>> = {
    proactiveEnabled: async (id, enabled) => (await patchProactive(id, { enabled })).enabled,
    voiceCallEnabled: async (id, voiceCallEnabled) =>
      (await patchProactive(id, { voiceCallEnabled })).voiceCallEnabled,
    letterEnabled: async (id, letterEnabled) => (await patchProactive(id, { letterEnabled })).letterEnabled,
    jianmianEnabled: async (id, jianmianEnabled) =>
      (await patchProactive(id, { jianmianEnabled })).jianmianEnabled,
    autoMemoryEnabled: async (id, autoMemoryEnabled) =>
      (await patchProactive(id, { autoMemoryEnabled })).autoMemoryEnabled,
    momentAutoRefreshEnabled: async (id, on) => (await moments.setAutoRefreshPref(id, on)).enabled !== false,
    friendcircleAutoPostEnabled: async (id, on) =>
      (await moments.setFriendcircleAutoPostPref(id, on)).enabled === true,
    stickerEnabled: async (id, on) =>
      characterFields(await characters.updateCharacterWechatStickerEnabled(id, on)).stickerEnabled,
    patEnabled: async (id, on) =>
      characterFields(await characters.updateCharacterWechatPatEnabled(id, on)).patEnabled,
    walletEnabled: async (id, on) =>
      characterFields(await characters.updateCharacterWechatWalletEnabled(id, on)).walletEnabled,
    wechatVoiceEnabled: async (id, on) =>
      characterFields(await characters.updateCharacterWechatVoiceEnabled(id, on)).wechatVoiceEnabled,
    wechatImageEnabled: async (id, on) =>
      characterFields(await characters.updateCharacterWechatImageEnabled(id, on)).wechatImageEnabled,
  }

  async function change(field: Field, on: boolean): Promise<void> {
    const id = targetId.value
    const user = sessionUserId.value
    if (!id || busy.has(field)) return
    busy.add(field)
    changing.value = { ...changing.value, [field]: on }
    markCharacterPrefsStale(user, id)
    try {
      const saved = await saves[field](id, on)
      markCharacterPrefsStale(user, id)
      const isKnown =
        patchCachedCharacterChatSettings(user, id, { [field]: saved }) ||
        (await loadCharacterChatSettings(user, id).then(
          () => true,
          () => false,
        ))
      // Else the page goes on showing the one thing that it knows.
      if (isKnown) forget(field)
    } catch (error) {
      forget(field)
      await onFailure(error)
    } finally {
      busy.delete(field)
    }
  }

  function forget(field: Field): void {
    const { [field]: _settled, ...others } = changing.value
    changing.value = others
  }

  return {
    settings,
    settingsLoading: readonly(settingsLoading),
    /** The switches show what the server said, and not what is usual. */
    settingsHydrated,
    busy: readonly(busy),
    change,
  }
}
