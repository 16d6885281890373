/*
 * Decides whose name and picture the character widget shows. The chosen character is loaded by its
 * id and remembered, so that it can stand there at once the next time; the persona fills in while
 * there is no choice or nothing has come. A choice whose character no longer exists is taken back.
 */
import { computed, watch, type Ref } from 'vue'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { meUser } from '@/platform/me-record'
import { useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { lastShown } from './last-shown'

export interface ShownCharacter {
  id: string
  displayName: string
  avatarUrl: string | null
}

interface CharacterChoice {
  selectedCharacterId: Readonly<Ref<string | null>>
  setSelectedCharacterId: (characterId: string | null) => Promise<void>
}

/** The character of the user's choice, or the persona as whom the user acts. */
export function useShownCharacter({ selectedCharacterId, setSelectedCharacterId }: CharacterChoice) {
  const { characterId } = useEffectiveMask()

  const persona = computed<ShownCharacter>(() => ({
    id: characterId.value ?? meUser.value?.activeMaskCharacterId ?? 'current-identity',
    displayName: meUser.value?.activeMaskDisplayName || '当前身份',
    avatarUrl: meUser.value?.activeMaskAvatarUrl ?? null,
  }))

  const remembered = lastShown<ShownCharacter>('character')
  const chosen = useLoad<ShownCharacter | null>(
    async (signal) => {
      const id = selectedCharacterId.value
      // No choice is no failure: null makes `shown` fall back to the persona.
      if (!id) return null
      // Imported here so that the widget needs this module only once a character has been chosen.
      const { useCharactersRest } = await import('@/core/root/use-characters-rest')
      try {
        const { displayName, avatarUrl } = await useCharactersRest().getCharacter(id)
        const character = { id, displayName, avatarUrl: avatarUrl ?? null }
        // A load that was aborted must not write, or a late answer for the former choice would
        // replace the newer character in storage.
        if (!signal.aborted) remembered.write(character)
        return character
      } catch (error) {
        // Only 'not_found' says that the character is gone. Any other error, such as a lost
        // connection, is thrown on and leaves the choice as it is.
        if (!(error instanceof Error) || error.message !== 'not_found') throw error
        // Not awaited, and a failed save is ignored: the null below brings up the persona either
        // way.
        if (!signal.aborted) setSelectedCharacterId(null).catch(() => undefined)
        return null
      }
    },
    {
      of: () => selectedCharacterId.value,
      known() {
        const last = remembered.read()
        // Storage keeps one character per persona, so after a new choice it may still hold the
        // former one, which must not appear in its place.
        return last?.id === selectedCharacterId.value ? last : undefined
      },
      failedText: '角色无法加载',
    },
  )
  // Without a line it comes by itself later, and nobody has asked for it.
  watch(chosen.errorText, (text) => {
    if (text && !chosen.data.value && navigator.onLine) showCwGlobalToast(text)
  })

  return { persona, shown: computed(() => chosen.data.value ?? persona.value) }
}
