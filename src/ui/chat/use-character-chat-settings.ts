import { computed, reactive, readonly, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { wechatErrorText } from '@/apps/chat/data/rules/error-text'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { sessionUserId } from '@/core/session/access'
import { trimmedText } from '@/platform/read-values'
import type { useDialog } from '@/ui/dialog/use-dialog'
import { useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  cachedCharacterChatSettings,
  DEFAULT_CHARACTER_CHAT_SETTINGS,
  loadCharacterChatSettings,
  markCharacterPrefsStale,
  patchCachedCharacterChatSettings,
  voiceFields,
  type CharacterChatSettings,
} from './character-chat-settings'
import { saveCharacterSetting, type SingleSetting } from './save-character-setting'
import { voiceSetupErrorText } from './voice-error-texts'
import { saveCharacterLanguage, type VoiceSelectionOptions } from './voice-selection'

type Changes = Partial<CharacterChatSettings>

export interface CharacterChatSettingsOptions {
  /** None where there is no character whose settings could be shown. */
  characterId: MaybeRefOrGetter<string | null | undefined>
  /** Tells the user that something went back. */
  alert: ReturnType<typeof useDialog>['alert']
}

/** One character's settings for a page. They change at the tap, and back when they can't be saved. */
export function useCharacterChatSettings({ characterId, alert }: CharacterChatSettingsOptions) {
  const targetId = computed(() => (sessionUserId.value && toValue(characterId)?.trim()) || '')
  const known = computed(() => cachedCharacterChatSettings(sessionUserId.value, targetId.value))
  /** On their way to the server. */
  const changing = ref<Changes>({})
  const settings = computed<CharacterChatSettings>(() => ({
    ...(known.value ?? DEFAULT_CHARACTER_CHAT_SETTINGS),
    ...changing.value,
  }))
  const stored = useLoad(
    async () =>
      void (targetId.value && (await loadCharacterChatSettings(sessionUserId.value, targetId.value))),
    { of: () => targetId.value },
  )
  const settingsLoading = computed(() => targetId.value !== '' && stored.isLoading.value)
  const settingsKnown = computed(() => known.value !== undefined)
  const settingsHydrated = computed(() => !settingsLoading.value && settingsKnown.value)
  const busy = reactive(new Set<keyof CharacterChatSettings>())

  watch(targetId, () => (changing.value = {}))

  /** Shows the changes while they are saved. `save` answers with what the server now says. */
  async function attempt(
    field: keyof CharacterChatSettings,
    changes: Changes,
    save: (id: string) => Promise<Changes>,
  ): Promise<void> {
    const id = targetId.value
    const user = sessionUserId.value
    busy.add(field)
    changing.value = { ...changing.value, ...changes }
    const writes = markCharacterPrefsStale(user, id)
    try {
      const saved = await save(id)
      // The answer may be older than what was changed beside it.
      const isAlone = markCharacterPrefsStale(user, id) === writes + 1
      const isKnown =
        patchCachedCharacterChatSettings(user, id, isAlone ? saved : only(saved, changes)) ||
        (await loadCharacterChatSettings(user, id).then(
          () => true,
          () => false,
        ))
      // Else the page goes on showing the one thing that it knows.
      if (isKnown) forget(changes)
    } catch (error) {
      forget(changes)
      throw error
    } finally {
      busy.delete(field)
    }
  }

  function forget(changes: Changes): void {
    const left = Object.entries(changing.value).filter(([field]) => !(field in changes))
    changing.value = Object.fromEntries(left)
  }

  async function change<Field extends SingleSetting>(
    field: Field,
    value: CharacterChatSettings[Field],
  ): Promise<void> {
    if (!targetId.value || busy.has(field)) return
    try {
      await attempt(field, { [field]: value }, (id) => saveCharacterSetting(field, id, value))
    } catch (error) {
      const setup = field === 'voiceCallEnabled' && voiceSetupErrorText(error)
      if (setup) showCwGlobalToast(setup)
      else await alert(wechatErrorText(error, '保存失败'))
    }
  }

  /** Takes what the voice picker hands back. Rejects when it isn't saved, for the picker to tell. */
  async function onUpdateVoice(
    voiceId: string | null,
    commonLanguage?: string | null,
    { languageOnly = false }: VoiceSelectionOptions = {},
  ): Promise<void> {
    if (!targetId.value) throw new Error('无法保存，请重试')
    if (busy.has('ttsVoiceId')) throw new Error('保存中，请稍候')
    const language = trimmedText(commonLanguage)
    const keepsVoice = languageOnly && language !== ''
    const changes = {
      ...(!keepsVoice && { ttsVoiceId: voiceId }),
      ...(language && { commonLanguage: language }),
    }
    try {
      await attempt('ttsVoiceId', changes, async (id) => {
        const character = language
          ? await saveCharacterLanguage(id, language, keepsVoice ? undefined : voiceId)
          : await useCharactersRest().updateCharacterVoice(id, voiceId)
        return { ...voiceFields(character), ...(language && { commonLanguage: language }) }
      })
      if (keepsVoice) showCwGlobalToast('修改成功')
    } catch (error) {
      // The picker waits for a voice, and doesn't for a language.
      if (keepsVoice) await alert(wechatErrorText(error, '保存失败'))
      throw error
    }
  }

  return {
    settings,
    settingsLoading,
    /** Why nothing is known. */
    loadFailure: computed(() => (known.value ? '' : stored.errorText.value)),
    reload: stored.load,
    /** The page shows what the server said, and not what is usual. */
    settingsKnown,
    /** The same, and no newer answer is on its way. */
    settingsHydrated,
    busy: readonly(busy),
    change,
    onUpdateVoice,
  }
}

function only(saved: Changes, changes: Changes): Changes {
  return Object.fromEntries(Object.entries(saved).filter(([field]) => field in changes))
}
