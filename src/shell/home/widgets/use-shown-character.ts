import { computed, shallowRef, watch, type Ref } from 'vue'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { meUser } from '@/platform/me-record'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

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
  const chosen = shallowRef<ShownCharacter | null>(null)

  const persona = computed<ShownCharacter>(() => ({
    id: characterId.value ?? meUser.value?.activeMaskCharacterId ?? 'current-identity',
    displayName: meUser.value?.activeMaskDisplayName || '当前身份',
    avatarUrl: meUser.value?.activeMaskAvatarUrl ?? null,
  }))

  async function load(id: string | null): Promise<void> {
    chosen.value = null
    if (!id) return
    try {
      const { useCharactersRest } = await import('@/core/root/use-characters-rest')
      const { displayName, avatarUrl } = await useCharactersRest().getCharacter(id)
      if (selectedCharacterId.value === id) chosen.value = { id, displayName, avatarUrl: avatarUrl ?? null }
    } catch (error) {
      if (selectedCharacterId.value !== id) return
      const message = error instanceof Error ? error.message : ''
      if (message !== 'not_found') return showCwGlobalToast(message || '角色无法加载')
      await setSelectedCharacterId(null).catch(() => undefined)
    }
  }
  watch(selectedCharacterId, load, { immediate: true })

  return { persona, shown: computed(() => chosen.value ?? persona.value) }
}
