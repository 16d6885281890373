/*
 * Opens the voice picker with the character's present voice, language and gender, and listens for
 * the choice made there. The route frame key ties the two together: it is handed to the picker and
 * watched here. A saved choice goes straight into the caller's ref.
 */
import type { ShallowRef } from 'vue'
import type { Character } from '@/characters/data/character'
import { trimmedText } from '@/platform/read-values'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { applyCharacterVoiceSelection, watchVoiceSelectionCommit } from '@/ui/chat/voice-selection'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

const APP_ID = 'char_manager'

/** The way to the voice picker. Its choice comes back to this page, whoever on it has asked. */
export function useProfileVoice(getId: () => string, character: ShallowRef<Character | null>): () => void {
  const { navigate } = useShellNavigation()
  const parentRouteKey = useRouteFrameKey()

  watchVoiceSelectionCommit(parentRouteKey, async (voiceId, language, options) => {
    // Fixed before the save, since the page may show another character when the answer comes; the
    // save then stands, but the ref is left alone.
    const id = getId().trim()
    try {
      const saved = await applyCharacterVoiceSelection(id, voiceId, language, options)
      if (getId().trim() === id) character.value = saved
    } catch (error) {
      // The picker waits for a voice, and doesn't for a language.
      if (options.languageOnly) showCwGlobalToast('修改失败，请重试')
      // Passed on to whoever awaits this handler; swallowed, a failed save would look like a
      // finished one.
      throw error
    }
  })

  return function openVoicePicker(): void {
    const { structuredProfile, ttsVoiceId } = character.value ?? {}
    navigate(APP_ID, 'VoiceSelect', {
      parentRouteKey,
      selectedVoiceId: ttsVoiceId ?? null,
      commonLanguage: trimmedText(structuredProfile?.common_language),
      characterGender: trimmedText(structuredProfile?.gender),
      routeAppId: APP_ID,
    })
  }
}
